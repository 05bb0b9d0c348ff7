// Falling water: the colour of the mesh, with white streaks that run down.
#include "surface.glsl"

uniform sampler2D _MainTex;  // = white
// noise

PASSED vec3 place;
PASSED vec3 color;

#ifdef VERTEX
void main() {
    place = WorldPosition(_position);
    color = _color.rgb;
    gl_Position = _ViewProjection * vec4(place, 1.0);
}
#else
void main() {
    float streaks = texture(_MainTex, vec2((place.x + place.z) * 0.45, (place.y + _Time.x * 3.0) * 0.035)).r;
    vec3 surface = mix(color, vec3(1.0), smoothstep(0.5, 0.6, streaks) * 0.85);
    Finish(ToLight(surface) * (_AmbientSky.rgb + _SunColor.rgb * 0.5), 1.0, place);
}
#endif
