/*
 * Runs the opponent's side of the turns in which the player shoots. EnemyBotHiding builds an RBot
 * for each turn and feeds it in every fixed step with what the scanner sees and how much time has
 * passed; the RBot gets the movement and the scanner to act with. GuideBotHiding needs no such
 * loop and queues a fixed dodge when the turn starts. Both rely on EndHidingPhase to stop the
 * sequences that a turn has started.
 */
#include "game/duel/opponents/hiding_bot.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/opponents/bot_movement.h"
#include "game/duel/opponents/scanners/bot_safe_zone_scanner.h"
#include "game/presentation/markers/marker_target.h"
#include "game/progression/arenas/arena_manager.h"

namespace game::Legacy {

REGISTER(HidingBot)
REGISTER(EnemyBotHiding)
REGISTER(GuideBotHiding)

void HidingBot::Describe(Fields<HidingBot>& fields) { FIELDS(_zoneScanner, _movement); }

void HidingBot::SetStartState(const std::string& nickname, Sprite* avatar, int32_t totalCups) {
    HPPanel()->SetInfo(nickname, avatar, totalCups);
}

void HidingBot::EndHidingPhase() { StopSequences(); }

// ---- EnemyBotHiding

void EnemyBotHiding::SetStartState(const std::string& nickname, Sprite* avatar, int32_t totalCups) {
    HidingBot::SetStartState(nickname, avatar, totalCups);
    _risky = _arenaManager->GetTotalGames(GameResult::Total) != 0 ? 100 : 0;
}

void EnemyBotHiding::StartHidingPhase(float timer) {
    BeginTurn();
    // The RBot has to exist before InfoUpdate starts, because each of its steps hands the info to
    // it.
    _vbot.emplace(GetTransform(), GetMovement(), GetScanner());
    StartSequence(InfoUpdate());
    _playerCanShotTimer = timer;
}

// The sequences stop first, as InfoUpdate would otherwise reach for an RBot that is gone.
void EnemyBotHiding::EndHidingPhase() {
    HidingBot::EndHidingPhase();
    _vbot.reset();
}

Task<> EnemyBotHiding::InfoUpdate() {
    while (true) {
        const float seconds = Clock::Current().GetFixedStep();
        const VisibleLevel visible = GetScanner().Visible();
        // The step is added after the reset, so while he is seen the timer shows one fixed step
        // and not 0.
        if (visible != VisibleLevel::Hidden) _visibleTimer = 0;
        _visibleTimer += seconds;
        _playerCanShotTimer -= seconds;
        _currentInfo = {visible, _visibleTimer, _playerCanShotTimer, _risky};
        _vbot->SetInfo(_currentInfo);
        co_await FixedStep();
    }
}

// ---- GuideBotHiding

void GuideBotHiding::Describe(Fields<GuideBotHiding>& fields) { FIELDS(_portrait, _markerTarget); }

void GuideBotHiding::SetStartState(const std::string& nickname, Sprite* avatar, int32_t totalCups) {
    const bool isFirstDuel = _arenaManager->GetTotalGames(GameResult::Total) == 0;
    // The panel and the marker both get this picture, so they show the same face.
    Sprite* const picture = isFirstDuel && _portrait ? _portrait.Get() : avatar;
    HidingBot::SetStartState(nickname, picture, totalCups);
    if (_markerTarget) {
        _markerTarget->SetIconSprite(picture);
        _markerTarget->GetObject().SetActive(true);
    }
    GetScanner().SetMapBounds({-10, 10}, {0, 3}, -5, 10);
    GetUnit().SetPhase(UnitPhase::Move);
}

void GuideBotHiding::StartHidingPhase(float /*timer*/) {
    constexpr float Dodges[] = {0.4f, -0.4f, 1, -1, 1.4f, -1.4f};
    constexpr float ForTheRestOfTheTurn = 1000005;
    // The first six turns go through the table in order, and from the seventh on he repeats 0.4.
    const float dodge = _iteration < static_cast<int>(std::size(Dodges)) ? Dodges[_iteration] : Dodges[0];
    ++_iteration;
    BeginTurn();
    GetMovement().AddXStep({{.X = dodge, .Time = 1.7f}}, true);
    GetMovement().AddYStep({{.Y = 1, .Time = 2.5f}});
    // Queued behind the dodge, and far longer than a turn, so that he stays put until the turn
    // ends.
    GetMovement().AddXStep({{.X = 0, .Time = ForTheRestOfTheTurn, .Freeze = true}});
}

}  // namespace game::Legacy
