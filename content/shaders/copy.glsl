// A texture as it is, over all of the target.
#include "screen.glsl"

uniform sampler2D _MainTex;  // = black

#ifndef VERTEX
void main() { _output = texture(_MainTex, uv); }
#endif
