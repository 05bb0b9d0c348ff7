/*
 * Takes the attribute store out of the data that a view is given, passes it to the subclass's Show
 * and keeps the data in _lastData. Data without a store changes neither. The rest are helpers for
 * ids, for numbers and for a label's row.
 */
#include "game/screens/cards/views/item_view.h"

#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/label.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/ui.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/uid_attribute.h"

namespace game {

REGISTER(AbstractItemView)
REGISTER(AttributableView)
REGISTER(RememberFirstView)
REGISTER(AttributableNumberView)

int32_t AbstractItemView::GetItemId(const IAttributable& item) {
    const auto* id = item.GetAttribute<StaticsTag, UIDAttribute>();
    return id ? id->Value().Id() : 0;
}

void AbstractItemView::RebuildLayout(const Label& label) {
    if (RectTransform* row = label.GetRect().GetParentRect()) Ui::Current().layout.Rebuild(*row);
}

Task<> AbstractItemView::RebuildLayoutNextFrame(Ref<Label> label) {
    co_await NextFrame();
    // The reference may have become empty during the wait.
    if (label) RebuildLayout(*label);
}

void AttributableView::Initialize(DataRef data) {
    const auto* item = data.As<IAttributable>();
    if (!item) return;
    Show(*item);
    // The item belongs to the data, so the move must wait until Show is done.
    _lastData = std::move(data);
}

void RememberFirstView::Initialize(DataRef data) {
    const auto* item = data.As<IAttributable>();
    if (!item) return;
    // Show can already read the new data through LastData().
    _lastData = data;
    Show(*item);
}

void NumberLabel::Write(int32_t number, float tested) const {
    // With the prefix "x", 5 gives "x5"; a hidden value drops the prefix and suffix too.
    _amountLabel->SetText(IsHidden(tested) ? "" : _prefix + std::to_string(number) + _suffix);
}

void NumberLabel::Write(float number, float tested) const {
    _amountLabel->SetText(IsHidden(tested) ? "" : _prefix + ToText(number) + _suffix);
}

void AttributableNumberView::Describe(Fields<AttributableNumberView>& fields) { DescribeNumber(fields); }

}  // namespace game
