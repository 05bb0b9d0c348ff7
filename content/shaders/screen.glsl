// What covers all that is drawn on; uv is (0, 0) in the lower left corner.
#ifdef VERTEX
#define PASSED out
#else
#define PASSED in
#endif

PASSED vec2 uv;

#ifdef VERTEX
void main() {
    vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
    gl_Position = vec4(corner, 0.0, 1.0);
    uv = corner * 0.5 + 0.5;
}
#else
out vec4 _output;
#endif
