/*
 * Holds an element's own minimum, preferred and flexible sizes and hands them out one axis at a
 * time; each setter requests a layout, so that the groups measure again with the new value.
 */
#include "engine/ui/layout_element.h"

#include "engine/base/register.h"

namespace engine {

REGISTER(LayoutElement)
void LayoutElement::Describe(Fields<LayoutElement>& fields) {
    fields("ignoresLayout", &LayoutElement::_ignoresLayout);
    fields("min", &LayoutElement::_min);
    fields("preferred", &LayoutElement::_preferred);
    fields("flexible", &LayoutElement::_flexible);
}
void LayoutElement::SetMinSize(glm::vec2 size) {
    _min = size;
    RequestLayout();
}
void LayoutElement::SetPreferredSize(glm::vec2 size) {
    _preferred = size;
    RequestLayout();
}
void LayoutElement::SetFlexibleSize(glm::vec2 share) {
    _flexible = share;
    RequestLayout();
}
WantedSize LayoutElement::GetWantedSize(Axis axis) const {
    // The axis serves as the index into each vector.
    return {_min[int(axis)], _preferred[int(axis)], _flexible[int(axis)]};
}

}  // namespace engine
