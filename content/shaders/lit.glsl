// The usual surface: sun and shadow, light from the sky, a soft shine and a bright rim that lifts figures off the ground.
// CUTOUT leaves out what is less than half opaque. FLAT gives each triangle one shade. GROUND takes _MainTex for noise that
// lies on the land, large spots and small ones. DYED gives what is transparent in the mesh's colours the colour _Dye.
// LEVEL_LIGHT follows a LightingController. AURA glows at its border by _AuraIntensity. plants.glsl tells about the wind.
#include "surface.glsl"
#include "light.glsl"
#include "plants.glsl"
#include "level_light.glsl"

uniform vec4 _Color;         // = 1 1 1 1
uniform vec4 _MainTex_ST;    // = 1 1 0 0
uniform sampler2D _MainTex;  // = white
uniform vec4 _Emission;      // = 0 0 0 0
uniform float _Shine;        // = 0.15
uniform float _Rim;          // = 0.35
uniform vec4 _Dye;           // = 1 1 1 1
uniform float _Whiteness;    // = 0
uniform vec4 _AuraColor;     // = 0.3 0.85 1 1
uniform float _AuraIntensity;  // = 0

PASSED vec2 uv;
#ifndef SHADOW
PASSED vec3 place;
PASSED HALF vec3 normal;
PASSED HALF vec4 color;
#endif

#ifdef VERTEX
void main() {
    vec3 world = MovePlant(WorldPosition(_position));
    gl_Position = _ViewProjection * vec4(world, 1.0);
    uv = _uv * _MainTex_ST.xy + _MainTex_ST.zw;
#ifndef SHADOW
    place = world;
    normal = WorldNormal(_normal);
#ifdef DYED
    color = vec4(_color.rgb * mix(_Dye.rgb, vec3(1.0), _color.a), 1.0) * _Color;
#else
    color = _color * _Color;
#endif
#endif
}
#else
void main() {
#ifdef SHADOW
#ifdef CUTOUT
    if (texture(_MainTex, uv).a < 0.5) discard;
#endif
#else
#ifdef GROUND
    HALF vec4 surface = color;
    // Patches with clear borders, as if painted. On rocks they lie in layers, which are too fine for a far mountain.
    HALF float steep = smoothstep(0.9, 0.75, normal.y);
    steep *= 1.0 - smoothstep(200.0, 260.0, distance(place, _CameraPosition.xyz));
    HALF float large = texture(_MainTex, place.xz * 0.017).r;
    HALF vec2 small = texture(_MainTex, place.zx * 0.11 + large * 0.2).rg;
    HALF vec3 rock = texture(_MainTex, vec2(place.x + place.z, place.y * 2.5) * 0.05).rgg;
    rock.r = 0.5 + 0.2 * sin(place.y * 1.6 + rock.r * 4.0 + large * 3.0);
    rock.b = texture(_MainTex, vec2(place.x - place.z, place.y * 1.5) * 0.12).g + 0.1;
    HALF vec3 patches = mix(vec3(large, small), rock, steep);
    patches = smoothstep(vec3(0.47, 0.5, 0.6), vec3(0.53, 0.54, 0.64), patches);
    surface.rgb *= vec3(0.9, 0.92, 0.94) + dot(patches, vec3(0.1, 0.07, 0.05)) * vec3(1.0, 0.9, 0.7);
#else
    HALF vec4 surface = color * texture(_MainTex, uv);
#endif
#ifdef CUTOUT
    if (surface.a < 0.5) discard;
#endif
#ifdef FLAT
    HALF vec3 n = normalize(cross(dFdy(place), dFdx(place)));
#else
    HALF vec3 n = normalize(normal) * (gl_FrontFacing ? 1.0 : -1.0);
#endif
    HALF float sunlit = Sunlit(place, n);
    HALF vec3 light = Shade(ToLight(surface.rgb), n, place, _Shine, _Rim, sunlit) + ToLight(_Emission.rgb);
#ifdef AURA
    HALF float border = 1.0 - max(dot(n, TowardsCamera(place)), 0.0);
    light += ToLight(_AuraColor.rgb) * (_AuraIntensity * (0.15 + 2.0 * border * border));
#endif
#ifdef LEVEL_LIGHT
    light = CorrectColors(light, sunlit, place);
#endif
    Finish(light, surface.a, place);
    _output.rgb = mix(_output.rgb, vec3(1.0), _Whiteness);
#ifdef LEVEL_LIGHT
    _output.rgb = CoverWithFogOfWar(_output.rgb, place);
#endif
#endif
}
#endif
