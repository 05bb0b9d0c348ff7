/*
 * Measures the text at its full size and then fits the box, or else the letters, to the permitted
 * width.
 */
#include "game/ui/widgets/clamped_growing_text_controller.h"

#include <algorithm>

#include "engine/base/register.h"

namespace game {

REGISTER(ClampedGrowingTextController)
void ClampedGrowingTextController::Describe(Fields<ClampedGrowingTextController>& fields) {
    FIELDS(_text, _rect, _maxWidth, _baseFontSize, _minFontSize);
    fields.Call<&ClampedGrowingTextController::Refresh>("Refresh");
}

void ClampedGrowingTextController::Refresh() {
    // Without this reset, a text shrunk earlier would be measured at its reduced size.
    _text->SetAutomaticSize(false);
    _text->SetFontSize(_baseFontSize);
    const float width = _text->GetPreferredSize().x;
    if (width > _maxWidth) _text->SetAutomaticSize(_minFontSize, _baseFontSize);
    // With the default limit, a width of 300 gives a box of 300, and 500 gives 400 with smaller
    // letters.
    _rect->SetSize(Axis::Horizontal, std::min(width, _maxWidth));
}

}  // namespace game
