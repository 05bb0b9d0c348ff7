// Drawn behind everything: three colours from the horizon up and down, clouds, and a sun with its glow. The horizon takes
// the colour of the fog, so that far hills fade into it.
#include "common.glsl"

uniform vec4 _Zenith;   // = 0.25 0.52 0.86 1
uniform vec4 _Middle;   // = 0.55 0.78 0.95 1
uniform vec4 _Low;      // = 0 0 0 0
// a band just above the horizon, which is all of the sky that a scope shows; its alpha tells how strong it is
uniform vec4 _CloudTint;  // = 1 1 1 1
uniform float _SunSize; // = 0.02
uniform float _Clouds;  // = 0
// how much of the sky they cover, 0 to 1
uniform sampler2D _MainTex;  // = white
// noise for them

PASSED vec3 ray;

#ifdef VERTEX
void main() {
    vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
    gl_Position = vec4(corner, 1.0, 1.0);
    vec4 near = _FromClip * vec4(corner, -1.0, 1.0), far = _FromClip * vec4(corner, 1.0, 1.0);
    ray = far.xyz / far.w - near.xyz / near.w;
}
#else
void main() {
    vec3 way = normalize(ray);
    float height = max(way.y, 0.0);
    HALF vec3 horizon = _HazeColor.w > 0.5 ? _HazeColor.rgb : ToLight(mix(_Middle.rgb, vec3(1.0), 0.5));
    horizon = mix(horizon, ToLight(_Low.rgb), _Low.a * smoothstep(-0.025, 0.012, way.y));
    HALF vec3 sky = mix(horizon, ToLight(_Middle.rgb), smoothstep(0.0, 0.22, height));
    sky = mix(sky, ToLight(_Zenith.rgb), smoothstep(0.12, 0.75, height));

    if (_Clouds > 0.0) {
        vec2 place = way.xz / (height + 0.18) * 0.14 + _Time.x * 0.0004;
        vec4 near = texture(_MainTex, place), far = texture(_MainTex, place + _SunDirection.xz * 0.012);
        float here = near.r + (near.g - 0.5) * 0.35, sunwards = far.r + (far.g - 0.5) * 0.35;
        float cover = smoothstep(0.95 - _Clouds, 1.07 - _Clouds, here) * smoothstep(0.004, 0.05, height);
        vec3 cloud = mix(_AmbientSky.rgb + 0.4, _SunColor.rgb * 0.5 + 0.6, smoothstep(0.06, -0.04, sunwards - here));
        sky = mix(sky, cloud * ToLight(_CloudTint.rgb), cover * 0.9);
    }

    float sun = max(dot(way, _SunDirection.xyz), 0.0);
    float glow = sun * sun;
    sky += _SunColor.rgb * (_FogRange.w * glow * glow);
    sky += _SunColor.rgb * smoothstep(1.0 - _SunSize * _SunSize, 1.0 - 0.7 * _SunSize * _SunSize, sun);
    _output = vec4(ToScreen(sky), 1.0);
}
#endif
