#pragma once
// The draws behind an opponent's whims. They share the game's one stream of chance.
#include "engine/base/random.h"

namespace game::Legacy {

inline float Range(float min, float max) { return Random::Current().Range(min, max); }  // both included
inline int Percent() { return Random::Current().Range(0, 100); }                        // 0 to 99

}  // namespace game::Legacy
