/*
 * Keeps its own copy of a renderer's shader values and writes it back on demand. OnCreate finds
 * the renderer and takes the copy, the setters change only that copy, and ApplyPropertyBlocks
 * assigns it slot by slot. Whole blocks are replaced, so values that other code gave the renderer
 * after the copy was taken are lost at the next apply.
 */
#include "game/presentation/effects/property_block_controller.h"

#include "engine/base/register.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"

namespace game {

REGISTER(PropertyBlockController)
void PropertyBlockController::Describe(Fields<PropertyBlockController>& fields) { FIELDS(_renderer); }

void PropertyBlockController::OnCreate() {
    if (!_renderer) _renderer = GetComponent<Renderer>();
    _propertyBlocks = CopyPropertyBlocks();
}

ShaderValues PropertyBlockController::CopyPropertyBlock(size_t slot) const { return _renderer->GetValues(slot); }

std::vector<ShaderValues> PropertyBlockController::CopyPropertyBlocks() const {
    std::vector<ShaderValues> blocks;
    // The slots are counted at the time of the call; the blocks taken in OnCreate keep their
    // number afterwards.
    for (size_t slot = 0; slot < _renderer->GetSharedMaterials().size(); ++slot)
        blocks.push_back(CopyPropertyBlock(slot));
    return blocks;
}

Material* PropertyBlockController::GetMaterial(size_t slot) const { return _renderer->GetMaterial(slot); }

void PropertyBlockController::SetFloat(std::string_view name, float value) {
    for (ShaderValues& block : _propertyBlocks) block.SetFloat(name, value);
}

void PropertyBlockController::SetColor(std::string_view name, const Color& color) {
    for (ShaderValues& block : _propertyBlocks) block.SetColor(name, color);
}

void PropertyBlockController::ApplyPropertyBlocks() {
    for (size_t slot = 0; slot < _propertyBlocks.size(); ++slot) _renderer->GetValues(slot) = _propertyBlocks[slot];
}

}  // namespace game
