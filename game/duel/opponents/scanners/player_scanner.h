#pragma once
// What the opponent sees of the player's side while he shoots.
#include "engine/physics/physics_world.h"
#include "game/core/layers.h"
#include "game/duel/opponents/scanners/side_scanner.h"

namespace game::Legacy {

class PlayerScanner : public SideScanner {
    REFLECTED(PlayerScanner, SideScanner)
    static void Describe(Fields<PlayerScanner>& fields);

public:
    PlayerScanner() : SideScanner(GamePhase::PlayerHiding, GamePhase::PlayerShooting, SideMap::Rest::Dropped) {}

    bool IsPlayerVisible() const { return _isPlayerVisible; }
    // A point of the player's cover to shoot at: anywhere for luck 0, the closer to him the nearer luck is to 1. Where
    // there is no cover at all, himself.
    vec3 GetShootPoint(const Transform& player, float luck) const;
    // Where the player's cover is high, the nearest to him first.
    std::vector<Segment> GetSafeSegments(float threshold, float minWidth, const Transform& player) const;

private:
    void Scan(SideMap& map) override;

    uint32_t _playerMask = LayerBit(BodyLayer);
    uint32_t _obstacleMask = LayerBit(CoverLayer);
    bool _isPlayerVisible = false;
};

}  // namespace game::Legacy
