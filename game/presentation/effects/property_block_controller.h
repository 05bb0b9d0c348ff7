#pragma once
// The controller keeps values that override those of a renderer's materials, one block for each material slot. The
// materials themselves never change.
#include <vector>

#include "engine/render/shader_values.h"
#include "engine/scene/component.h"
#include "game/names.h"

namespace engine {
class Material;
class Renderer;
}  // namespace engine

namespace game {

class PropertyBlockController : public Component {
    REFLECTED(PropertyBlockController, Component)
    static void Describe(Fields<PropertyBlockController>& fields);

public:
    size_t PropertyBlocksAmount() const { return _propertyBlocks.size(); }
    const std::vector<ShaderValues>& GetAllPropertyBlocks() const { return _propertyBlocks; }
    ShaderValues& GetPropertyBlock(size_t slot) { return _propertyBlocks.at(slot); }
    // These copy what the renderer has now.
    ShaderValues CopyPropertyBlock(size_t slot) const;
    std::vector<ShaderValues> CopyPropertyBlocks() const;
    Material* GetMaterial(size_t slot) const;

    // These write into every block. Nothing is seen until the blocks are applied.
    void SetFloat(std::string_view name, float value);
    void SetColor(std::string_view name, const Color& color);
    void ApplyPropertyBlocks();

protected:
    void OnCreate() override;

private:
    Ref<Renderer> _renderer;  // Where content names none, that of its own object counts.
    std::vector<ShaderValues> _propertyBlocks;
};

}  // namespace game
