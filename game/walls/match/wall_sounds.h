#pragma once
// The sounds of block walls, in the duel and on the wall's screen. All are silent while the wall feature is off.
#include <string_view>

#include "engine/base/object.h"
#include "game/names.h"
#include "game/wall_meta/wall_materials.h"

namespace game {

enum class WallUiSound : int32_t { Build, Upgrade, Claim };

class WallSounds : public Object {
    REFLECTED(WallSounds, Object)
public:
    static void Prewarm();  // Loads the sounds of a match.
    // Only the first impact of a frame is heard, however many pellets hit.
    static void Impact(WallMaterial material, WallWeapon weapon, int32_t brokenCount);
    static void Ui(WallUiSound sound);
    static void Play(std::string_view id);

private:
    int64_t _lastHitFrame = -1;
};

}  // namespace game
