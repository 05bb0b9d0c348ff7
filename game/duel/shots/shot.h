#pragma once
// One pull of the trigger. The record is made when a shooter fires (BulletShot, ShotgunShell, Missile), and each bullet,
// pellet, rocket and explosion of the shot shares it. So what they do counts together, and never with another shot.
//
// What a single round has to tell the walls that it crosses is in WallHitContext.
#include "game/duel/turns/cartridges.h"

namespace game {
class Device;
}

namespace game::Legacy {

struct Shot {
    // Throws without a weapon, and for one whose rounds don't move.
    Shot(CollectableType type, game::Device* device);

    float Spread() const { return SpreadRadius * 0.001f; }  // metres in each metre

    CollectableType Type;
    const Cartridge& Kind;      // what such cartridges have in common
    Ref<game::Device> Device;   // the weapon
    bool IsPlayers = false;     // or else the opponent's
    float ProjectileSpeed = 0;  // metres a second
    float ImpactForce = 0;
    float ImpactRadius = 0;  // metres
    float SpreadRadius = 0;  // millimetres in each metre
    float AOERadius = 0;     // metres, of an explosion
    int32_t BulletsPerShot = 0;
    // Only so many of the rounds that reach a body hurt it. Bullets know no limit.
    int32_t DamagingHitsLimit = 0;
    int32_t HitsDone = 0;

private:
    void SetProjectileCharacteristics(const game::Device& device);
};

}  // namespace game::Legacy
