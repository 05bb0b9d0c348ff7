// The blocks of a wall. _MainTex is their atlas, whose rows hold wood, brick, metal and the caps of the three. _WearTex has
// the same layout and tells where damage shows: cracks open, and the surface flakes off down to the raw material.
// The mesh's second UV channel holds the damage, and 1 or 2 for a surface that is cut through the block.
// With _UseCustomLight the wall ignores the scene's light, shadows and fog, for a preview that always looks the same.
#include "surface.glsl"
#include "light.glsl"

uniform sampler2D _MainTex;      // = white
uniform sampler2D _WearTex;      // = white
uniform vec4 _RawWood;           // = 0.97 0.8 0.53 1
uniform vec4 _RawBrick;          // = 0.95 0.62 0.42 1
uniform vec4 _RawMetal;          // = 0.76 0.84 0.95 1
uniform float _ReceiveShadows;   // = 1
uniform float _UseCustomLight;   // = 0
uniform vec4 _CustomLightDir;    // = 0 1 0 0
uniform vec4 _CustomLightColor;  // = 1 1 1 1
uniform vec4 _CustomAmbient;     // = 0.5 0.5 0.5 1
uniform float _ShadowIntensity;  // = 1
// the share of the custom light that a surface loses when it turns away

#ifndef SHADOW
PASSED vec2 uv;
PASSED vec2 wound;
PASSED vec3 place;
PASSED HALF vec3 normal;
PASSED HALF vec3 color;
#endif

#ifdef VERTEX
void main() {
    vec3 world = WorldPosition(_position);
    gl_Position = _ViewProjection * vec4(world, 1.0);
#ifndef SHADOW
    uv = _uv;
    wound = _uv2;
    place = world;
    normal = WorldNormal(_normal);
    color = _color.rgb;
#endif
}
#elif defined(SHADOW)
void main() {}
#else
void main() {
    bool isCap = uv.y < 0.25;
    float material = floor(4.0 * (isCap ? uv.x : 1.0 - uv.y));
    bool isMetal = material == 2.0;
    HALF vec3 raw = material < 0.5 ? _RawWood.rgb : isMetal ? _RawMetal.rgb : _RawBrick.rgb;

    // A cut through a face is raw all over. A dark line runs where the surface ends.
    HALF vec3 wear = texture(_WearTex, uv).rgb;
    HALF float damage = wound.x;
    HALF float flaking = (isMetal ? 0.28 : 0.5) * damage + (isMetal ? 0.9 : 0.35) * pow(damage, 6.0) - 0.08 - wear.b;
    HALF float bare = wound.y > 0.5 && !isCap ? 1.0 : smoothstep(0.0, 0.04, flaking) * step(0.01, damage);
    HALF float border = smoothstep(-0.07, 0.0, flaking) * smoothstep(0.05, 0.3, damage);
    HALF vec3 surface = mix(texture(_MainTex, uv).rgb * (1.0 - 0.25 * border), raw * (0.84 + 0.3 * wear.b), bare);
    HALF float crack = max(wear.r * smoothstep(0.08, 0.3, damage), wear.g * smoothstep(0.45, 0.62, damage));
    surface *= mix(color, sqrt(color), bare) * (1.0 - crack * mix(0.72, 0.4, bare));

    // The white cell is the inside of a plate, which is corrugated.
    if (material > 2.5) surface *= 1.25 + 0.35 * sin(place.x * 70.0) * clamp(1.5 - 40.0 * fwidth(place.x), 0.0, 1.0);

    HALF vec3 n = normalize(normal), albedo = ToLight(surface);
    if (_UseCustomLight > 0.5) {
        float facing = mix(1.0, max(dot(n, normalize(_CustomLightDir.xyz)), 0.0), _ShadowIntensity);
        _output = vec4(ToScreen(albedo * (ToLight(_CustomAmbient.rgb) + ToLight(_CustomLightColor.rgb) * facing)), 1.0);
        return;
    }
    HALF float sunlit = _ReceiveShadows > 0.5 ? Sunlit(place, n) : FacingSun(n);
    Finish(Shade(albedo, n, place, isMetal ? 0.45 : 0.04, isMetal ? 0.3 : 0.12, sunlit), 1.0, place);
}
#endif
