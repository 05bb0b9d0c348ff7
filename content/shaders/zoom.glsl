// A lens shows the middle of _MainTex, _Factor times as large.
#include "surface.glsl"

uniform sampler2D _MainTex;  // = white
uniform float _Factor;       // = 1

PASSED vec2 uv;

#ifdef VERTEX
void main() {
    gl_Position = _ViewProjection * vec4(WorldPosition(_position), 1.0);
    uv = _uv - 0.5;
}
#else
void main() {
    if (length(uv) > 0.5) discard;
    _output = vec4(texture(_MainTex, uv / _Factor + 0.5).rgb * (1.0 - dot(uv, uv)), 1.0);
}
#endif
