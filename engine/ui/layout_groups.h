#pragma once
// Layout groups place their children in a column, in a row or in a grid. A group of your own derives from LayoutGroup,
// computes the size that it wants in Measure, and places the children in Arrange.
#include "engine/ui/ui_component.h"

namespace engine {

class LayoutGroup : public UiComponent {
    REFLECTED(LayoutGroup, UiComponent)
    static void Describe(Fields<LayoutGroup>& fields);

public:
    glm::vec4 GetPadding() const { return _padding; }  // left, bottom, right, top
    void SetPadding(glm::vec4 padding);
    // Where the children lie when they don't fill the group: (0, 1) is the upper left, (0.5, 0.5) the middle.
    glm::vec2 GetAlign() const { return _align; }

    void Measure(Axis axis) override;
    Arranges GetArranges() const override { return Arranges::Children; }
    WantedSize GetWantedSize(Axis axis) const override { return _wanted[int(axis)]; }
    void OnRectChanged() override { RequestLayout(); }

protected:
    void OnEnable() override { RequestLayout(); }
    void OnDisable() override { RequestLayout(); }

    // The active children, in order, without those that ignore the layout.
    const std::vector<RectTransform*>& GetChildren() const { return _children; }
    float GetPadding(Axis axis) const {
        return axis == Axis::Horizontal ? _padding.x + _padding.z : _padding.y + _padding.w;
    }
    // Returns how far from the left or the top children of this total length begin.
    float GetStart(Axis axis, float length) const;
    void SetWantedSize(Axis axis, WantedSize wanted) { _wanted[int(axis)] = wanted; }

private:
    glm::vec4 _padding{0};
    glm::vec2 _align{0, 1};
    std::vector<RectTransform*> _children;
    WantedSize _wanted[2];
};

// Places the children in one line.
class LineGroup : public LayoutGroup {
    REFLECTED(LineGroup, LayoutGroup)
    static void Describe(Fields<LineGroup>& fields);

public:
    float GetSpacing() const { return _spacing; }
    void SetSpacing(float spacing);
    // The first says whether the group gives the children the size that they want, instead of leaving them as they are.
    // The second says whether the children share the room that is left over equally.
    void SetSizesChildren(bool widths, bool heights);
    void SetFills(bool width, bool height);

    void Measure(Axis axis) override;
    void Arrange(Axis axis) override;

protected:
    explicit LineGroup(Axis line) : _line(line) {}

private:
    WantedSize GetChildSize(const RectTransform& child, Axis axis) const;

    Axis _line;
    float _spacing = 0;
    bool _sizesWidths = false, _sizesHeights = false;
    bool _fillsWidth = false, _fillsHeight = false;
    bool _isReversed = false;  // The first child lies at the bottom or on the right.
};

class VerticalGroup : public LineGroup {
    REFLECTED(VerticalGroup, LineGroup)
public:
    VerticalGroup() : LineGroup(Axis::Vertical) {}
};
class HorizontalGroup : public LineGroup {
    REFLECTED(HorizontalGroup, LineGroup)
public:
    HorizontalGroup() : LineGroup(Axis::Horizontal) {}
};

// Places the children in cells of one size, row by row from the upper left.
class GridGroup : public LayoutGroup {
    REFLECTED(GridGroup, LayoutGroup)
    static void Describe(Fields<GridGroup>& fields);

public:
    enum class Limit : uint8_t { Flexible, Columns, Rows };  // Flexible: as many columns as fit

    glm::vec2 GetCellSize() const { return _cellSize; }
    void SetCellSize(glm::vec2 size);
    glm::vec2 GetSpacing() const { return _spacing; }
    void SetSpacing(glm::vec2 spacing);
    Limit GetLimit() const { return _limit; }
    int GetLimitCount() const { return _limitCount; }
    void SetLimit(Limit limit, int count);

    void Measure(Axis axis) override;
    void Arrange(Axis axis) override;

private:
    int CountColumns(float width) const;

    glm::vec2 _cellSize{100}, _spacing{0};
    Limit _limit = Limit::Flexible;
    int _limitCount = 2;
};

// Gives its rectangle the size that its content wants.
class SizeFitter : public UiComponent {
    REFLECTED(SizeFitter, UiComponent)
    static void Describe(Fields<SizeFitter>& fields);

public:
    enum class Fit : uint8_t { Free, Min, Preferred };

    void SetFit(Fit width, Fit height);

    void Arrange(Axis axis) override;
    Arranges GetArranges() const override { return Arranges::Itself; }
    void OnRectChanged() override { RequestLayout(); }

protected:
    void OnEnable() override { RequestLayout(); }

private:
    Fit _width = Fit::Free, _height = Fit::Free;
};

}  // namespace engine
