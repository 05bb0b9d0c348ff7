#pragma once
// An effect that hands itself back when its time is over.
#include "game/core/scene_object_instance.h"

namespace game {

class VFXInstance : public SceneObjectInstance {
    REFLECTED(VFXInstance, SceneObjectInstance)
    static void Describe(Fields<VFXInstance>& fields);

public:
    void SetDelay(float seconds) { delay = seconds; }

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override { Release(); }

private:
    float delay = 3;   // seconds that it is seen, of game time
    double _time = 0;  // when it was enabled
};

}  // namespace game
