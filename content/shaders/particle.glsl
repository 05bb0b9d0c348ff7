// Small pictures that face the camera: sparks, dust, smoke. ROUND makes balls without a texture, which wear away from their
// border as they fade. SMOKE takes the light of sun and sky; without it they shine by themselves.
#include "surface.glsl"

uniform vec4 _Color;         // = 1 1 1 1
uniform sampler2D _MainTex;  // = white
uniform float _Soft;         // = 1
// 0 ends a ball sharply, 1 lets it fade from its middle on
uniform float _Core;         // = 0
// how white its middle is
uniform float _Lumps;        // = 0
// how far it is from being round

PASSED vec2 uv;
PASSED vec3 place;
PASSED vec3 outwards;  // from the middle to here, 1 at the border
PASSED HALF vec4 color;

#ifdef VERTEX
void main() {
    place = WorldPosition(_position);
    gl_Position = _ViewProjection * vec4(place, 1.0);
    uv = _uv;
    outwards = _normal;
    color = _color * _Color;
}
#else
void main() {
    HALF vec4 surface = color * texture(_MainTex, uv);
    vec2 way = uv * 2.0 - 1.0;
    HALF float middle = 1.0 - dot(way, way);
#ifdef ROUND
    middle += _Lumps * (sin(way.x * 4.0 + 1.0) * sin(way.y * 4.5 + 0.5) - 0.4);
    HALF float worn = 1.0 - surface.a;
    surface.a = smoothstep(worn, worn + max(_Soft, 0.02), middle);
#endif
    middle = clamp(middle, 0.0, 1.0);
    surface.rgb = mix(surface.rgb, vec3(1.0), _Core * middle * middle);
    HALF vec3 light = ToLight(surface.rgb);
#ifdef SMOKE
    HALF vec3 normal = outwards - _CameraForward.xyz * sqrt(middle);
    HALF float sun = clamp(dot(normal, _SunDirection.xyz) * 0.6 + 0.4, 0.0, 1.0);
    light *= _SunColor.rgb * sun + mix(_AmbientGround.rgb, _AmbientSky.rgb, normal.y * 0.5 + 0.5);
#endif
    Finish(light, surface.a, place);
}
#endif
