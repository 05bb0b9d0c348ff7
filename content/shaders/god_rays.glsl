// Shafts of light over the whole picture. Pass 0 marks the openings through which far things are seen, pass 1 smears them
// away from the sun, and pass 2 lays the result over the picture.
#include "picture.glsl"
#include "depth.glsl"

uniform sampler2D _MainTex;  // = black

uniform float _TargetDepth;     // = 10
uniform float _DepthThreshold;  // = 2
uniform float _MaxDepthCutoff;  // = 25

uniform vec4 _LightVanishingPoint;
uniform int _NumSamples;   // = 32
uniform float _Density;    // = 0.5
uniform float _Weight;     // = 0.15
uniform float _Decay;      // = 0.95

uniform vec4 _RayColor;                 // = 1 0.9 0.7 1
uniform float _Intensity;               // = 1.5
uniform float _VerticalFadeStart;       // = 0.5
uniform float _VerticalFadeSmoothness;  // = 0.2

#ifndef VERTEX
#ifdef PASS_1
void main() {
    // Through a scope the sun lies many pictures away, so the way towards it is cut to the size of one.
    vec2 way = _LightVanishingPoint.xy - uv;
    vec2 stride = way / max(length(way), 1.0) * (_Density / float(_NumSamples));
    vec2 at = uv + stride * Dither();
    HALF float light = 0.0, strength = _Weight;
    for (int i = 0; i < _NumSamples; ++i, at += stride, strength *= _Decay) light += texture(_MainTex, at).r * strength;

    // Dust makes some of the rays brighter than their neighbours.
    vec2 shape = vec2(_ScreenSize.x * _ScreenSize.w, 1.0), toSun = (_LightVanishingPoint.xy - 0.5) * shape;
    vec2 middle = normalize(toSun + 1e-5), ray = normalize(way * shape + 1e-5);
    float side = asin(clamp(middle.x * ray.y - middle.y * ray.x, -1.0, 1.0)) * max(length(toSun), 0.5);
    float streaks = sin(side * 31.0 + _Time.x * 0.21) + sin(side * 53.0 - _Time.x * 0.33) * 0.6 + sin(side * 13.0 + 2.0);
    _output = vec4(vec3((1.0 - exp(-light)) * (0.15 + 0.85 * smoothstep(-0.6, 1.9, streaks))), 1.0);
}
#elif defined(PASS_2)
void main() {
    float fade = smoothstep(-_VerticalFadeSmoothness, _VerticalFadeSmoothness, uv.y - _VerticalFadeStart);
    float light = clamp(texture(_MainTex, uv).r * _Intensity * fade * 0.3, 0.0, 1.0) * _RayColor.a;
    _output = vec4(_RayColor.rgb * light, light * 0.6);
}
#else
void main() {
    float nearest = _TargetDepth + _DepthThreshold;
    _output = vec4(vec3(smoothstep(nearest, max(_MaxDepthCutoff, nearest + 0.01), EyeDepth(SurfaceAt(uv)))), 1.0);
}
#endif
#endif
