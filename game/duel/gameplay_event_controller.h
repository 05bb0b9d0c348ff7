#pragma once
// Counts the shots and hits of a duel, and what a win deserves for them. Others find it in the DataManager as
// "GameplayEventController".
#include "game/duel/fighters/hit_collider.h"

namespace game {
class DataManager;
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

    // The player was knocked out.
    void RegisterPlayerHit() { ++_counts.playerHits; }
    // The player has won, with so much health left: registers the tokens for how he did it.
    void Win(const HealthAttribute& healthAttribute);

protected:
    void OnEnable() override { _counts = {}; }

private:
    void Construct(DataManager& dataManager, TokensManager& tokensManager);

    struct Counts {
        int hits = 0;
        int shots = 0;
        int playerHits = 0;
        int shotgunHits = 0;
        int rocketHits = 0;
        int bulletHits = 0;
        int headShots = 0;
        int headShotsInARow = 0;
    };
    Counts _counts;
    HitType _lastHit = HitType::HeadShot;
    CollectableType _lastShot = CollectableType::Bullet;
    TokensManager* _tokensManager = nullptr;
};

}  // namespace game::Legacy
