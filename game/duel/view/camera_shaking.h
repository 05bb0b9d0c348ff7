#pragma once
// Shakes the camera of a duel. Sits between the camera and what moves it.
#include <vector>

#include "engine/scene/component.h"
#include "engine/space/math.h"
#include "game/names.h"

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
    void OnUpdate() override;

private:
    struct Preset {
        float degrees = 1;
        float seconds = 0.3f;
        float speed = 20;  // how often it swings, more or less, in a second

        static void Describe(Fields<Preset>& fields);
    };

    std::vector<Preset> _presets;
    Preset _running;
    float _time = 0;
};

}  // namespace game::Legacy
