/*
 * Puts a changed copy of the current drawing quality in force while the component is enabled, and
 * puts the earlier override back afterwards. Holding a copy is what marks a component as the
 * owner: enabling makes one if nobody has it, ApplySettings writes into it, and disabling gives it
 * up.
 */
#include "game/presentation/render/scene_shadow_quality.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/render/shadow_fit.h"
#include "engine/scene/scenes.h"

namespace game {

REGISTER(SceneShadowQuality)
void SceneShadowQuality::Describe(Fields<SceneShadowQuality>& fields) {
    FIELDS(resolution, shadowDistance, cascadeCount);
}

// Inactive objects are searched as well, because ownership hangs on the copy and not on being
// enabled.
bool SceneShadowQuality::HasOwner() {
    return std::ranges::any_of(Scenes::Current().FindComponents<SceneShadowQuality>(Inactive::Include),
                               [](const SceneShadowQuality* one) { return one->runtimeAsset != nullptr; });
}

void SceneShadowQuality::OnEnable() {
    if (HasOwner())
        return Log::Warning(
            "Only one SceneShadowQuality may be active at a time. Disable the previous component before enabling "
            "another.");
    Graphics& graphics = Graphics::Current();
    const DrawingQuality& source = graphics.GetQuality();
    if (!source.hasShadows)
        Log::Warning(
            "Switch the sun's shadows on in the source drawing quality. SceneShadowQuality changes shadow quality but "
            "does not enable shadow support.");

    previousQualityAsset = graphics.qualityOverride;
    runtimeAsset = std::make_unique<DrawingQuality>(source);
    runtimeAsset->name = source.name + " (Scene Shadow Override)";
    // The copy gets its values before it becomes the override, so it is never in force with those
    // of the source.
    ApplySettings();
    graphics.qualityOverride = runtimeAsset.get();
}

// The fields are clamped even without a copy: a distance of -5 becomes 0, and a count of 0 becomes
// 1.
void SceneShadowQuality::ApplySettings() {
    shadowDistance = std::max(shadowDistance, 0.f);
    cascadeCount = std::clamp(cascadeCount, 1, MaxShadowMaps);
    if (!runtimeAsset) return;
    runtimeAsset->shadowResolution = int(resolution);
    runtimeAsset->shadowDistance = shadowDistance;
    runtimeAsset->shadowMaps = cascadeCount;
}

void SceneShadowQuality::OnDisable() {
    if (!runtimeAsset) return;
    Graphics& graphics = Graphics::Current();
    // An override that somebody else has set meanwhile stays. The pointer is taken back before the
    // copy is destroyed, since Graphics would otherwise keep one to a dead object.
    if (graphics.qualityOverride == runtimeAsset.get()) graphics.qualityOverride = previousQualityAsset;
    runtimeAsset.reset();
    previousQualityAsset = nullptr;
}

}  // namespace game
