/*
 * Drives the model of a case through its animator and reports back what the clips reach. CaseOpen
 * sets a trigger, and the names that the listener receives come in through HandleEvent. Five names
 * are milestones with methods of their own; the others are looked up in a table of sounds, which
 * OnCreate preloads.
 */
#include "game/screens/cases/case_instance.h"

#include "engine/animation/animator.h"
#include "engine/base/register.h"
#include "game/figures/animator_events_listener.h"
#include "game/presentation/audio/audio_manager.h"

namespace game {
namespace {

struct EventSound {
    std::string_view event, sound;
};
constexpr EventSound Sounds[] = {
    {"CaseRotate", "UI_CaseRotate"}, {"CaseOpenFull", "UI_CaseOpenFull"}, {"CaseCut", "UI_CaseCut"},
    {"SpawnSound", "UI_SpawnCase"},  {"OpenSound", "UI_OpenCase"},
};

}  // namespace

REGISTER(CaseInstanceProvider)

REGISTER(CaseInstance)
void CaseInstance::Describe(Fields<CaseInstance>& fields) { FIELDS(_animator, _eventsListener); }

// A sound that had to be made first would come after the movement to which it belongs.
void CaseInstance::OnCreate() {
    for (const auto& [event, sound] : Sounds) Legacy::AudioManager::Preload({sound});
}

void CaseInstance::OnEnable() {
    WhileEnabled(_eventsListener->OnEventReceived.Subscribe([this](const std::string& name) { HandleEvent(name); }));
}

void CaseInstance::CaseSpawn() { GetObject().SetActive(true); }
void CaseInstance::CaseDespawn() { GetObject().SetActive(false); }
void CaseInstance::CaseOpen() { _animator->SetTrigger("Open"); }

void CaseInstance::CaseSpawned() {
    OnCaseSpawned.Raise();
    IsCaseSpawned = true;
}

// The order matters: listeners hear of the opening while the model is still active, and the
// advance by zero applies the restarted pose before the model is deactivated.
void CaseInstance::CaseOpened() {
    OnCaseOpened.Raise();
    _animator->Restart();
    _animator->Advance(0);
    CaseDespawn();
}

void CaseInstance::HandleEvent(const std::string& name) {
    if (name == "CaseSpawned") return CaseSpawned();
    if (name == "CaseOpened") return CaseOpened();
    if (name == "CaseSpin") return CaseSpin();
    if (name == "StopSpin") return StopSpin();
    if (name == "CaseStartOpen") return CaseStartOpen();
    // A name that matches neither a milestone nor a sound is ignored.
    for (const auto& [event, sound] : Sounds)
        if (name == event) Legacy::AudioManager::Play(sound);
}

}  // namespace game
