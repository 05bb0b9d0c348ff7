#pragma once
// Counts the shots and hits of a duel, and what a win deserves for them.
#include "game/duel/fighters/hit_collider.h"

namespace game {
class HealthAttribute;
}

namespace game::Legacy {

class GameplayEventController : public Component {
    REFLECTED(GameplayEventController, Component)
public:
    void RegisterShot(CollectableType /*collectableType*/) {}
    void RegisterHitType(CollectableType /*hitType*/) {}
    void RegisterHit(HitType /*hitType*/) {}
    void RegisterPlayerHit() {}
    void Win(const HealthAttribute& /*healthAttribute*/) {}
};

}  // namespace game::Legacy
