/*
 * Keeps one index into a list of texts and shows its text in the caption. A click opens the list
 * by copying the template row once per choice; pushing a copy closes the list and then sets the
 * index. A change of focus or disabling closes it, too. Show brings the caption and the list in
 * line with the state after each change.
 */
#include "engine/ui/list_box.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/ui.h"

namespace engine {

REGISTER(ListBox)
void ListBox::Describe(Fields<ListBox>& fields) {
    fields("choices", &ListBox::_choices);
    fields("index", &ListBox::_index);
    fields("caption", &ListBox::_caption);
    fields("list", &ListBox::_list);
    fields("row", &ListBox::_row);
}

void ListBox::SetChoices(std::vector<std::string> choices) {
    // Open rows were built from the old choices.
    Close();
    _choices = std::move(choices);
    // Index 5 becomes 2 when three choices remain, and -1 becomes 0 when choices appear.
    _index = _choices.empty() ? -1 : std::clamp(_index, 0, int(_choices.size()) - 1);
    Show();
}

void ListBox::SetIndex(int index, Notify notify) {
    // Without choices both bounds are -1.
    index = std::clamp(index, _choices.empty() ? -1 : 0, int(_choices.size()) - 1);
    if (index == _index) return;
    _index = index;
    Show();
    if (notify == Notify::Yes) OnChanged.Raise(_index);
}

void ListBox::Show() {
    // The index may lie outside the choices, as with its initial 0 and an empty list.
    if (_caption) _caption->SetText(_index >= 0 && _index < int(_choices.size()) ? _choices[_index] : "");
    if (_row) _row->SetActive(false);
    if (_list) _list->SetActive(_isOpen);
}

void ListBox::OnClick(PointerEvent&) {
    if (!TakesPresses()) return;
    _isOpen ? Close() : Open();
}

void ListBox::Open() {
    if (_isOpen || !_list || !_row || _choices.empty()) return;
    _isOpen = true;
    for (int i = 0; i < int(_choices.size()); ++i) {
        SceneObject& row = SceneObject::Instantiate(*_row, _row->GetParent());
        row.SetName(_choices[i]);
        if (auto* label = row.GetComponentInChildren<Label>(Inactive::Include)) label->SetText(_choices[i]);
        if (auto* button = row.GetComponentInChildren<PushButton>(Inactive::Include))
            _onRows.push_back(button->OnPushed.Subscribe([this, i] {
                Close();
                SetIndex(i);
            }));
        row.SetActive(true);
        _rows.emplace_back(&row);
    }
    Show();
    Pointers& pointers = *Ui::Current().pointers;
    // Takes the focus before subscribing, since SetFocus raises the event that would close the
    // list again at once.
    pointers.SetFocus(this);
    _onFocus = pointers.OnFocusChanged.Subscribe([this] { Close(); });
}

void ListBox::Close() {
    if (!_isOpen) return;
    // Cleared first, so that a nested Close returns immediately.
    _isOpen = false;
    for (Subscription& subscription : _onRows) subscription.Unsubscribe();
    _onFocus.Unsubscribe();
    for (const auto& row : _rows)
        if (row) row->Destroy();
    _rows.clear();
    Show();
}

}  // namespace engine
