// Light that shows a figure through whatever hides it. FIGURE draws the silhouette into a texture; then the light is drawn
// over everything where that texture is white, and softly around it.
#include "surface.glsl"

uniform float _AuraIntensity;  // = 0
uniform vec4 _Color;           // = 0.5 0.97 1 0.95
uniform vec4 _RimColor;        // = 0.1 0.65 1 1
uniform sampler2D _MainTex;    // = black

PASSED vec3 place;   // in the picture, times its last value
PASSED float metre;  // in parts of the picture's height

#ifdef VERTEX
void main() {
    gl_Position = _ViewProjection * vec4(WorldPosition(_position), 1.0);
    place = vec3(0.5 * (gl_Position.xy + gl_Position.w), gl_Position.w);
    metre = 0.5 * (_ViewProjection * vec4(_CameraUp.xyz, 0.0)).y / gl_Position.w;
}
#else
#ifdef FIGURE
void main() { _output = vec4(1.0); }
#else
// How much of a circle lies on the figure.
float Around(vec2 at, float radius) {
    vec2 far = vec2(radius * _ScreenSize.y * _ScreenSize.z, radius), side = far * 0.71;
    return (texture(_MainTex, at + vec2(far.x, 0.0)).r + texture(_MainTex, at - vec2(far.x, 0.0)).r +
            texture(_MainTex, at + vec2(0.0, far.y)).r + texture(_MainTex, at - vec2(0.0, far.y)).r +
            texture(_MainTex, at + side).r + texture(_MainTex, at - side).r +
            texture(_MainTex, at + vec2(side.x, -side.y)).r + texture(_MainTex, at + vec2(-side.x, side.y)).r) * 0.125;
}

void main() {
    vec2 at = place.xy / place.z;
    float figure = mix(texture(_MainTex, at).r, Around(at, 0.75 * _ScreenSize.w), 0.6);
    float near = Around(at, 0.035 * metre) + Around(at, 0.07 * metre) + Around(at, 0.12 * metre);
    float rim = min(near * 0.65, 1.0) * (1.0 - figure);
    vec4 light = vec4(_Color.rgb, 1.0) * (_Color.a * figure) + vec4(_RimColor.rgb, 1.0) * rim;
    // The weaker it is, the less it hides what is behind it: it brightens that instead of making it grey.
    _output = vec4(light.rgb, light.a * _AuraIntensity) * _AuraIntensity;
}
#endif
#endif
