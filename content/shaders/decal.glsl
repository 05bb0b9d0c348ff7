// A picture thrown onto whatever lies inside a box, along the box's z. Reads how far away things are from the camera.
#include "surface.glsl"
#include "depth.glsl"

uniform vec4 _Color;                   // = 1 1 1 1
uniform sampler2D _MainTex;            // = white
uniform float _Fade;                   // = 1
uniform mat4 _FromWorld;

#ifdef VERTEX
void main() { gl_Position = _ViewProjection * vec4(WorldPosition(_position), 1.0); }
#else
void main() {
    vec4 place = vec4(SurfaceBehind(), 1.0);
    vec3 inside = (_FromWorld * place).xyz;
    if (any(greaterThan(abs(inside), vec3(0.5)))) discard;
    vec4 surface = _Color * texture(_MainTex, inside.xy + 0.5);
    float edge = 1.0 - smoothstep(0.35, 0.5, abs(inside.z));
    vec4 fog = FogAt(place.xyz);
    _output = vec4(surface.rgb, surface.a * _Fade * edge * (1.0 - fog.a));
}
#endif
