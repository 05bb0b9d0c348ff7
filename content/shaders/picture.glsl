// Covers a camera's picture, and knows that camera; uv is (0, 0) in the lower left corner.
#include "common.glsl"

PASSED vec2 uv;

#ifdef VERTEX
void main() {
    uv = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
}
#else
// 0 to 1, different for neighbouring pixels. It turns the bands of a march in few steps into fine grain.
float Dither() { return fract(52.98 * fract(dot(gl_FragCoord.xy, vec2(0.0671, 0.00584)))); }
#endif
