#pragma once
// The base of what happens when a figure dies: its store gets a DeathAttribute.
#include "game/core/attributes/attribute_handler.h"

namespace game {

class DeathHandler : public AttributeHandler {
    REFLECTED(DeathHandler, AttributeHandler)
public:
    virtual void Kill() = 0;
    virtual void Resurrect() {}

protected:
    void HandleAttributeAdding(const Type& tag, Attribute& attribute) override;
    void HandleAttributeRemoving(const Type& tag, Attribute& attribute) override;
    // Who is used again isn't dead any more.
    void Revive();
};

}  // namespace game
