#pragma once
#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

class TimerManager;

// Counts the time until the first advert between duels, and saves the timers when the player leaves or comes back.
class TimerController : public Component {
    REFLECTED(TimerController, Component)
protected:
    void OnEnable() override;
    void OnAppFocus(bool hasFocus) override;

private:
    void Construct(Needs needs) { needs(_timerManager); }
    TimerManager* _timerManager = nullptr;
};

}  // namespace game
