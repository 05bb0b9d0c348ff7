#include "game/duel/gameplay_event_controller.h"

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "game/combat/combat_attributes.h"
#include "game/core/constants.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tokens/tokens_manager.h"

namespace game::Legacy {

REGISTER(GameplayEventController)

void GameplayEventController::Construct(DataManager& dataManager, TokensManager& tokensManager) {
    _tokensManager = &tokensManager;
    dataManager.SetData(Id, this);
}

void GameplayEventController::RegisterShot(CollectableType) { ++_counts.shots; }

void GameplayEventController::RegisterHitType(CollectableType hitType) {
    _lastShot = hitType;
    if (hitType == CollectableType::Shell) ++_counts.shotgunHits;
    if (hitType == CollectableType::Missile) ++_counts.rocketHits;
    if (hitType == CollectableType::Bullet) ++_counts.bulletHits;
}

void GameplayEventController::RegisterHit(HitType hitType) {
    constexpr int Row = 3;
    _lastHit = hitType;
    ++_counts.hits;
    if (hitType != HitType::HeadShot) {
        _counts.headShotsInARow = 0;
        return;
    }
    ++_counts.headShots;
    if (++_counts.headShotsInARow >= Row) _tokensManager->RegisterToken(Constants::Make3HeadshotsRow);
}

void GameplayEventController::Win(const HealthAttribute& healthAttribute) {
    const float health = healthAttribute.Value() / healthAttribute.MaxValue();
    const std::pair<int32_t, bool> deeds[] = {
        {Constants::WinWithoutHit, _counts.playerHits == 0},
        {Constants::WinWithoutMiss, _counts.hits == _counts.shots},
        {Constants::WinWithHalfHP, health >= 0.5f},
        {Constants::WinWithLowHP, health <= 0.2f},
        {Constants::WinWith5Bullet, _counts.shots <= 5},
        {Constants::WinWithShotgun, _lastShot == CollectableType::Shell},
        {Constants::WinWithBlindShot, _lastHit == HitType::BlindShot},
        {Constants::HitWithAllWeapon, _counts.shotgunHits > 0 && _counts.rocketHits > 0 && _counts.bulletHits > 0},
        {Constants::WinWithAllHeadShot, _counts.headShots == _counts.hits},
        {Constants::WinWithRocket, _lastShot == CollectableType::Missile},
    };
    for (const auto& [token, isDone] : deeds)
        if (isDone) _tokensManager->RegisterToken(token);
    Log::Info(Format("Hit{0}, Headshot{1}", _counts.hits, _counts.headShots));
}

}  // namespace game::Legacy
