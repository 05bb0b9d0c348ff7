/*
 * Lets shaders bend plants around one moving object. The object draws a vector field into a
 * texture and publishes it with its position and radius as global shader values, while the plants
 * get switches and a pivot on their own materials. The two components never call each other and
 * meet only in the shaders.
 */
#include "game/presentation/atmosphere/shader_interactions.h"

#include "engine/base/register.h"
#include "engine/render/graphics.h"
#include "engine/scene/scene_object.h"

namespace game {

REGISTER(ShaderInteractionObject)
void ShaderInteractionObject::Describe(Fields<ShaderInteractionObject>& fields) { FIELDS(radius); }

void ShaderInteractionObject::OnCreate() {
    constexpr int Pixels = 512;
    material.SetShader("Ostrels/RadialVectorField");
    _renderTexture.Reshape(Pixels, Pixels, {.hasDepth = false});
}

void ShaderInteractionObject::OnEnable() {
    Graphics& graphics = Graphics::Current();
    graphics.values.SetTexture("_InteractionVectorField", &_renderTexture);
    // Draws the field at once when the graphics open, without waiting for the next update.
    WhileEnabled(graphics.OnOpened.Subscribe([this] { Blit(_renderTexture, material, 0); }));
}

void ShaderInteractionObject::OnUpdate() {
    Blit(_renderTexture, material, 0);
    Graphics::Current().values.SetVector("_InteractionPosition", {GetTransform().GetPosition(), radius});
}

void ShaderInteractionObject::Blit(RenderTexture& target, Material& material, int pass) {
    Graphics::Current().Blit(nullptr, &target, material, pass);
}

REGISTER(ShaderInteractionSubject)
void ShaderInteractionSubject::Describe(Fields<ShaderInteractionSubject>& fields) {
    FIELDS(interactType, windInfluence, multiplier);
}

// The foot and the height are taken once, so a plant that is moved or scaled later keeps its old
// pivot.
void ShaderInteractionSubject::OnCreate() {
    const vec3 foot = GetTransform().GetPosition();
    float top = 0;
    for (MeshRenderer* renderer : GetObject().GetComponentsInChildren<MeshRenderer>()) {
        top = std::max(top, renderer->GetBounds().max.y - foot.y);
        for (size_t slot = 0; slot < renderer->GetSharedMaterials().size(); ++slot)
            if (Material* own = renderer->GetMaterial(slot)) Configure(*own);
    }
    // This waits for the loop above, because the height is that of the tallest renderer. With the
    // foot at y 2, the highest bound at 5 and the multiplier 2, the last component is 3 / 2 = 1.5.
    // The multiplier must not be 0.
    for (const Ref<Material>& own : _materialsList) own->SetVector("_Pivot", {foot, top / multiplier});
}

void ShaderInteractionSubject::Configure(Material& material) {
    _materialsList.emplace_back(&material);
    // Push sets this switch alone, Squash sets it together with the next one, and None sets
    // neither.
    if (interactType != InteractType::None) material.Switch("_INTERACTABLE", true);
    if (interactType == InteractType::Squash) material.Switch("_SQUASHING", true);
    if (windInfluence) material.Switch("_WIND_INFLUENCE", true);
}

}  // namespace game
