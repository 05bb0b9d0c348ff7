// What the water with depth and the water without it have in common.
//
// _DebugView shows 1: how far away the ground behind the water is, 2: how deep the water is, 3: the shore, 4: the foam,
// 5: magenta wherever there is water. White is stronger or deeper. _SHORELINE_OFF leaves out the foam along the shore.
#include "surface.glsl"
#include "light.glsl"

uniform vec4 _ShallowColor;          // = 0.35 0.82 0.8 0.55
uniform vec4 _DeepColor;             // = 0.12 0.45 0.64 0.97
uniform vec4 _FoamColor;             // = 1 1 1 1
uniform float _DeepAt;               // = 4
// metres of water below which it has the deep colour
uniform float _FoamWidth;            // = 0.6
// metres of water above which the shore has foam
uniform float _WaveSize;             // = 6
// metres
uniform float _Displacement_Amount;  // = 0.05
// metres by which the surface rises and falls
uniform float _DebugView;            // = 0
uniform sampler2D _MainTex;          // = white
// noise

PASSED vec3 place;

#ifdef VERTEX
void main() {
    place = WorldPosition(_position);
    place.y += _Displacement_Amount * sin(_Time.x * 0.9 + (place.x + place.z) / _WaveSize);
    gl_Position = _ViewProjection * vec4(place, 1.0);
}
#else
// Two layers of noise that drift through each other, 0 to 1.
float WavesAt(vec2 at) {
    at /= _WaveSize * 12.0;
    float large = texture(_MainTex, at * vec2(0.8, 1.5) + _Time.x * vec2(0.007, 0.002)).r;
    float small = texture(_MainTex, at * vec2(0.9, 1.4) + large * 0.03 - _Time.x * vec2(0.005, -0.003)).g;
    return mix(large, small, 0.6);
}

// `thickness` is the metres of water below this place, `behind` how far the ground there is from the camera.
void DrawWater(float thickness, float behind, float leastOpacity) {
    float waves = WavesAt(place.xz), reach = _WaveSize * 0.08;
    vec2 slope = vec2(WavesAt(place.xz + vec2(reach, 0.0)), WavesAt(place.xz + vec2(0.0, reach))) - waves;
    vec3 n = normalize(vec3(-slope.x * 1.6, 1.0, -slope.y * 1.6));
    float deep = 1.0 - exp(-2.0 * thickness / _DeepAt);

#ifdef _SHORELINE_OFF
    float shore = 0.0;
#else
    float shore = 1.0 - clamp(thickness / _FoamWidth, 0.0, 1.0);
#endif
    float surf = shore * (0.75 + 0.3 * sin(shore * 9.0 - _Time.x * 1.6)) + (waves - 0.5) * 0.9 * min(shore * 4.0, 1.0);
    HALF float foam = max(smoothstep(0.45, 0.55, surf), 0.35 * smoothstep(0.63, 0.67, waves));

    if (_DebugView > 0.5) {
        int view = int(_DebugView + 0.5);
        float value = view == 1 ? 1.0 - exp(-behind / 100.0) : view == 2 ? deep : view == 3 ? shore : foam;
        _output = view == 5 ? vec4(1.0, 0.0, 1.0, 1.0) : vec4(vec3(value), 1.0);
        return;
    }

    HALF vec3 toCamera = TowardsCamera(place);
    float sun = SunAt(place, vec3(0.0, 1.0, 0.0));
    HALF vec3 shining = _AmbientSky.rgb + _SunColor.rgb * mix(0.3, 0.75, sun) + LightningAt(place, n);
    HALF vec4 water = mix(_ShallowColor, _DeepColor, deep);
    HALF vec3 light = ToLight(water.rgb) * shining * (0.75 + 0.5 * waves);

    float low = pow(1.0 - clamp(abs(dot(n, toCamera)), 0.0, 1.0), 4.0);
    light = mix(light, mix(_AmbientSky.rgb, _HazeColor.rgb, 0.6), low * 0.45);
    float glitter = smoothstep(0.992, 0.997, dot(n, normalize(_SunDirection.xyz + toCamera)));
    light += _SunColor.rgb * (0.5 * glitter * sun);
    light = mix(light, ToLight(_FoamColor.rgb) * shining, foam * _FoamColor.a);

    HALF float opacity = max(max(mix(water.a, 1.0, low * deep), foam), leastOpacity);
    Finish(light, opacity * smoothstep(0.0, 0.04, thickness), place);
}
#endif
