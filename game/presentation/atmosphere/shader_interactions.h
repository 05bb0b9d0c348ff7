#pragma once
// Plants give way to something that moves through them (content/shaders/plants.glsl).
#include <vector>

#include "engine/render/material.h"
#include "engine/render/render_texture.h"
#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

// What the plants give way to. A scene has one at most.
class ShaderInteractionObject : public Component {
    REFLECTED(ShaderInteractionObject, Component)
    static void Describe(Fields<ShaderInteractionObject>& fields);

public:
    static void Blit(RenderTexture& target, Material& material, int pass);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;

private:
    float radius = 5;  // metres
    Material material;
    RenderTexture _renderTexture;
};

enum class InteractType : int32_t { None, Push, Squash };

// A plant. It sets up materials of its own for the mesh renderers on and below it, once, when it is created.
class ShaderInteractionSubject : public Component {
    REFLECTED(ShaderInteractionSubject, Component)
    static void Describe(Fields<ShaderInteractionSubject>& fields);

protected:
    void OnCreate() override;

private:
    void Configure(Material& material);

    InteractType interactType = InteractType::None;
    bool windInfluence = true;
    float multiplier = 1;  // greater bends it more
    std::vector<Ref<Material>> _materialsList;
};

}  // namespace game
