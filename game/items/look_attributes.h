#pragma once
// How items change the figures that wear them, in StaticsTag of their definitions. What they put on, a
// SceneObjectContractAttribute says.
#include "game/core/numeric_attributes.h"
#include "game/core/value_attributes.h"

namespace game {

ATTRIBUTE(MeshGroupIdsAttribute, NamesAttribute)          // parts of the body that a garment hides
ATTRIBUTE(OverrideMeshGroupIdsAttribute, NamesAttribute)  // and parts that are seen only with it
// 0 to 100. Of a face: of the blend shape that has the item's name. Of a garment for the chest: how it shapes the hair.
ATTRIBUTE(BlendShapeAttribute, FloatAttribute)

}  // namespace game
