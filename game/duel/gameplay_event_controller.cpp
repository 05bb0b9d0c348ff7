/*
 * Keeps running tallies of the player's shots and hits and turns them into tokens. Enabling the
 * component zeroes the counters, the Register methods then add to them as the duel goes on, and
 * Win weighs the totals against a table of deeds. The one token that doesn't wait for a win is
 * that for headshots in a row, which RegisterHit hands over at once.
 */
#include "game/duel/gameplay_event_controller.h"

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "game/combat/combat_attributes.h"
#include "game/core/ids/constants.h"
#include "game/services/scene_data/data_providers.h"
#include "game/tokens/tokens_manager.h"

namespace game::Legacy {

REGISTER(GameplayEventController)

void GameplayEventController::OnEnable() {
    _hitCount = _shotCount = _playerHitCount = 0;
    _shotgunHit = _rocketHit = _bulletHit = 0;
    _headshotCount = _headshotRowCount = _landedCount = 0;
}

void GameplayEventController::RegisterShot(CollectableType) { ++_shotCount; }

void GameplayEventController::RegisterHitType(CollectableType hitType) {
    // Win takes the type stored last as that of the winning hit.
    _lastShot = hitType;
    if (hitType == CollectableType::Shell) ++_shotgunHit;
    if (hitType == CollectableType::Missile) ++_rocketHit;
    if (hitType == CollectableType::Bullet) ++_bulletHit;
}

void GameplayEventController::RegisterHit(HitType hitType) {
    constexpr int Row = 3;
    _lastHit = hitType;
    ++_hitCount;
    if (hitType != HitType::HeadShot) {
        _headshotRowCount = 0;
        return;
    }
    ++_headshotCount;
    // The third headshot in a row registers the token, and so do the fourth and fifth. A miss
    // doesn't break the row, since only RegisterHit resets it.
    if (++_headshotRowCount >= Row) _tokensManager->RegisterToken(Constants::Make3HeadshotsRow);
}

void GameplayEventController::Win(const HealthAttribute& healthAttribute) {
    const float health = healthAttribute.Value() / healthAttribute.MaxValue();
    // Deeds are independent, so one win can earn several. With 30 of 100 health the share is 0.3
    // and neither health token is due; exactly 0.5 still counts as half. Headshots are compared
    // with landings, not with _hitCount, so a missile that lands rules out the all-headshots
    // token.
    const std::pair<int32_t, bool> deeds[] = {
        {Constants::WinWithoutHit, _playerHitCount == 0},
        {Constants::WinWithoutMiss, _landedCount == _shotCount},
        {Constants::WinWithHalfHP, health >= 0.5f},
        {Constants::WinWithLowHP, health <= 0.2f},
        {Constants::WinWith5Bullet, _shotCount <= 5},
        {Constants::WinWithShotgun, _lastShot == CollectableType::Shell},
        {Constants::WinWithBlindShot, _lastHit == HitType::BlindShot},
        {Constants::HitWithAllWeapon, _shotgunHit > 0 && _rocketHit > 0 && _bulletHit > 0},
        {Constants::WinWithAllHeadShot, _headshotCount == _landedCount},
        {Constants::WinWithRocket, _lastShot == CollectableType::Missile},
    };
    for (const auto& [token, isDone] : deeds)
        if (isDone) _tokensManager->RegisterToken(token);
    Log::Info(Format("Hit{0}, Headshot{1}", _hitCount, _headshotCount));
}

}  // namespace game::Legacy

namespace game {

// The duel's scene publishes its statistics with this provider. Only content names it.
class GameplayEventProvider : public DataProvider<Legacy::GameplayEventController> {
    REFLECTED(GameplayEventProvider, DataProvider<Legacy::GameplayEventController>)
};
REGISTER(GameplayEventProvider)

}  // namespace game
