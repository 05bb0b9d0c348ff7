// A figure's shadow that is thrown through a box. Pass 0 darkens the surfaces in the box where _ShadowMask is set. Pass 1
// draws the figure into that mask, as it is seen along the box's z.
#include "surface.glsl"
#include "depth.glsl"

uniform vec4 _Color;                    // = 0.07 0.08 0.16 1
uniform sampler2D _ShadowMask;          // = black
uniform float _CharacterShadowOpacity;  // = 1
uniform float _CharacterShadowFlipY;    // = 0
uniform mat4 _CharacterShadowWorldToProjector;

#ifdef PASS_1
#ifdef VERTEX
void main() {
    vec3 inBox = (_CharacterShadowWorldToProjector * vec4(WorldPosition(_position), 1.0)).xyz;
    gl_Position = vec4(inBox.xy * 2.0, 0.0, 1.0);
}
#else
void main() { _output = vec4(1.0); }
#endif
#else
// The global matrix is that of the figure whose mask was drawn last, so each box works out its own.
flat PASSED mat4 toBox;

#ifdef VERTEX
void main() {
    gl_Position = _ViewProjection * vec4(WorldPosition(_position), 1.0);
    toBox = inverse(_World);
}
#else
float MaskAt(vec2 at) { return textureLod(_ShadowMask, vec2(at.x, mix(at.y, 1.0 - at.y, _CharacterShadowFlipY)), 0.0).a; }

void main() {
    vec3 place = SurfaceBehind(), inBox = (toBox * vec4(place, 1.0)).xyz + 0.5;
    if (any(notEqual(inBox, clamp(inBox, 0.0, 1.0)))) discard;
    // It grows softer and fainter with the distance, and spares the figure's own back and the borders of the box.
    vec2 blur = vec2(1.6, 1.0) * (0.008 + 0.025 * inBox.z);
    float mask = (MaskAt(inBox.xy) * 2.0 + MaskAt(inBox.xy + blur) + MaskAt(inBox.xy - blur) +
                  MaskAt(inBox.xy + vec2(blur.x, -blur.y)) + MaskAt(inBox.xy + vec2(-blur.x, blur.y))) / 6.0;
    vec2 inside = smoothstep(0.0, 0.06, 0.5 - abs(inBox.xy - 0.5));
    mask *= inside.x * inside.y * smoothstep(0.02, 0.1, inBox.z) * (1.0 - smoothstep(0.6, 1.0, inBox.z));
    _output = vec4(_Color.rgb, _Color.a * mask * _CharacterShadowOpacity * (1.0 - FogAt(place).a));
}
#endif
#endif
