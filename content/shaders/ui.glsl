// The screen layer. Glyphs are textures that hold the distance from a shape's border. WEIGHTED is for what
// cameras drew: colours that are multiplied by their alpha already. MIXED has four textures, pictures or glyphs, of which
// each vertex chooses one or none.
#ifdef VERTEX
#define PASSED out
#else
#define PASSED in
#endif

uniform vec4 _Screen;  // 2 / pixels
uniform sampler2D _MainTex;  // = white
uniform sampler2D _SecondTex;  // = white
uniform sampler2D _ThirdTex;   // = white
uniform sampler2D _FourthTex;  // = white
uniform vec4 _AreGlyphs;       // 1 for each of the four that holds distances

PASSED vec2 uv;
PASSED HALF vec4 color;
PASSED vec2 border;  // how far it moves outwards, how softly it ends
flat PASSED int slot;

#ifdef VERTEX
layout(location = 0) in vec2 _position;
layout(location = 2) in vec2 _uv;
layout(location = 4) in vec4 _color;
layout(location = 5) in vec2 _border;
layout(location = 6) in float _slot;

void main() {
    gl_Position = vec4(_position * _Screen.xy - 1.0, 0.0, 1.0);
    uv = _uv;
    color = _color;
    border = _border;
    slot = int(_slot);
}
#else
out vec4 _output;

void main() {
#ifdef MIXED
    HALF vec4 picture = vec4(1.0);
    if (slot == 0) picture = texture(_MainTex, uv);
    else if (slot == 1) picture = texture(_SecondTex, uv);
    else if (slot == 2) picture = texture(_ThirdTex, uv);
    else if (slot == 3) picture = texture(_FourthTex, uv);
    bool isGlyph = slot < 4 && _AreGlyphs[slot] > 0.5;
#else
    HALF vec4 picture = texture(_MainTex, uv);
    bool isGlyph = _AreGlyphs.x > 0.5;
#endif
    HALF float fade = max(border.y, 0.7 * fwidth(picture.a));
    if (isGlyph) picture.a = smoothstep(-fade, fade, picture.a - 0.5 + border.x);
    _output = picture * color;
#ifdef WEIGHTED
    _output.rgb *= color.a;
#endif
}
#endif
