// A sheet of drifting haze that fades towards its borders. BEAMS makes streaks of light that fall from its upper edge.
// FOG_COLOR multiplies its colour by that of the scene's fog, so that one material suits every arena.
#include "surface.glsl"

uniform vec4 _Color;         // = 1 1 1 0.5
uniform float _Size;         // = 30
// metres from one cloud to the next
uniform float _Speed;        // = 1
// metres a second
uniform sampler2D _MainTex;  // = white
// noise

PASSED vec2 uv;
PASSED vec3 place;
flat PASSED float shift;  // Each sheet shows other streaks.

#ifdef VERTEX
void main() {
    place = WorldPosition(_position);
    gl_Position = _ViewProjection * vec4(place, 1.0);
    uv = _uv;
    shift = (_World[3].x + _World[3].z) * 0.13;
}
#else
void main() {
    HALF vec2 inside = smoothstep(0.0, 0.8, 1.0 - abs(uv * 2.0 - 1.0));
    float drift = _Time.x * _Speed;
#ifdef BEAMS
    float across = uv.x * 0.6 + drift * 0.004 + shift;
    HALF float streaks = texture(_MainTex, vec2(across, drift * 0.003)).r + 0.5 * texture(_MainTex, vec2(across, 0.3)).g;
    HALF float thickness = smoothstep(0.6, 1.0, streaks) * inside.x * (1.0 - smoothstep(0.85, 1.0, uv.y)) * uv.y;
#else
    vec2 at = vec2(place.x + place.z - drift, place.y * 3.0 + place.z) / (_Size * 6.0);
    HALF vec2 noise = texture(_MainTex, at).rg;
    HALF float thickness = smoothstep(0.2, 0.75, noise.r + (noise.g - 0.5) * 0.3) * inside.x * inside.y;
#endif
    HALF vec3 color = _Color.rgb;
#ifdef FOG_COLOR
    color *= sqrt(_HazeColor.rgb);
#endif
    _output = vec4(color, _Color.a * thickness * smoothstep(2.0, 10.0, distance(place, _CameraPosition.xyz)));
}
#endif
