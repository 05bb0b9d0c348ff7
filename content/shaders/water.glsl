// Water that is clear where it is shallow and has foam along its shore. _DEPTH_OFF takes it as deep everywhere.
#include "water_surface.glsl"
#include "depth.glsl"

#ifndef VERTEX
void main() {
#ifdef _DEPTH_OFF
    DrawWater(_DeepAt, EyeDepth(place), 0.0);
#else
    vec3 ground = SurfaceBehind();
    DrawWater(abs(place.y - ground.y), EyeDepth(ground), 0.0);
#endif
}
#endif
