// From what a camera saw to the screen: a gentle glow around bright things and darker corners.
#ifdef VERTEX
#define PASSED out
#else
#define PASSED in
#endif

uniform sampler2D _MainTex;  // = black
uniform sampler2D _Glow;     // = black
uniform vec4 _Strength;      // = 0 0 0 0
// x: glow, y: vignette

PASSED vec2 uv;

#ifdef VERTEX
void main() {
    vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
    gl_Position = vec4(corner, 0.0, 1.0);
    uv = corner * 0.5 + 0.5;
}
#else
out vec4 _output;

void main() {
    vec3 picture = texture(_MainTex, uv).rgb;
    vec3 glow = texture(_Glow, uv).rgb * _Strength.x;
    picture += glow * (1.0 - picture);
    vec2 corner = uv - 0.5;
    picture *= 1.0 - _Strength.y * dot(corner, corner);
    _output = vec4(picture, 1.0);
}
#endif
