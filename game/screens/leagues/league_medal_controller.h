#pragma once
#include "engine/animation/animator.h"
#include "engine/particles/particle_effect.h"
#include "engine/render/camera.h"
#include "game/progression/leagues/leagues_config.h"
#include "game/ui/animations/flash_animation.h"

namespace game {

// The controller moves the 3D medal that the player turns over at the end of a week. All leagues share one medal, and
// each gives it its own material.
class LeagueMedalController : public Component {
    REFLECTED(LeagueMedalController, Component)
    static void Describe(Fields<LeagueMedalController>& fields);

public:
    void PlaySpin();
    void SetMaterial(const LeagueData& league);
    // A duration of 0 sets the field of view at once.
    void CameraFOV(float degrees, float seconds);
    void Blick();

private:
    Ref<Animator> _medalAnimator;
    Ref<MeshRenderer> _meshRenderer;
    Ref<ParticleEffect> _changeParticleSystem;
    Ref<Camera> _camera;
    Ref<FlashAnimation> _flashAnimation;
    std::string _spinSound, _flashSound;

    Tween _zoom;
};

}  // namespace game
