#pragma once
// The base of the components that decide how large a rectangle is, how it looks, or where its children lie. Their objects
// have a RectTransform.
#include "engine/scene/component.h"
#include "engine/ui/rect_transform.h"

namespace engine {

class UiBatch;

// The size that an element wants along one axis in a layout group. A negative value leaves it to the group.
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

    // ---- layout. It runs once a frame, and only where RequestLayout was called. First all widths are measured from the
    // leaves upwards, and arranged from the root downwards. Then the same happens to the heights, which may depend on the
    // widths.

    virtual void Measure(Axis /*axis*/) {}
    virtual WantedSize GetWantedSize(Axis /*axis*/) const { return {}; }
    virtual void Arrange(Axis /*axis*/) {}
    // Tells whose size Arrange sets.
    enum class Arranges : uint8_t { Nothing, Itself, Children };
    virtual Arranges GetArranges() const { return Arranges::Nothing; }

    // Called when the size or the pivot has changed.
    virtual void OnRectChanged() {}

protected:
    // Call this when the wanted size or the arrangement has changed.
    void RequestLayout();
};

}  // namespace engine
