#pragma once
#include <string>

#include "game/core/scene_object_instance.h"
#include "game/services/scene_data/data_providers.h"

namespace engine {
class Animator;
}

namespace game {

class AnimatorEventsListener;

// The 3D model of a case that is being opened. Its clips send named events, which it turns into its own events and into
// sounds.
class CaseInstance : public SceneObjectInstance {
    REFLECTED(CaseInstance, SceneObjectInstance)
    static void Describe(Fields<CaseInstance>& fields);

public:
    Event<> OnCaseSpawned, OnCaseOpened, OnCaseSpin, OnCaseStopSpin, OnCaseStartOpen;
    bool IsCaseSpawned = false;  // The clip with which the case appears has ended.

    void CaseSpawn();
    void CaseDespawn();
    void CaseOpen();

    // ---- the milestones of the clips

    void CaseSpawned();
    // Raises the event, returns the model to its first pose and deactivates it, so that it can be shown again.
    void CaseOpened();
    void CaseSpin() { OnCaseSpin.Raise(); }
    void StopSpin() { OnCaseStopSpin.Raise(); }
    void CaseStartOpen() { OnCaseStartOpen.Raise(); }

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    void HandleEvent(const std::string& name);

    Ref<Animator> _animator;
    Ref<AnimatorEventsListener> _eventsListener;
};

class CaseInstanceProvider : public DataProvider<CaseInstance> {
    REFLECTED(CaseInstanceProvider, DataProvider<CaseInstance>)
};

}  // namespace game
