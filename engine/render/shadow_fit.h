#pragma once
// Where the sun's shadow maps lie. Nothing outside of what casts shadows can be in one, so the maps cover only that,
// and only what the camera sees of it: two fighters 200 m apart each get a fine map of their own.
#include <vector>

#include "engine/space/shapes.h"

namespace engine {

inline constexpr int MaxShadowMaps = 4;

struct ShadowMap {
    mat4 matrix;          // from the world to -1..1
    float pixelSize = 0;  // metres
    // The numbers of the casters that are drawn into it. No caster is in two maps, so a place lies in the shadow when
    // any map says so.
    std::vector<size_t> casters;
};

struct ShadowView {
    vec3 position, forward;
    mat4 fromClip;              // from -1..1 back into the world
    float nearPlane, farPlane;  // farPlane: no farther than shadows are wanted
};

// At most `count` maps of so many pixels, the finest first. `casters` are the boxes in the world of all that casts
// shadows.
std::vector<ShadowMap> FitShadowMaps(const std::vector<Bounds>& casters, const ShadowView& view, const vec3& towardsSun,
                                     int count, int pixels);

}  // namespace engine
