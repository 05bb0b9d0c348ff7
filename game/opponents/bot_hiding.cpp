/*
 * Runs a bot's hiding turns and its reaction to hits. SetStartState prepares the bot, and
 * StartHidingPhase opens a turn through BeginTurn, which makes it ready to be knocked out again.
 * An enemy then feeds its _vbot at every fixed step, while a guide gets a fixed set of moves. A
 * knockout in OnBodyHit ends the phase before GotHit is raised.
 */
#include "game/opponents/bot_hiding.h"

#include "engine/base/clock.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/combat/combat_attributes.h"
#include "game/combat/damage.h"
#include "game/core/tags.h"
#include "game/duel/fighters/unit.h"
#include "game/opponents/bot_movement.h"
#include "game/opponents/bot_safe_zone_scanner.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/progression/arena_manager.h"

namespace game::Legacy {

namespace {
constexpr float AsGoodAsDead = 1.5f;  // health that isn't worth leaving
constexpr double CryDelay = 0.1;
}  // namespace

REGISTER(BotHiding)
REGISTER(EnemyBotHiding)
REGISTER(GuideBotHiding)

void BotHiding::Describe(Fields<BotHiding>& fields) {
    fields("_hPPanel", &BotHiding::_hPPanel)("_simpleDamageReceiver", &BotHiding::_simpleDamageReceiver);
    fields("_zoneScanner", &BotHiding::_zoneScanner)("_movement", &BotHiding::_movement);
}

Unit& BotHiding::GetUnit() const { return *GetComponent<Unit>(); }

void BotHiding::SetStartState(const std::string& nickname, Sprite* avatar, int32_t totalCups) {
    _hPPanel->SetInfo(nickname, avatar, totalCups);
}

void BotHiding::BeginTurn() {
    _knockedOut = false;
    GetUnit().SetPhase(UnitPhase::Move);
}

void BotHiding::OnBodyHit(HitCollider& col, const RayHit& hit, float impactForce,
                          const std::shared_ptr<AttackData>& attackData, bool knockOut) {
    HealthAttribute& health = *GetUnit().GetAttribute<CharacteristicsTag, HealthAttribute>();
    DamageAttribute& damage = *attackData->GetAttribute<DynamicsTag, DamageAttribute>();
    const float before = health.Value();
    float taken = static_cast<float>(Round(damage.Value()));
    // At 10 health, a hit of 9 would leave 1, which is within 1.5, so it becomes the full maximum.
    // A hit of 8 leaves 2 and stays as it is.
    if (before - taken <= AsGoodAsDead) taken = health.MaxValue();
    // The maximum goes first, so that SetValue doesn't meet an old, lower one.
    damage.SetMaxValue(taken);
    damage.SetValue(taken);
    _simpleDamageReceiver->ReceiveDamage(attackData);

    // Worked out from the numbers above, as ReceiveDamage may have changed health by now. It can
    // be far below zero: 10 health with a maximum of 100 gives -90.
    const float left = before - taken;
    if ((left <= 0 || knockOut) && !_knockedOut) {
        // Set before the calls below, so that a hit they cause can't enter here again. BeginTurn
        // clears it.
        _knockedOut = true;
        EndHidingPhase();
        GetUnit().SetPhase(UnitPhase::GotHit);
        col.ApplyForce(hit, impactForce);
        GotHit.Raise(false, ToInteger(left), &health);
    }
    // Hits close together share one cry: one at 5.0 starts it and keeps others silent until 5.1.
    if (const double now = Clock::Current().GetTime(); now >= _silentUntil) {
        _silentUntil = now + CryDelay;
        StartSequence(CryOut());
    }
}

Task<> BotHiding::CryOut() {
    co_await Seconds(CryDelay);
    AudioManager::Play("Voice_Hitted");
}

// ---- EnemyBotHiding

void EnemyBotHiding::SetStartState(const std::string& nickname, Sprite* avatar, int32_t totalCups) {
    BotHiding::SetStartState(nickname, avatar, totalCups);
    _risky = _arenaManager->GetTotalGames(GameResult::Total) != 0 ? 100 : 0;
}

void EnemyBotHiding::StartHidingPhase(float timer) {
    BeginTurn();
    // Made before the sequence starts, because InfoUpdate uses it without a test.
    _vbot.emplace(GetTransform(), GetMovement(), GetScanner());
    StartSequence(InfoUpdate());
    _playerCanShotTimer = timer;
}

void EnemyBotHiding::EndHidingPhase() {
    BotHiding::EndHidingPhase();
    // The loop in InfoUpdate mustn't take another step after this.
    _vbot.reset();
}

Task<> EnemyBotHiding::InfoUpdate() {
    while (true) {
        const float seconds = Clock::Current().GetFixedStep();
        const VisibleLevel visible = GetScanner().Visible();
        // The step is added after the reset, so the timer reads one step while the bot is seen.
        // With steps of 0.02, it reads 0.02, and 0.08 after three hidden steps.
        if (visible != VisibleLevel::Hidden) _visibleTimer = 0;
        _visibleTimer += seconds;
        _playerCanShotTimer -= seconds;
        _vbot->SetInfo({visible, _visibleTimer, _playerCanShotTimer, _risky});
        co_await FixedStep();
    }
}

// ---- GuideBotHiding

void GuideBotHiding::SetStartState(const std::string& nickname, Sprite* avatar, int32_t totalCups) {
    BotHiding::SetStartState(nickname, avatar, totalCups);
    GetScanner().SetMapBounds({-10, 10}, {0, 3}, -5, 10);
    GetUnit().SetPhase(UnitPhase::Move);
}

void GuideBotHiding::StartHidingPhase(float /*timer*/) {
    constexpr float Dodges[] = {0.4f, -0.4f, 1, -1, 1.4f, -1.4f};
    constexpr float ForTheRestOfTheTurn = 1e6f;
    // An _iteration of 5 gives -1.4; from 6 on it is 0.4 each time.
    const float dodge = _iteration < static_cast<int>(std::size(Dodges)) ? Dodges[_iteration] : Dodges[0];
    ++_iteration;
    BeginTurn();
    GetMovement().AddXStep({{.X = dodge, .Time = 1.7f}}, true);
    GetMovement().AddYStep({{.Y = 1, .Time = 2.5f}});
    // The time is so long that no further X step has to follow.
    GetMovement().AddXStep({{.X = 0, .Time = ForTheRestOfTheTurn, .Freeze = true}});
}

}  // namespace game::Legacy
