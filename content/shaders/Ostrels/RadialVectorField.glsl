// The field around a ShaderInteractionObject: the direction away from its middle in red and green, and in blue a strength
// that ends at its radius.
#include "screen.glsl"

#ifndef VERTEX
void main() {
    vec2 way = uv * 2.0 - 1.0;
    _output = vec4(way / max(length(way), 0.05) * 0.5 + 0.5, 1.0 - smoothstep(0.35, 0.98, length(way)), 1.0);
}
#endif
