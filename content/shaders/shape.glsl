// A pile of grains on a finely cut plane. Within _Outline, the bed shows where the pile is absorbed, and a pit where it is
// dug. HIGHLIGHT covers the pile in _MainTex with _Color instead.
#include "surface.glsl"
#include "light.glsl"
#include "shape_height.glsl"

#ifdef HIGHLIGHT
uniform sampler2D _MainTex;  // = black
#define GRID _MainTex
#else
uniform sampler2D _MaskMap;  // = black
#define GRID _MaskMap
#endif
uniform sampler2D _ShapeBumpMap;  // = black
uniform sampler2D _Outline;       // = white
uniform vec4 _Color;              // = 1 1 1 1
uniform vec4 _BedColor;           // = 0.66 0.5 0.33 1
uniform vec4 _PitColor;           // = 0.3 0.2 0.14 1
uniform float _Height;            // = 0.5

PASSED vec2 uv;
PASSED vec3 place;

#ifdef VERTEX
void main() {
    uv = _uv;
    place = WorldPosition(_position) + vec3(0.0, HeightAt(GRID, uv) * _Height, 0.0);
#ifdef HIGHLIGHT
    place.y += 0.02;
#endif
    gl_Position = _ViewProjection * vec4(place, 1.0);
}
#else
float Chance(vec2 cell) { return fract(sin(dot(cell, vec2(12.99, 78.23))) * 43758.5); }

void main() {
    vec4 cell = texture(GRID, uv);
#ifdef HIGHLIGHT
    if (cell.r < 0.5) discard;
    _output = _Color;
#else
    float outline = texture(_Outline, uv).a;
    if (outline < 0.4) discard;
    vec2 grain = floor(mat2(0.8, 0.6, -0.6, 0.8) * place.xz * 11.0);
    float pile = smoothstep(0.48, 0.53, min(cell.r, cell.a));
    vec3 ground = mix(_BedColor.rgb, _PitColor.rgb, smoothstep(0.05, 0.6, outline - cell.a));
    vec3 surface = mix(ground, _Color.rgb * (0.9 + 0.16 * Chance(grain)), pile);
    vec3 tilt = vec3(Chance(grain + 3.0) - 0.5, 0.0, Chance(grain + 7.0) - 0.5) * 0.35 * pile;
    vec3 n = normalize(texture(_ShapeBumpMap, uv).xyz * 2.0 - 1.0 + tilt);
    Finish(Shade(ToLight(surface), n, place, 0.5 * pile, 0.2), 1.0, place);
#endif
}
#endif
