// Small pictures that face the camera: sparks, dust, smoke. ROUND makes soft balls without a texture. SMOKE takes the
// light of sun and sky; without it they shine by themselves.
#include "surface.glsl"

uniform vec4 _Color;         // = 1 1 1 1
uniform sampler2D _MainTex;  // = white

PASSED vec2 uv;
PASSED vec3 place;
PASSED vec4 color;

#ifdef VERTEX
void main() {
    place = WorldPosition(_position);
    gl_Position = _ViewProjection * vec4(place, 1.0);
    uv = _uv;
    color = _color * _Color;
}
#else
void main() {
    vec4 surface = color * texture(_MainTex, uv);
#ifdef ROUND
    vec2 way = uv * 2.0 - 1.0;
    float middle = clamp(1.0 - dot(way, way), 0.0, 1.0);
    surface.a *= middle * middle;
#endif
    vec3 light = ToLight(surface.rgb);
#ifdef SMOKE
    // As if it were a ball: brighter where it looks up and towards the sun.
    vec2 ball = uv * 2.0 - 1.0;
    vec3 normal = normalize(_CameraRight.xyz * ball.x + _CameraUp.xyz * ball.y - _CameraForward.xyz * 0.7);
    float sun = clamp(dot(normal, _SunDirection.xyz) * 0.5 + 0.5, 0.0, 1.0);
    light *= _SunColor.rgb * sun * 0.8 + mix(_AmbientGround.rgb, _AmbientSky.rgb, normal.y * 0.5 + 0.5);
#endif
    Finish(light, surface.a, place);
}
#endif
