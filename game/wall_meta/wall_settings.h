#pragma once
// The wall's values that the publisher can tune from afar, as a JSON object whose keys are these names in any letter
// case. A number of -1 and an empty text mean "not set". WallTuning, WallEconomy and WallTypes each take their own.
#include <limits>
#include <string>
#include <type_traits>

#include "engine/base/fields.h"
#include "engine/base/json.h"
#include "game/names.h"

namespace game {

struct WallSettings {
    static void Describe(Fields<WallSettings>& fields);

    // Members that the object lacks keep their defaults. A value of the wrong kind throws a FormatError.
    static WallSettings Convert(const Json::Map& object);
    static WallSettings Unset();
    // Returns the members of `parsed` that the object names. All the others are not set.
    static WallSettings OnlyPresent(const Json::Map& object, const WallSettings& parsed);

    std::string damageReduction = "8,11,12,22,25";  // In percent, for each level.
    int reductionEnabled = 1;
    int collapseEnabled = 1;
    std::string hp = "1,1.5,3";  // For wood, brick and metal.
    float rifleDamage = 1;
    float shotgunPelletDamage = 0.5f;
    float shotgunSplashRadius = 0.16f;
    float shotgunSplashFactor = 0.35f;
    float rocketDamage = 3;
    float rocketRadius = 0.75f;
    float rocketMinFalloff = 0.3f;
    // The rifle against the three materials, then the shotgun, then the rocket.
    std::string weaponVsMaterial = "1,1,1,1,0.8,0.7,1.5,1.2,1";
    float neighbourDamageBrick = 0.5f;
    float neighbourDamageMetal = 0.5f;
    float brickChunkChanceRifle = 0.4f;
    float brickChunkChanceShotgun = 0.4f;
    int brickChunkExtraMin = 1;
    int brickChunkExtraMax = 2;
    int feelVariant = 0;
    float pushPerHit = 0.3f;
    float neighbourPush = 0.5f;
    float recessDarken = 0.6f;
    float tiltPerHit = 6;
    float singleHitPushFloor = 0.9f;
    float maxPushDepth = 0.6f;
    float maxTilt = 12;
    int metalCourseSpan = 1;
    int adjacencyNeedState = 1;
    int unlockLeagueWindow = 0;
    int unlockLeagueOuterBottom = 0;
    int unlockLeagueOuterTop = 0;
    std::string botBlindLuckCap = "50,28,25";  // For wood, brick and metal.
};

// A remote value is never clamped: it applies as it is or not at all. One that isn't finite lies in no range.
template <class T>
void TakeIfWithin(T& target, T remote, std::type_identity_t<T> least,
                  std::type_identity_t<T> most = std::numeric_limits<T>::max()) {
    if (remote >= least && remote <= most) target = remote;
}

}  // namespace game
