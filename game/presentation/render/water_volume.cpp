/*
 * Keeps the box of the water volume's material at the height of the water surface, and gives the
 * renderer feature the same material by default. The component writes to the shared material on
 * each update, so whatever uses that material sees the new place.
 */
#include "game/presentation/render/water_volume.h"

#include "engine/base/register.h"
#include "engine/content/content.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"

namespace game {

namespace {
Material& LoadVolumeMaterial() { return Content::Load<Material>("materials/Water_Volume"); }
}  // namespace

REGISTER(Water_Settings)
void Water_Settings::Describe(Fields<Water_Settings>& fields) { FIELDS(waterVolume, waterMaterial); }

void Water_Settings::OnUpdate() {
    if (!waterVolume) waterVolume = &LoadVolumeMaterial();
    if (const auto* surface = GetComponent<MeshRenderer>(); surface && !waterMaterial)
        waterMaterial = surface->GetSharedMaterial();
    const float depth = waterVolume->GetVector("bounds").y, waves = waterMaterial->GetFloat("_Displacement_Amount");
    // The middle lies half the depth below the surface, raised by a third of the waves' height.
    // With the surface at 10, a depth of 4 and waves of 0.6, it is 10 - 2 + 0.2 = 8.2, and the top
    // of the box is at 10.2.
    waterVolume->SetVector("pos", {0, GetTransform().GetPosition().y - 0.5f * depth + waves / 3, 0, 0});
}

REGISTER(Water_Volume)
void Water_Volume::Describe(Fields<Water_Volume>& fields) { FIELDS(settings); }
void Water_Volume::_Settings::Describe(Fields<_Settings>& fields) { FIELDS(material, renderPass); }

InjectionPoint Water_Volume::Create() {
    if (!settings.material) settings.material = &LoadVolumeMaterial();
    return settings.renderPass;
}

}  // namespace game
