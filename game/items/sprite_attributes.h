#pragma once
// The pictures of an entry.
#include "engine/ui/sprite.h"
#include "game/core/attribute.h"

namespace game {

class SpriteAttribute : public AbstractValueAttribute<SpriteAttribute, Ref<Sprite>> {
    REFLECTED(SpriteAttribute, Attribute)
};

ATTRIBUTE(BigIconAttribute, SpriteAttribute)
ATTRIBUTE(SmallIconAttribute, SpriteAttribute)

}  // namespace game
