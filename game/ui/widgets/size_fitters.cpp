/*
 * Three ways to size a rectangle by its content. The first lets the base fitter work and then cuts
 * the result to its limits, during layout or when a changed limit forces a rebuild. The other two
 * calculate a size when FitToContent is called, one from a cell count and the other from the
 * children, and write it to the size delta.
 */
#include "game/ui/widgets/size_fitters.h"

#include <cmath>
#include <stdexcept>

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/ui.h"

namespace game {

REGISTER(CustomContentSizeFitter)
REGISTER(GridLayoutSizeFitter)
REGISTER(VerticalLayoutSizeFitter)

// ---- CustomContentSizeFitter

void CustomContentSizeFitter::Describe(Fields<CustomContentSizeFitter>& fields) {
    FIELDS(limitWidth, limitHeight, maxWidth, maxHeight, rect);
    fields.Call<&CustomContentSizeFitter::RefreshSize>("RefreshSize");
    fields.Call<&CustomContentSizeFitter::ForceRebuild>("ForceRebuild");
    fields.Call<&CustomContentSizeFitter::RefreshWidth>("RefreshWidth");
    fields.Call<&CustomContentSizeFitter::RefreshHeight>("RefreshHeight");
}

void CustomContentSizeFitter::Arrange(Axis axis) {
    // The base must come first: the limits are checked against the size it leaves.
    SizeFitter::Arrange(axis);
    RefreshSize();
}

void CustomContentSizeFitter::RefreshSize() {
    if (!rect) return;
    if (limitWidth && rect->GetSize().x > maxWidth) RefreshWidth();
    if (limitHeight && rect->GetSize().y > maxHeight) RefreshHeight();
}

void CustomContentSizeFitter::RefreshWidth() {
    if (rect && rect->GetSizeDelta().x != maxWidth) rect->SetSizeDelta({maxWidth, rect->GetSizeDelta().y});
}

void CustomContentSizeFitter::RefreshHeight() {
    if (rect && rect->GetSizeDelta().y != maxHeight) rect->SetSizeDelta({rect->GetSizeDelta().x, maxHeight});
}

void CustomContentSizeFitter::ForceRebuild() { Ui::Current().layout.Rebuild(GetRect()); }

// ---- GridLayoutSizeFitter

void GridLayoutSizeFitter::Describe(Fields<GridLayoutSizeFitter>& fields) { FIELDS(_gridLayout, _gridTransform); }

void GridLayoutSizeFitter::FitToContent(int elementsCount) {
    if (elementsCount < 0) return;
    if (_gridLayout->GetLimit() == GridGroup::Limit::Flexible)
        throw std::out_of_range("the grid needs a fixed number of columns or rows");
    // Whole columns side by side, or whole rows below each other.
    const int axis = _gridLayout->GetLimit() == GridGroup::Limit::Rows ? 0 : 1;
    // Dividing as floats keeps the partly filled line: 7 cells at 3 per line make 3 lines, where
    // integer division would give 2.
    const float count = std::ceil(float(elementsCount) / float(_gridLayout->GetLimitCount()));
    const glm::vec4 padding = _gridLayout->GetPadding();
    glm::vec2 size = _gridTransform->GetSizeDelta();
    // Three lines of cells 100 long, spacing 10 and padding 5 at either end give 110 * 3 + 10 =
    // 340. The two paddings of an axis stand two places apart in the vector. Zero elements leave
    // the padding alone.
    size[axis] = (_gridLayout->GetCellSize()[axis] + _gridLayout->GetSpacing()[axis]) * count + padding[axis] +
                 padding[axis + 2];
    _gridTransform->SetSizeDelta(size);
}

// ---- VerticalLayoutSizeFitter

void VerticalLayoutSizeFitter::Describe(Fields<VerticalLayoutSizeFitter>& fields) {
    FIELDS(_layoutGroup, _layoutTransform);
    fields.Call<&VerticalLayoutSizeFitter::FitToContent>("FitToContent");
}

namespace {
float SumHeights(const SceneObject& parent, float spacing) {
    float sum = 0;
    for (const auto& child : parent.GetChildren()) {
        const auto* rect = Cast<RectTransform>(&child->GetTransform());
        // An inactive child, or one without a RectTransform, is left out together with all below
        // it. Two flat children 50 high with spacing 10 give 120, as a spacing follows the last
        // one too.
        if (rect && child->IsActive()) sum += rect->GetSizeDelta().y + spacing + SumHeights(*child, spacing);
    }
    return sum;
}
}  // namespace

void VerticalLayoutSizeFitter::FitToContent() {
    const glm::vec4 padding = _layoutGroup->GetPadding();
    const float height = SumHeights(_layoutTransform->GetObject(), _layoutGroup->GetSpacing());
    // The width stays as it was; only the height follows the content.
    _layoutTransform->SetSizeDelta({_layoutTransform->GetSizeDelta().x, height + padding.y + padding.w});
}

}  // namespace game
