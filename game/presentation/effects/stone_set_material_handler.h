#pragma once
#include "engine/scene/component.h"
#include "game/names.h"

namespace engine {
class Material;
class ParticleEffect;
}  // namespace engine

namespace game {

// Lets debris look like what it broke from.
class StoneSetMaterialHandler : public Component {
    REFLECTED(StoneSetMaterialHandler, Component)
    static void Describe(Fields<StoneSetMaterialHandler>& fields);

public:
    void SetMaterial(Material* material);

private:
    Ref<ParticleEffect> _particleSystem;
};

}  // namespace game
