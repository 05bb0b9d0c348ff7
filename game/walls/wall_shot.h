#pragma once
// What a shot and the walls that it crosses have to know of each other. A projectile that has found its way does this
// before it hits the cover that it crossed:
//
//     WallShot::Begin(projectile, WallWeapon::Rifle);
//     const float multiplier = WallShot::DamageMultiplier(crossed);  // of the damage behind the cover
//
// While the wall feature is off, cover takes nothing from the damage.
#include <array>
#include <optional>
#include <vector>

#include "engine/base/object.h"
#include "game/wall_meta/wall_materials.h"
#include "game/walls/object_to_hit.h"

namespace game {

class Projectile;

struct WallShot {
    static bool IsPlayerShot(const Projectile* projectile);
    // From now until the crossed cover is hit, this projectile is the one that hits.
    static void Begin(const Projectile* projectile, WallWeapon weapon);
    // A pellet belongs to a blast (WallHitContext::BeginBlast) until it begins.
    static void TagPellet(const Projectile* projectile, int32_t blastId);
    // Drops the tags of pellets that never met anything.
    static void ForgetPellets();

    // What remains of the damage: the strongest of the crossed counts, alone. Remembered in WallDamageReduction.
    static float DamageMultiplier(const std::vector<IObjectToHit*>& crossed);
    static float DamageMultiplierSingle(IObjectToHit* crossed);  // or none
    static void MarkReduction(float reduction, int32_t level);
};

// The shot that is hitting, for the walls.
class WallHitContext : public Object {
    REFLECTED(WallHitContext, Object)
public:
    WallHitContext() { _pelletBlast.reserve(UsualPellets); }

    static WallWeapon Weapon() { return Current()._weapon; }
    static bool ShooterIsPlayer() { return Current()._shooterIsPlayer; }
    static int32_t ShotId() { return Current()._shotId; }
    static int32_t BlastId() { return Current()._blastId; }  // the same for all pellets of a shell

    // A bullet or a rocket is a blast of its own.
    static void BeginShot(WallWeapon weapon);
    static int32_t BeginBlast();  // It returns the id of the new blast.
    // Returns true once for each blast.
    static bool TryConsumeChunkRoll(int32_t blastId);

private:
    friend WallShot;
    static constexpr size_t UsualPellets = 64;
    struct PelletTag {
        Ref<const Projectile> Pellet;
        int32_t BlastId;
    };

    static WallHitContext& Current();
    std::optional<int32_t> TakeTag(const Projectile* pellet);

    WallWeapon _weapon = WallWeapon::Rifle;
    bool _shooterIsPlayer = false;
    int32_t _shotId = 0;
    int32_t _blastId = 0;
    int32_t _lastBlastId = 0;  // A pellet's tag takes _blastId back, and no id may be given twice.
    std::array<int32_t, 16> _consumed{};
    size_t _consumedNext = 0;
    std::vector<PelletTag> _pelletBlast;
};

// What cover took from the last shot that crossed some, for those who show the hit.
class WallDamageReduction : public Object {
    REFLECTED(WallDamageReduction, Object)
public:
    static float LastReduction() { return Current()._lastReduction; }
    static int32_t LastLevel() { return Current()._lastLevel; }
    static int64_t LastReductionFrame() { return Current()._lastReductionFrame; }  // long ago before the first

    // The largest among them, which is remembered.
    static float FromHits(const std::vector<IObjectToHit*>& objectsHit);

private:
    friend WallShot;
    static WallDamageReduction& Current();
    static void Remember(float reduction, int32_t level);

    float _lastReduction = 0;
    int32_t _lastLevel = 0;
    int64_t _lastReductionFrame = -100;
};

}  // namespace game
