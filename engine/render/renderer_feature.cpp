/*
 * Ties a feature's passes to one of three camera events of Graphics for as long as it is enabled.
 */
#include "engine/render/renderer_feature.h"

#include "engine/base/register.h"
#include "engine/render/graphics.h"

namespace engine {

REGISTER(RendererFeature)

void RendererFeature::OnEnable() {
    Graphics& graphics = Graphics::Current();
    // Create comes before the subscription, so no camera can call the passes before their
    // resources exist.
    const InjectionPoint point = Create();
    Event<Camera&>& event = point == InjectionPoint::BeforeSkybox  ? graphics.OnBeforeSky
                            : point == InjectionPoint::AfterSkybox ? graphics.OnAfterSky
                                                                   : graphics.OnBeforeEffects;
    WhileEnabled(event.Subscribe([this](Camera& camera) { AddRenderPasses(camera); }));
}

}  // namespace engine
