// Sun, shadow, lightning and the light from around.
#ifndef VERTEX
uniform highp sampler2DArrayShadow _ShadowMaps;

// 0 in the shadow, 1 in the sun. Each caster is in one map only, so every map that holds the place counts.
float SunAt(vec3 position, vec3 normal) {
    int maps = int(_SunDirection.w);
    float least = 1.0;
    for (int i = 0; i < maps; ++i) {
        vec3 place = (_Shadows[i] * vec4(position + normal * _ShadowBias[i], 1.0)).xyz;
        vec2 border = vec2(2.0 * _SunShadowColor.w);
        if (any(lessThan(place.xy, border)) || any(greaterThan(place.xy, 1.0 - border)) || place.z < 0.0) continue;
        place.z = min(place.z, 1.0);
        float step = 1.1 * _SunShadowColor.w, sun = 0.0;
        sun += 2.0 * texture(_ShadowMaps, vec4(place.xy, i, place.z));
        sun += texture(_ShadowMaps, vec4(place.xy + vec2(step, 0.4 * step), i, place.z));
        sun += texture(_ShadowMaps, vec4(place.xy + vec2(-0.4 * step, step), i, place.z));
        sun += texture(_ShadowMaps, vec4(place.xy + vec2(-step, -0.4 * step), i, place.z));
        sun += texture(_ShadowMaps, vec4(place.xy + vec2(0.4 * step, -step), i, place.z));
        least = min(least, sun / 6.0);
    }
    return least;
}

vec3 AmbientFrom(vec3 normal) {
    vec3 pole = normal.y > 0.0 ? _AmbientSky.rgb : _AmbientGround.rgb;
    return mix(_AmbientEquator.rgb, pole, abs(normal.y));
}

vec3 LightningAt(vec3 position, vec3 normal) {
    vec3 light = vec3(0.0);
    for (int slot = 0; slot < 2; ++slot) {
        if (_LightningFlashColors[slot].w <= 0.0) continue;
        float facing = 0.6 + 0.4 * dot(normal, normalize(_LightningFlashPositions[slot].xyz - position));
        light += ToLight(_LightningFlashColors[slot].rgb) * FlashAt(slot, position) * facing;
    }
    return light;
}

vec3 TowardsCamera(vec3 place) {
    return _CameraForward.w > 0.5 ? -_CameraForward.xyz : normalize(_CameraPosition.xyz - place);
}

// How much of the sun's light a surface gets, 0 to 1.
float Sunlit(vec3 place, vec3 n) {
    float facing = clamp(dot(n, _SunDirection.xyz) * 0.92 + 0.08, 0.0, 1.0);
    return facing > 0.0 ? facing * SunAt(place, n) : 0.0;
}

// The light that leaves a surface, with a soft shine and a bright rim.
vec3 Shade(vec3 albedo, vec3 n, vec3 place, float shine, float rim, float sunlit) {
    vec3 toCamera = TowardsCamera(place), sun = _SunDirection.xyz;
    float facing = clamp(dot(n, sun) * 0.92 + 0.08, 0.0, 1.0);
    vec3 direct = _SunColor.rgb * (sunlit + _SunShadowColor.rgb * (facing - sunlit));
    vec3 ambient = AmbientFrom(n) * (0.82 + 0.25 * dot(n, sun));  // so that things in the shade keep their form
    vec3 light = albedo * (direct + ambient + LightningAt(place, n));

    shine *= pow(max(dot(n, normalize(sun + toCamera)), 0.0), 24.0);
    float edge = 1.0 - max(dot(n, toCamera), 0.0);
    return light + direct * shine + ambient * (edge * edge * edge * rim * (0.6 + 0.4 * n.y)) * (0.35 + albedo);
}
vec3 Shade(vec3 albedo, vec3 n, vec3 place, float shine, float rim) {
    return Shade(albedo, n, place, shine, rim, Sunlit(place, n));
}
#endif
