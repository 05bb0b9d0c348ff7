#pragma once
// The pictures of an entry.
#include "game/core/attributes/reference_attributes.h"

namespace game {

class IconAttribute : public SpriteAttribute {
    REFLECTED(IconAttribute, SpriteAttribute)
public:
    // Takes the sprite of an icon of the same class and raises both events, even when the sprite is the same.
    void SetInstance(const Attribute& other) override;
};

ATTRIBUTE(BigIconAttribute, IconAttribute)
ATTRIBUTE(SmallIconAttribute, IconAttribute)

}  // namespace game
