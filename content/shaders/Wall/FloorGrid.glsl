// The floor under the wall's preview: the colours of the mesh, with grid lines that fade in the distance. At the lower edge
// of its picture it fades into what is behind that.
#include "surface.glsl"

uniform vec4 _GridColor;     // = 1 1 1 1
uniform float _GridSpacing;  // = 1
uniform float _GridOpacity;  // = 0.3
uniform float _GridWidth;    // = 0.02
uniform float _FadeNear;     // = 20
uniform float _FadeFar;      // = 50

PASSED vec3 place;
PASSED vec4 color;

#ifdef VERTEX
void main() {
    place = WorldPosition(_position);
    gl_Position = _ViewProjection * vec4(place, 1.0);
    color = _color;
}
#else
void main() {
    vec2 fromLine = abs(fract(place.xz / _GridSpacing + 0.5) - 0.5) * _GridSpacing;
    vec2 pixel = fwidth(place.xz);
    // A line that is thinner than a pixel gets paler instead of flickering.
    vec2 width = max(vec2(_GridWidth), pixel * 0.75);
    vec2 cover = (1.0 - smoothstep(width - pixel * 0.75, width + pixel * 0.75, fromLine)) * _GridWidth / width;
    float fade = 1.0 - smoothstep(_FadeNear, _FadeFar, distance(place, _CameraPosition.xyz));
    float edge = smoothstep(0.0, 0.12, gl_FragCoord.y * _ScreenSize.w);
    _output = vec4(mix(color.rgb, _GridColor.rgb, max(cover.x, cover.y) * _GridOpacity * fade), 1.0) * edge;
}
#endif
