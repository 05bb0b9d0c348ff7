// The brighter of two textures, channel by channel.
#include "screen.glsl"

uniform sampler2D _MainTex;    // = black
uniform sampler2D _SecondTex;  // = black

#ifndef VERTEX
void main() { _output = max(texture(_MainTex, uv), texture(_SecondTex, uv)); }
#endif
