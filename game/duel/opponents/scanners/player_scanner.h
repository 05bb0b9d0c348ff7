#pragma once
// The scanner tells the opponent what he sees of the player's side while he shoots.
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
    // Picks a point of the player's cover to shoot at. With a luck of 0 it lies anywhere, and the nearer the luck is to 1,
    // the closer it lies to the player. Returns the player's position when there is no cover at all.
    vec3 GetShootPoint(const Transform& player, float luck) const;
    // Returns the stretches where the player's cover is high, the nearest to him first.
    std::vector<Segment> GetSafeSegments(float threshold, float minWidth, const Transform& player) const;

private:
    void Scan(SideMap& map) override;

    uint32_t _playerMask = LayerBit(BodyLayer);
    uint32_t _obstacleMask = LayerBit(CoverLayer);
    bool _isPlayerVisible = false;
};

}  // namespace game::Legacy
