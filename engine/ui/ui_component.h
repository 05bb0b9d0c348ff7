#pragma once
// A component that has a part in how big a rectangle is, how it looks, or where its children lie. Its object has a
// RectTransform.
#include "engine/scene/component.h"
#include "engine/ui/rect_transform.h"

namespace engine {

class UiBatch;

// What an element would like to have along one axis when a layout group places it. Below 0: it doesn't care.
struct WantedSize {
    float min = -1;
    float preferred = -1;
    float flexible = -1;  // its share of what is left over
};

class UiComponent : public Component {
    REFLECTED(UiComponent, Component)

public:
    RectTransform& GetRect() const { return static_cast<RectTransform&>(GetTransform()); }
    const Type& GetNeededTransform() const override { return RectTransform::type; }

    // ---- layout: once a frame, and only where something asked for it. First all widths are measured, from the leaves
    // upwards, then arranged, from the root downwards; then the heights, which may depend on them.

    virtual void Measure(Axis /*axis*/) {}
    virtual WantedSize GetWantedSize(Axis /*axis*/) const { return {}; }
    virtual void Arrange(Axis /*axis*/) {}
    // Whose size Arrange sets.
    enum class Arranges : uint8_t { Nothing, Itself, Children };
    virtual Arranges GetArranges() const { return Arranges::Nothing; }

    // The size or the pivot is another one.
    virtual void OnRectChanged() {}

protected:
    // What it wants or how it arranges has changed.
    void RequestLayout();
};

}  // namespace engine
