/*
 * Connects a handler to its store. Enabling settles which store that is, then passes its additions
 * and removals on to the virtual functions of the derived class.
 */
#include "game/core/attributes/attribute_handler.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"

namespace game {
REGISTER(AttributableComponent)
REGISTER(AbstractHandler)
REGISTER(AttributeHandler)

void AttributableComponent::Describe(Fields<AttributableComponent>& fields) { DescribeAttributes(fields); }
void AbstractHandler::Describe(Fields<AbstractHandler>& fields) { FIELDS(_isActive); }
void AttributeHandler::Describe(Fields<AttributeHandler>& fields) { FIELDS(_attributable); }

void AttributeHandler::OnEnable() {
    if (!_attributable) _attributable = GetObject().GetComponentInParents<IAttributable>();
    // Without a store nothing is subscribed and no error is raised, so a derived class has to
    // check _attributable after calling this.
    if (!_attributable) return;
    WhileEnabled(_attributable->OnAttributeAdded.Subscribe(
        [this](const Type& tag, Attribute& attribute) { HandleAttributeAdding(tag, attribute); }));
    WhileEnabled(_attributable->OnAttributeRemoved.Subscribe(
        [this](const Type& tag, Attribute& attribute) { HandleAttributeRemoving(tag, attribute); }));
}

}  // namespace game
