// The normals of a shape, from its heights a part of _Offset to each side.
#include "screen.glsl"
#include "shape_height.glsl"

uniform sampler2D _MainTex;  // = black
uniform float _Offset;       // = 0.02

#ifndef VERTEX
void main() {
    vec2 aside = vec2(_Offset * 0.3, 0.0);
    vec2 slope = vec2(HeightAt(_MainTex, uv - aside) - HeightAt(_MainTex, uv + aside),
                      HeightAt(_MainTex, uv - aside.yx) - HeightAt(_MainTex, uv + aside.yx));
    _output = vec4(normalize(vec3(slope.x, 0.6, slope.y)) * 0.5 + 0.5, 1.0);
}
#endif
