#pragma once
#include "engine/ui/sprite.h"
#include "game/names.h"

namespace game::Legacy {

// The avatars that players may have.
struct IconHub {
    static Sprite* GetAvatar(int id) { return Sprites::Find("avatars/" + std::to_string(id + 1)); }
};

}  // namespace game::Legacy
