// Each channel of _MainTex moves one step towards _TargetTex.
#include "screen.glsl"

uniform sampler2D _MainTex;    // = black
uniform sampler2D _TargetTex;  // = black
uniform float _Step;           // = 0.06

#ifndef VERTEX
void main() {
    vec4 shown = texture(_MainTex, uv);
    _output = shown + clamp(texture(_TargetTex, uv) - shown, -_Step, _Step);
}
#endif
