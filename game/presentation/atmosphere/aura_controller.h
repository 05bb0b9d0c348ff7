#pragma once
// Lets the renderer on its object glow, if the material has the switch AURA. An animation may drive the strength.
#include "engine/render/renderer.h"
#include "game/names.h"

namespace game {

class AuraController : public Component {
    REFLECTED(AuraController, Component)
    static void Describe(Fields<AuraController>& fields);

public:
    float currentIntensity = 0;

protected:
    void OnEnable() override;
    void OnUpdate() override;

private:
    Ref<Renderer> _renderer;
};

}  // namespace game
