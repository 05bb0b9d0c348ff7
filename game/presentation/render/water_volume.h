#pragma once
// The material "Water_Volume" tints what lies in a box of water. Its vector "bounds" is the size of that box, and "pos"
// its middle.
#include "engine/render/material.h"
#include "engine/render/renderer_feature.h"
#include "game/names.h"

namespace game {

// Stands on a water surface, and keeps the top of the box there.
class Water_Settings : public Component {
    REFLECTED(Water_Settings, Component)
    static void Describe(Fields<Water_Settings>& fields);

protected:
    void OnUpdate() override;

private:
    Ref<Material> waterVolume;    // none: "Water_Volume"
    Ref<Material> waterMaterial;  // none: that of this object's mesh renderer
};

// Gives the volume's material a pass in every camera's picture. The pass draws nothing: a scene shows the volume by a
// renderer with that material.
class Water_Volume : public RendererFeature {
    REFLECTED(Water_Volume, RendererFeature)
    static void Describe(Fields<Water_Volume>& fields);

public:
    struct _Settings {
        Ref<Material> material;  // none: "Water_Volume"
        InjectionPoint renderPass = InjectionPoint::AfterSkybox;

        static void Describe(Fields<_Settings>& fields);
    };
    _Settings settings;

protected:
    InjectionPoint Create() override;
    void AddRenderPasses(Camera&) override {}
};

}  // namespace game
