#pragma once
// Finds places for the sun's shadow maps. They cover only what casts shadows that the camera may see, so two fighters
// who stand 200 m apart each get a fine map of their own.
#include <vector>

#include "engine/space/shapes.h"

namespace engine {

inline constexpr int MaxShadowMaps = 4;

struct ShadowMap {
    mat4 matrix;          // from the world to -1..1
    float pixelSize = 0;  // metres
    // The indices of the casters that are drawn into it. Each caster is in one map only, so a place lies in the shadow
    // when any map says so.
    std::vector<size_t> casters;
};

struct ShadowView {
    vec3 position, forward;
    mat4 fromClip;              // from -1..1 back into the world
    float nearPlane, farPlane;  // Nothing beyond farPlane gets shadows.
};

// Returns at most `count` maps of `pixels` by `pixels`, the finest first. `casters` are the bounds, in the world, of
// all that casts shadows.
std::vector<ShadowMap> FitShadowMaps(const std::vector<Bounds>& casters, const ShadowView& view, const vec3& towardsSun,
                                     int count, int pixels);

}  // namespace engine
