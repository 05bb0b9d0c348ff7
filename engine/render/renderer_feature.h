#pragma once
// A renderer feature adds passes of its own to the picture of every camera, for as long as it is enabled. It draws with
// the calls of Graphics, and usually takes its settings from the volumes (volume.h).
#include "engine/scene/component.h"

namespace engine {

class Camera;

// The places in a camera's picture at which a feature can draw.
enum class InjectionPoint : uint8_t { BeforeSkybox, AfterSkybox, BeforePostProcessing };

class RendererFeature : public Component {
    REFLECTED(RendererFeature, Component)

protected:
    void OnEnable() override;
    void OnDisable() override { Dispose(); }

    // Makes what the passes need, and returns where they are drawn.
    virtual InjectionPoint Create() = 0;
    // Called for each camera when its picture has reached that place.
    virtual void AddRenderPasses(Camera& camera) = 0;
    virtual void Dispose() {}
};

}  // namespace engine
