#pragma once
// Counts the shots and hits of a duel, and what a win deserves for them. Others find it in the DataManager as
// "GameplayEventController".
#include "game/duel/fighters/hit_collider.h"

namespace game {
class HealthAttribute;
class TokensManager;
}  // namespace game

namespace game::Legacy {

class GameplayEventController : public Component {
    REFLECTED(GameplayEventController, Component)
public:
    static constexpr std::string_view Id = "GameplayEventController";

    // ---- of the player's shots
    void RegisterShot(CollectableType collectableType);
    void RegisterHitType(CollectableType hitType);  // what has hit
    void RegisterHit(HitType hitType);              // and where
    // Any hit, at once. RegisterHit comes only later for a limb, and never for a missile.
    void RegisterLanding() { ++_landedCount; }

    // The player was knocked out.
    void RegisterPlayerHit() { ++_playerHitCount; }
    // The player has won, with so much health left: registers the tokens for how he did it.
    void Win(const HealthAttribute& healthAttribute);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_tokensManager); }

    int32_t _hitCount = 0;
    int32_t _shotCount = 0;
    int32_t _playerHitCount = 0;
    int32_t _shotgunHit = 0;
    int32_t _rocketHit = 0;
    int32_t _bulletHit = 0;
    int32_t _headshotCount = 0;
    int32_t _headshotRowCount = 0;
    int32_t _landedCount = 0;
    HitType _lastHit = HitType::HeadShot;
    CollectableType _lastShot = CollectableType::Bullet;
    TokensManager* _tokensManager = nullptr;
};

}  // namespace game::Legacy
