#pragma once
// Shakes the camera of a duel. Sits between the camera and what moves it.
#include "engine/scene/component.h"
#include "game/names.h"

namespace engine {
class Animator;
}

namespace game::Legacy {

class CameraShaking : public Component {
    REFLECTED(CameraShaking, Component)
    static void Describe(Fields<CameraShaking>& fields);

public:
    static CameraShaking* Instance();  // of the duel that goes on, or none

    // 0: a hit on the player's head, 1: another hit on him or his wall, 2: his own shot. Nothing where no duel is.
    static void Shake(int index);

protected:
    void OnCreate() override;

private:
    Task<> Play(int index);

    Ref<Animator> _anim;  // Its parameter "Shake" begins a shake, and is -1 otherwise.
};

}  // namespace game::Legacy
