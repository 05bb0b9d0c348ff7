#pragma once
// Rectangles as big as what is in them.
#include "engine/ui/layout_groups.h"
#include "game/names.h"

namespace game {

// The element is as big as its content wants, up to a limit.
class CustomContentSizeFitter : public SizeFitter {
    REFLECTED(CustomContentSizeFitter, SizeFitter)
    static void Describe(Fields<CustomContentSizeFitter>& fields);

public:
    bool LimitWidth() const { return limitWidth; }
    bool LimitHeight() const { return limitHeight; }
    float MaxWidth() const { return maxWidth; }
    float MaxHeight() const { return maxHeight; }
    // Another value takes effect at once.
    void SetLimitWidth(bool limits) { Change(limitWidth, limits); }
    void SetLimitHeight(bool limits) { Change(limitHeight, limits); }
    void SetMaxWidth(float width) { Change(maxWidth, width); }
    void SetMaxHeight(float height) { Change(maxHeight, height); }
    void ForceRebuild();
    // Cuts each side that exceeds its limit.
    void RefreshSize();
    // These set one side to its maximum.
    void RefreshWidth();
    void RefreshHeight();

    void Arrange(Axis axis) override;

private:
    template <class T>
    void Change(T& member, T value) {
        if (member == value) return;
        member = value;
        ForceRebuild();
    }

    bool limitWidth = false, limitHeight = false;
    float maxWidth = 500, maxHeight = 500;
    Ref<RectTransform> rect;
};

// Sizes a grid for a number of cells that may not be there yet. A spacing follows the last row or column, too.
class GridLayoutSizeFitter : public Component {
    REFLECTED(GridLayoutSizeFitter, Component)
    static void Describe(Fields<GridLayoutSizeFitter>& fields);

public:
    void FitToContent(int elementsCount);

private:
    Ref<GridGroup> _gridLayout;
    Ref<RectTransform> _gridTransform;
};

// Sizes a column for all active rectangles below it. It adds up nested ones too, so it suits flat content only.
class VerticalLayoutSizeFitter : public Component {
    REFLECTED(VerticalLayoutSizeFitter, Component)
    static void Describe(Fields<VerticalLayoutSizeFitter>& fields);

public:
    void FitToContent();

private:
    Ref<VerticalGroup> _layoutGroup;
    Ref<RectTransform> _layoutTransform;
};

}  // namespace game
