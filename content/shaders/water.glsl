// Calm water: the colour of the sky at a low angle, its own from above, and light streaks that drift.
#include "surface.glsl"
#include "light.glsl"

uniform vec4 _Color;         // = 0.2 0.56 0.66 1
uniform sampler2D _MainTex;  // = white
// noise

PASSED vec3 place;

#ifdef VERTEX
void main() {
    place = WorldPosition(_position);
    gl_Position = _ViewProjection * vec4(place, 1.0);
}
#else
void main() {
    vec2 drift = vec2(_Time.x * 0.006, 0.0);
    float waves = texture(_MainTex, place.xz * vec2(0.006, 0.02) + drift).r;
    float ripples = texture(_MainTex, place.xz * vec2(0.015, 0.05) - drift).g;
    vec3 toCamera = normalize(_CameraPosition.xyz - place);
    float low = 1.0 - max(toCamera.y, 0.0);
    low *= low * low;
    vec3 light = ToLight(_Color.rgb) * (_AmbientSky.rgb + _SunColor.rgb * mix(0.4, 0.9, SunAt(place, vec3(0.0, 1.0, 0.0))));
    light = mix(light, _AmbientSky.rgb + 0.2, low * 0.5);
    light += _SunColor.rgb * 0.18 * smoothstep(0.58, 0.62, mix(waves, ripples, 0.45));
    Finish(light, 1.0, place);
}
#endif
