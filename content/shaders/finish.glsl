// From what a camera saw to the screen: a gentle glow around bright things and darker corners.
#include "screen.glsl"

uniform sampler2D _MainTex;  // = black
uniform sampler2D _Glow;     // = black
uniform vec4 _Strength;      // = 0 0 0 0
// x: glow, y: vignette

#ifndef VERTEX
void main() {
    HALF vec3 picture = texture(_MainTex, uv).rgb;
    HALF vec3 glow = texture(_Glow, uv).rgb * _Strength.x;
    picture += glow * (1.0 - picture);
    vec2 corner = uv - 0.5;
    picture *= 1.0 - _Strength.y * dot(corner, corner);
    _output = vec4(picture, 1.0);
}
#endif
