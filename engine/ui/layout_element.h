#pragma once
// Overrides the sizes that an element wants from the layout group above it. -1 leaves them to the element's other
// parts.
#include "engine/ui/ui_component.h"

namespace engine {

class LayoutElement : public UiComponent {
    REFLECTED(LayoutElement, UiComponent)
    static void Describe(Fields<LayoutElement>& fields);

public:
    bool IgnoresLayout() const { return _ignoresLayout; }  // The group leaves it where it is.

    void SetMinSize(glm::vec2 size);
    void SetPreferredSize(glm::vec2 size);
    void SetFlexibleSize(glm::vec2 share);

    WantedSize GetWantedSize(Axis axis) const override;

protected:
    void OnEnable() override { RequestLayout(); }
    void OnDisable() override { RequestLayout(); }

private:
    bool _ignoresLayout = false;
    glm::vec2 _min{-1}, _preferred{-1}, _flexible{-1};
};

}  // namespace engine
