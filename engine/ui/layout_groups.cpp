/*
 * Computes how much room rows, columns and grids want, and then places their children in the room
 * that they get. The horizontal Measure must come first, because it collects the children that the
 * vertical Measure and Arrange go through. Measure stores its totals, padding included, and a line
 * reads them back in Arrange to divide the room. Insets count from the left or the top, but
 * align.y counts from the bottom, so vertical code uses 1 - y. SizeFitter changes its own
 * rectangle instead of children.
 */
#include "engine/ui/layout_groups.h"

#include <algorithm>
#include <cmath>

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/layout.h"
#include "engine/ui/layout_element.h"

namespace engine {

REGISTER(LayoutGroup)
REGISTER(LineGroup)
REGISTER(VerticalGroup)
REGISTER(HorizontalGroup)
REGISTER(GridGroup)
REGISTER(SizeFitter)

// ---- LayoutGroup

void LayoutGroup::Describe(Fields<LayoutGroup>& fields) {
    fields("padding", &LayoutGroup::_padding);
    fields("align", &LayoutGroup::_align);
}
void LayoutGroup::SetPadding(glm::vec4 padding) {
    _padding = padding;
    RequestLayout();
}

void LayoutGroup::Measure(Axis axis) {
    if (axis != Axis::Horizontal) return;
    _children.clear();
    for (const auto& child : GetObject().GetChildren()) {
        // Inactive children and those without a RectTransform take no room. A child without a
        // LayoutElement takes part.
        auto* rect = child->IsActive() ? Cast<RectTransform>(&child->GetTransform()) : nullptr;
        if (!rect) continue;
        const auto* element = child->GetComponent<LayoutElement>();
        if (!element || !element->IgnoresLayout()) _children.push_back(rect);
    }
}

// Splits the room that padding and children leave by the alignment. With a width of 200, 10 of
// padding on each side, a length of 100 and align.x 0.5, 80 remain and the start is 10 + 40 = 50.
// A length beyond the room makes the rest negative, so centred children stick out equally on both
// sides of the padded area.
float LayoutGroup::GetStart(Axis axis, float length) const {
    const bool isVertical = axis == Axis::Vertical;
    const float rest = GetRect().GetSize()[int(axis)] - GetPadding(axis) - length;
    return (isVertical ? _padding.w : _padding.x) + rest * (isVertical ? 1 - _align.y : _align.x);
}

// ---- LineGroup

void LineGroup::Describe(Fields<LineGroup>& fields) {
    fields("spacing", &LineGroup::_spacing);
    fields("sizesWidths", &LineGroup::_sizesWidths);
    fields("sizesHeights", &LineGroup::_sizesHeights);
    fields("fillsWidth", &LineGroup::_fillsWidth);
    fields("fillsHeight", &LineGroup::_fillsHeight);
    fields("reversed", &LineGroup::_isReversed);
}
void LineGroup::SetSpacing(float spacing) {
    _spacing = spacing;
    RequestLayout();
}
void LineGroup::SetSizesChildren(bool widths, bool heights) {
    _sizesWidths = widths;
    _sizesHeights = heights;
    RequestLayout();
}
void LineGroup::SetFills(bool width, bool height) {
    _fillsWidth = width;
    _fillsHeight = height;
    RequestLayout();
}

// A child that the group doesn't size has its present length as minimum and preferred, so its cell
// never shrinks below that. Filling raises the flexible share to at least 1: 0 becomes 1, while 3
// stays 3.
WantedSize LineGroup::GetChildSize(const RectTransform& child, Axis axis) const {
    const bool isVertical = axis == Axis::Vertical;
    const float present = child.GetSize()[int(axis)];
    WantedSize size{present, present, 0};
    if (isVertical ? _sizesHeights : _sizesWidths) size = Layout::GetWantedSize(child, axis);
    if (isVertical ? _fillsHeight : _fillsWidth) size.flexible = std::max(size.flexible, 1.f);
    return size;
}

void LineGroup::Measure(Axis axis) {
    LayoutGroup::Measure(axis);
    WantedSize total{0, 0, 0};
    for (const RectTransform* child : GetChildren()) {
        const WantedSize size = GetChildSize(*child, axis);
        // Lengths add up along the line; across it the largest child decides.
        if (axis == _line) {
            total.min += size.min + _spacing;
            total.preferred += size.preferred + _spacing;
            total.flexible += size.flexible;
        } else {
            total.min = std::max(total.min, size.min);
            total.preferred = std::max(total.preferred, size.preferred);
            total.flexible = std::max(total.flexible, size.flexible);
        }
    }
    // Every child has added a spacing, one more than there are gaps. Three children of 50 with a
    // spacing of 10 and 20 of padding in all want 180 + 20 - 10 = 190. An empty group has none to
    // take back.
    const float extra = GetPadding(axis) - (axis == _line && !GetChildren().empty() ? _spacing : 0);
    SetWantedSize(axis, {total.min + extra, total.preferred + extra, total.flexible});
}

void LineGroup::Arrange(Axis axis) {
    const bool sizesChildren = axis == Axis::Vertical ? _sizesHeights : _sizesWidths;
    const float room = GetRect().GetSize()[int(axis)];
    const float align = axis == Axis::Vertical ? 1 - GetAlign().y : GetAlign().x;
    // Gives a child a cell. One that keeps its own size is aligned in it.
    auto place = [&](RectTransform& child, float start, float length) {
        if (sizesChildren)
            child.SetInset(axis, start, length);
        else
            child.SetInset(axis, start + (length - child.GetSize()[int(axis)]) * align, child.GetSize()[int(axis)]);
    };

    if (axis != _line) {
        // A child gets the inner room, but no less than its minimum and, without a flexible share,
        // no more than it prefers. Of 180 inside, a child with minimum 50 and preferred 100 gets
        // 100, or all 180 with a share of 1. The std::max keeps the upper bound from falling below
        // the lower one, which std::clamp requires.
        const float inner = room - GetPadding(axis);
        for (RectTransform* child : GetChildren()) {
            const WantedSize size = GetChildSize(*child, axis);
            const float length =
                std::clamp(inner, size.min, std::max(size.min, size.flexible > 0 ? room : size.preferred));
            place(*child, GetStart(axis, length), length);
        }
        return;
    }

    // These totals contain padding and spacing, so they compare with the whole room. With minimum
    // 100, preferred 300 and room 250, the share is 0.75, and a child between 20 and 100 gets 80.
    // Below the minimum the share stays 0 and the children run over the edge.
    const WantedSize total = GetWantedSize(axis);
    // Too little room for what all prefer: everybody gives up the same share of what it has above its minimum.
    const float share =
        total.preferred > total.min ? std::clamp((room - total.min) / (total.preferred - total.min), 0.f, 1.f) : 1;
    const float rest = room - total.preferred;
    // Length per unit of flexible share: 90 left over and shares of 1 and 2 give 30 and 60. When
    // nobody is flexible, the alignment moves the whole line instead; GetStart subtracts the
    // padding itself, so it is taken off the total there.
    const float flexible = rest > 0 && total.flexible > 0 ? rest / total.flexible : 0;
    float start = rest > 0 && flexible == 0
                      ? GetStart(axis, total.preferred - GetPadding(axis))
                      : (axis == Axis::Vertical ? LayoutGroup::GetPadding().w : LayoutGroup::GetPadding().x);
    const auto& children = GetChildren();
    for (size_t i = 0; i < children.size(); ++i) {
        RectTransform* child = children[_isReversed ? children.size() - 1 - i : i];
        const WantedSize size = GetChildSize(*child, axis);
        const float length = std::lerp(size.min, size.preferred, share) + size.flexible * flexible;
        place(*child, start, length);
        start += length + _spacing;
    }
}

// ---- GridGroup

void GridGroup::Describe(Fields<GridGroup>& fields) {
    fields("cellSize", &GridGroup::_cellSize);
    fields("spacing", &GridGroup::_spacing);
    fields("limit", &GridGroup::_limit);
    fields("limitCount", &GridGroup::_limitCount);
}
void GridGroup::SetCellSize(glm::vec2 size) {
    _cellSize = size;
    RequestLayout();
}
void GridGroup::SetSpacing(glm::vec2 spacing) {
    _spacing = spacing;
    RequestLayout();
}
void GridGroup::SetLimit(Limit limit, int count) {
    _limit = limit;
    _limitCount = count;
    RequestLayout();
}

// Rows rounds up: 7 children in 3 rows take 3 columns. Flexible adds one spacing to the room,
// because n cells have only n - 1 gaps: a width of 320, cells of 100 and a spacing of 10 give 330
// / 110 = 3. The 0.001 keeps a rounding error from costing a column, and the cap keeps a huge
// quotient within int. The result is at least 1, since callers divide by it.
int GridGroup::CountColumns(float width) const {
    const int count = int(GetChildren().size()), limit = std::max(_limitCount, 1);
    if (_limit == Limit::Columns) return limit;
    if (_limit == Limit::Rows) return std::max(1, (count + limit - 1) / limit);
    const float step = _cellSize.x + _spacing.x;
    const float room = width - GetPadding(Axis::Horizontal) + _spacing.x + 0.001f;
    return step > 0 ? std::max(1, int(std::min(room / step, 1e6f))) : std::max(1, count);
}

void GridGroup::Measure(Axis axis) {
    LayoutGroup::Measure(axis);
    const int count = int(GetChildren().size());
    const int i = int(axis);
    auto lengthOf = [&](int cells) {
        return GetPadding(axis) + float(cells) * (_cellSize[i] + _spacing[i]) - (cells ? _spacing[i] : 0);
    };
    if (axis == Axis::Horizontal) {
        const bool isFlexible = _limit == Limit::Flexible;
        // A flexible grid prefers to be about as many cells wide as high, 3 columns for 7
        // children, and can shrink to one. The other limits don't look at the width, so 0 will do.
        const int most = isFlexible ? int(std::ceil(std::sqrt(float(count)))) : std::min(count, CountColumns(0));
        SetWantedSize(axis, {lengthOf(isFlexible ? std::min(count, 1) : most), lengthOf(most), -1});
    } else {
        // The rows depend on the present width, so that must be settled before the vertical
        // Measure. 7 children in 3 columns need (7 + 2) / 3 = 3 rows.
        const int columns = CountColumns(GetRect().GetSize().x);
        const float height = lengthOf((count + columns - 1) / columns);
        SetWantedSize(axis, {height, height, -1});
    }
}

void GridGroup::Arrange(Axis axis) {
    const int i = int(axis), count = int(GetChildren().size());
    const int columns = CountColumns(GetRect().GetSize().x);
    const int cells = axis == Axis::Horizontal ? std::min(columns, count) : (count + columns - 1) / columns;
    // The used cells are aligned as one block, so an incomplete last row begins at the same left
    // edge as the others.
    const float start = GetStart(axis, float(cells) * (_cellSize[i] + _spacing[i]) - _spacing[i]);
    for (int child = 0; child < count; ++child) {
        // With 3 columns, child 4 lies in column 1 and row 1, counted from 0.
        const int cell = axis == Axis::Horizontal ? child % columns : child / columns;
        GetChildren()[child]->SetInset(axis, start + float(cell) * (_cellSize[i] + _spacing[i]), _cellSize[i]);
    }
}

// ---- SizeFitter

void SizeFitter::Describe(Fields<SizeFitter>& fields) {
    fields("width", &SizeFitter::_width);
    fields("height", &SizeFitter::_height);
}
void SizeFitter::SetFit(Fit width, Fit height) {
    _width = width;
    _height = height;
    RequestLayout();
}
void SizeFitter::Arrange(Axis axis) {
    const Fit fit = axis == Axis::Vertical ? _height : _width;
    // A Free axis keeps its length, even when the other one is fitted.
    if (fit == Fit::Free) return;
    const WantedSize wanted = Layout::GetWantedSize(GetRect(), axis);
    GetRect().SetSize(axis, fit == Fit::Min ? wanted.min : wanted.preferred);
}

}  // namespace engine
