#pragma once
// Shows the chosen one of several texts. When it is pressed, it opens a list of all of them.
#include <string>
#include <vector>

#include "engine/ui/controls.h"
#include "engine/ui/label.h"

namespace engine {

class ListBox : public Control, public IClickHandler {
    REFLECTED(ListBox, Control, IClickHandler)
    static void Describe(Fields<ListBox>& fields);

public:
    Event<int> OnChanged;  // the index of the new choice

    // Keeps the index if it is still valid, and raises no event.
    void SetChoices(std::vector<std::string> choices);
    int GetIndex() const { return _index; }  // -1 without choices
    void SetIndex(int index, Notify notify = Notify::Yes);

    bool IsOpen() const { return _isOpen; }
    void Open();
    void Close();
    void OnClick(PointerEvent& event) override;

protected:
    void OnEnable() override { Show(); }
    void OnDisable() override { Close(); }

private:
    void Show();

    std::vector<std::string> _choices;
    int _index = 0;
    Ref<Label> _caption;
    Ref<SceneObject> _list;  // active while it is open
    Ref<SceneObject> _row;   // lies in the list, has a PushButton and a Label, and is copied for each choice

    bool _isOpen = false;
    std::vector<Ref<SceneObject>> _rows;
    std::vector<Subscription> _onRows;
    Subscription _onFocus;
};

}  // namespace engine
