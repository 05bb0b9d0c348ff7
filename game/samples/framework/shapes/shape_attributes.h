#pragma once
#include "game/core/attributes/numeric_attributes.h"

namespace game {

// A unit has this mark in its EffectsTag while it absorbs material of a shape.
ATTRIBUTE(AbsorptionEffectAttribute, SignalAttribute)
// In CharacteristicsTag of a unit: it absorbs and digs the shapes up to this level.
ATTRIBUTE(AbsorptionLevelAttribute, IntAttribute)

}  // namespace game
