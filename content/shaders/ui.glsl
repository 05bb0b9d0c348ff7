// The screen layer. DISTANCES is for glyphs: textures that hold the distance from a shape's border. WEIGHTED is for what
// cameras drew: colours that are multiplied by their alpha already.
#ifdef VERTEX
#define PASSED out
#else
#define PASSED in
#endif

uniform vec4 _Screen;  // 2 / pixels
uniform sampler2D _MainTex;  // = white

PASSED vec2 uv;
PASSED vec4 color;
PASSED vec2 border;  // how far it moves outwards, how softly it ends

#ifdef VERTEX
layout(location = 0) in vec2 _position;
layout(location = 2) in vec2 _uv;
layout(location = 4) in vec4 _color;
layout(location = 5) in vec2 _border;

void main() {
    gl_Position = vec4(_position * _Screen.xy - 1.0, 0.0, 1.0);
    uv = _uv;
    color = _color;
    border = _border;
}
#else
out vec4 _output;

void main() {
    vec4 picture = texture(_MainTex, uv);
#ifdef DISTANCES
    float inside = picture.a - 0.5 + border.x;
    float fade = max(border.y, 0.7 * fwidth(picture.a));
    picture.a = smoothstep(-fade, fade, inside);
#endif
    _output = picture * color;
#ifdef WEIGHTED
    _output.rgb *= color.a;
#endif
}
#endif
