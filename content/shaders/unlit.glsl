// Texture times colour, whatever the light.
#include "surface.glsl"

uniform vec4 _Color;         // = 1 1 1 1
uniform vec4 _MainTex_ST;    // = 1 1 0 0
uniform sampler2D _MainTex;  // = white

PASSED vec2 uv;
PASSED vec3 place;
PASSED HALF vec4 color;

#ifdef VERTEX
void main() {
    place = WorldPosition(_position);
    gl_Position = _ViewProjection * vec4(place, 1.0);
    uv = _uv * _MainTex_ST.xy + _MainTex_ST.zw;
    color = _color * _Color;
}
#else
void main() {
    HALF vec4 surface = color * texture(_MainTex, uv);
#ifdef CUTOUT
    if (surface.a < 0.5) discard;
#endif
#ifdef NO_FOG
    _output = surface;
#else
    HALF vec4 fog = FogAt(place);
    _output = vec4(mix(surface.rgb, sqrt(fog.rgb), fog.a), surface.a);
#endif
}
#endif
