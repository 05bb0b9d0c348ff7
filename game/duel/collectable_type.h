#pragma once
#include <cstdint>

namespace game::Legacy {

// What lies on the ground between the turns. The first three are also the cartridges of a magazine.
enum class CollectableType : int32_t {
    Bullet,
    Missile,
    Shell,
    Bomb,
    Poison,
    Hard,
    Money1,
    Money2,
    Heart,
    Pill,
    None  // an empty magazine
};

}  // namespace game::Legacy
