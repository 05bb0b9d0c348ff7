// Adds the sunlight that falls through a wall's holes to the picture in _MainTex. Each pixel's view is followed through
// the air behind the wall; a point there is lit when the way back towards the sun meets the wall's face in a hole.
#include "picture.glsl"
#include "depth.glsl"

uniform sampler2D _MainTex;       // = black
uniform sampler2D _WallHoleMask;  // = black
uniform vec4 _LightTravelWS;
uniform vec4 _WallOriginWS;
uniform vec4 _WallNormalWS;
uniform vec4 _RayParams;          // metres of a shaft, decay, intensity, samples
uniform vec4 _RayColor;
uniform float _ApertureResponse;  // = 0.55
// the smaller it is, the brighter are the shafts of small holes

#ifndef VERTEX
// How far the light has travelled from the wall's face to a place; negative on the sun's side.
float Travelled(vec3 place) {
    return dot(place - _WallOriginWS.xyz, _WallNormalWS.xyz) / dot(_LightTravelWS.xyz, _WallNormalWS.xyz);
}

float HoleAt(vec3 onWall) {
    vec4 clip = _ViewProjection * vec4(onWall, 1.0);
    if (clip.w <= 0.0 || any(greaterThan(abs(clip.xy), vec2(clip.w)))) return 0.0;
    return textureLod(_WallHoleMask, clip.xy / clip.w * 0.5 + 0.5, 0.0).a;
}

void main() {
    _output = texture(_MainTex, uv);
    vec3 eye = _CameraPosition.xyz, surface = SurfaceAt(uv);
    float atEye = Travelled(eye), atSurface = Travelled(surface);
    if (abs(atSurface - atEye) < 1e-4) return;
    // The part of the view that lies within the shafts' length of the wall.
    vec2 ends = clamp((vec2(0.0, _RayParams.x) - atEye) / (atSurface - atEye), 0.0, 1.0);
    if (ends.x == ends.y) return;

    float light = 0.0, strength = 1.0, total = 0.0;
    for (float i = Dither(); i < _RayParams.w; i += 1.0, strength *= _RayParams.y) {
        vec3 place = mix(eye, surface, mix(ends.x, ends.y, i / _RayParams.w));
        float travelled = Travelled(place);
        light += HoleAt(place - _LightTravelWS.xyz * travelled) * strength * (1.0 - travelled / _RayParams.x);
        total += strength;
    }
    float shaft = pow(max(light / total, 0.0), _ApertureResponse) * _RayParams.z;
    _output.rgb += (1.0 - _output.rgb) * (1.0 - exp(-_RayColor.rgb * shaft));
}
#endif
