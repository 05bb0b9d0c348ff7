/*
 * Passes a material, null included, straight on to its particle effect as the shared material and
 * keeps no reference of its own.
 */
#include "game/presentation/effects/stone_set_material_handler.h"

#include "engine/base/register.h"
#include "engine/particles/particle_effect.h"
#include "engine/render/material.h"

namespace game {

REGISTER(StoneSetMaterialHandler)
void StoneSetMaterialHandler::Describe(Fields<StoneSetMaterialHandler>& fields) { FIELDS(_particleSystem); }

void StoneSetMaterialHandler::SetMaterial(Material* material) { _particleSystem->SetSharedMaterial(material); }

}  // namespace game
