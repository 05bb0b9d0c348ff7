// Drifting noise that frays the border of the fog of war.
#include "picture.glsl"

uniform sampler2D _MainTex;  // = white
uniform float _Tiles;        // = 2

#ifndef VERTEX
void main() {
    vec2 at = uv * _Tiles, drift = _Time.x * vec2(0.012, 0.007);
    float noise = mix(texture(_MainTex, at + drift).r, texture(_MainTex, at - drift).g, 0.5);
    _output = vec4(vec3(smoothstep(0.3, 0.7, noise)), 1.0);
}
#endif
