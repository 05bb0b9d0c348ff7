// The water of devices without depth textures. It can't know its shore, so noise makes shallower and deeper places.
// _DEPTH_OFF takes it as deep everywhere.
#include "water_surface.glsl"

uniform float _FallbackOpacity;  // = 0.95

#ifndef VERTEX
void main() {
#ifdef _DEPTH_OFF
    float depth = 1.0;
#else
    float depth = 0.25 + texture(_MainTex, place.xz / (_WaveSize * 40.0)).r;
#endif
    DrawWater(_FoamWidth + _DeepAt * depth, distance(place, _CameraPosition.xyz), 1.0);
    if (_DebugView < 0.5) _output.a = _FallbackOpacity;
}
#endif
