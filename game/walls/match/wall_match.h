#pragma once
// Brings the block walls into a duel. While the wall feature is on, each side's barricade gives way to one: the player gets
// the wall that he has built, and the opponent one that is made to match it.
#include "engine/base/object.h"
#include "engine/space/math.h"
#include "game/names.h"

namespace game {

class BlockWall;

class WallMatch : public Object {
    REFLECTED(WallMatch, Object)
public:
    // A match spawns the opponent's wall first. Returns none while the feature is off, or without a barricade.
    static BlockWall* Spawn(SceneObject* barricade, bool isPlayerWall);

    // The walls of the match that goes on, or none.
    static BlockWall* PlayerWall();
    static BlockWall* EnemyWall();

    // Both are -1 without the wall's manager.
    static int32_t CurrentLeague();
    static int32_t PlayerLeague() { return CurrentLeague(); }

    // A developer's switches: the feel of impacts, and the level that all slots get unless it is negative.
    static int32_t FeelCheat();
    static void SetFeelCheat(int32_t feel);
    static int32_t ForcedStateCheat();
    static void SetForcedStateCheat(int32_t level);

private:
    static WallMatch& Current();

    Ref<BlockWall> _playerWall, _enemyWall;
};

struct WallBotRules {
    // The most luck, of 100, that the opponent has against a player whom he can't see. A sturdier block before the
    // player's chest leaves him less; without one it is `legacyCap`.
    static float BlindLuckCap(const vec3& playerChestWorld, float legacyCap);
};

}  // namespace game
