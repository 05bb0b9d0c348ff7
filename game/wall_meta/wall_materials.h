#pragma once
#include <cstdint>

namespace game {

enum class WallMaterial : uint8_t { Wood, Brick, Metal };
enum class WallWeapon : uint8_t { Rifle, Shotgun, Rocket };

// How the blocks of one part of a wall behave under fire.
struct WallPartStats {
    WallMaterial Material = WallMaterial::Wood;
    float Hp = 0;               // The hit points of one block.
    float NeighbourDamage = 0;  // The share of a hit that the blocks around it take, from 0 to 1.
    float RifleMultiplier = 0;
    float ShotgunMultiplier = 0;
    float RocketMultiplier = 0;
    float BotBlindLuckCap = 0;  // The most luck, in percent, that an opponent has when he fires blindly at this part.

    float WeaponMultiplier(WallWeapon weapon) const {
        if (weapon == WallWeapon::Rifle) return RifleMultiplier;
        return weapon == WallWeapon::Shotgun ? ShotgunMultiplier : RocketMultiplier;
    }
};

}  // namespace game
