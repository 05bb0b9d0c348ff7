// Blurs a small picture along one direction. BRIGHT first keeps only what shines.
#include "screen.glsl"

uniform sampler2D _MainTex;  // = black
uniform vec4 _Step;          // = 0 0 0 0
// xy: one pixel along the blur, zw: one pixel of the picture

#ifndef VERTEX
vec3 Bright(vec2 at) {
    HALF vec3 color = texture(_MainTex, at).rgb;
    HALF float light = max(color.r, max(color.g, color.b));
    return color * clamp((light - 0.82) * 5.0, 0.0, 1.0);
}

void main() {
#ifdef BRIGHT
    vec2 pixel = _Step.zw;
    HALF vec3 sum = Bright(uv + pixel) + Bright(uv - pixel) + Bright(uv + vec2(pixel.x, -pixel.y)) +
               Bright(uv + vec2(-pixel.x, pixel.y));
    _output = vec4(sum * 0.25, 1.0);
#else
    HALF vec3 sum = texture(_MainTex, uv).rgb * 0.227;
    sum += (texture(_MainTex, uv + _Step.xy * 1.385).rgb + texture(_MainTex, uv - _Step.xy * 1.385).rgb) * 0.316;
    sum += (texture(_MainTex, uv + _Step.xy * 3.231).rgb + texture(_MainTex, uv - _Step.xy * 3.231).rgb) * 0.0703;
    _output = vec4(sum, 1.0);
#endif
}
#endif
