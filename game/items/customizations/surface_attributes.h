#pragma once
// The class of each attribute tells which surface its material is for.
#include "game/core/attributes/reference_attributes.h"

namespace game {

class FloorMaterialAttribute : public MaterialAttribute {
    REFLECTED(FloorMaterialAttribute, MaterialAttribute)
};

class WallMaterialAttribute : public MaterialAttribute {
    REFLECTED(WallMaterialAttribute, MaterialAttribute)
};

}  // namespace game
