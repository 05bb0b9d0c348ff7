/*
 * Runs the countdown of a turn as one sequence that drives the panels and the number. Both kinds
 * of turn share Count, and a new countdown replaces the running one. After the opponent's hiding
 * time it also shows the sign to fire for a moment.
 */
#include "game/duel/turns/counter_tab.h"

#include <cmath>

#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/tween/transform_tweens.h"
#include "engine/ui/label.h"

namespace game::Legacy {

REGISTER(CounterTab)
void CounterTab::Describe(Fields<CounterTab>& fields) {
    FIELDS(_timerPanel, _timer, _fire, _enemyHiding, _playerHiding);
}

void CounterTab::PlayerShooting(float time) {
    // Two countdowns at once would both write to the same label.
    StopSequence(_counting);
    _counting = StartSequence(Count(time, false));
}
void CounterTab::PlayerHiding(float time) {
    StopSequence(_counting);
    _counting = StartSequence(Count(time, true));
}

Task<> CounterTab::Count(float time, bool isPlayerHiding) {
    constexpr float SmallestScale = 0.75f;
    constexpr double BeforeFireSign = 0.1, FireSign = 2;  // seconds
    _enemyHiding->SetActive(!isPlayerHiding);
    _playerHiding->SetActive(isPlayerHiding);
    _fire->SetActive(false);
    _timerPanel->SetActive(true);
    // Begun seconds count as whole ones: 2.4 shows 3, 2, 1 and lasts 3 seconds. A time of 0 shows
    // no number.
    for (int seconds = ToInteger(std::ceil(time)); seconds >= 1; --seconds) {
        _timer->SetText(std::to_string(seconds));
        _timer->GetTransform().SetLocalScale(vec3(1));
        ScaleTo(_timer->GetTransform(), SmallestScale, 1);
        co_await Seconds(1);
    }
    _timerPanel->SetActive(false);
    if (isPlayerHiding) co_return;
    _enemyHiding->SetActive(false);
    co_await Seconds(BeforeFireSign);
    _fire->SetActive(true);
    co_await Seconds(FireSign);
    _fire->SetActive(false);
}

void CounterTab::Shoot() { _fire->SetActive(false); }

void CounterTab::Stop() {
    // The sequence stops first, since a running one could show the signs again.
    StopSequence(_counting);
    _timerPanel->SetActive(false);
    _fire->SetActive(false);
}

}  // namespace game::Legacy
