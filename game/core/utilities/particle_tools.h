#pragma once
// Starts and stops particle effects, each together with the effects below it.
#include "engine/particles/particle_effect.h"
#include "game/names.h"

namespace game {

inline void TryPlay(ParticleEffect& effect) { effect.Play(); }

// Removes the particles of the last run and plays the effect from its start.
inline void TryReload(ParticleEffect& effect) {
    effect.StopAndClear();
    effect.Play();
}

// No more particles appear, and those that fly live on.
inline void TryStop(ParticleEffect& effect) {
    if (effect.IsPlaying()) effect.Stop();
}

inline void TryStopAndClear(ParticleEffect& effect) {
    if (effect.IsPlaying()) effect.StopAndClear();
}

}  // namespace game
