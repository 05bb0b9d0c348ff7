#pragma once
// The pictures of an entry.
#include "game/core/reference_attributes.h"

namespace game {

ATTRIBUTE(BigIconAttribute, SpriteAttribute)
ATTRIBUTE(SmallIconAttribute, SpriteAttribute)

}  // namespace game
