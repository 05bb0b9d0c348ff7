// Sun, shadow, lightning and the light from around.
#ifndef VERTEX
uniform highp sampler2DArrayShadow _ShadowMaps;

// 0 in the shadow, 1 in the sun. Each caster is in one map only, so every map that holds the place counts. Reading a map
// costs most of all that a surface computes, so the places in those that count are listed first, and only these are read.
float SunAt(vec3 position, vec3 normal) {
    const vec4 None = vec4(-1.0);
    vec4 first = None, second = None, third = None, fourth = None;  // x, y, map, depth
    vec2 border = vec2(2.0 * _SunShadowColor.w);
    for (int i = 0; i < 4; ++i) {
        vec3 place = (_Shadows[i] * vec4(position + normal * _ShadowBias[i], 1.0)).xyz;
        bool isOutside = any(lessThan(place.xy, border)) || any(greaterThan(place.xy, 1.0 - border)) || place.z < 0.0;
        if (i >= int(_SunDirection.w) || isOutside) continue;
        fourth = third;
        third = second;
        second = first;
        first = vec4(place.xy, i, min(place.z, 1.0));
    }
    if (first.z < 0.0) return 1.0;

    vec4 step = vec4(1.1, 0.44, -0.44, 0.0) * _SunShadowColor.w;
    float least = 1.0;
    do {
        float sun = 2.0 * texture(_ShadowMaps, first);
        sun += texture(_ShadowMaps, first + step.xyww) + texture(_ShadowMaps, first - step.xyww);
        sun += texture(_ShadowMaps, first + step.zxww) + texture(_ShadowMaps, first - step.zxww);
        least = min(least, sun / 6.0);
        first = second;
        second = third;
        third = fourth;
        fourth = None;
    } while (first.z >= 0.0);
    return least;
}

HALF vec3 AmbientFrom(HALF vec3 normal) {
    HALF vec3 pole = normal.y > 0.0 ? _AmbientSky.rgb : _AmbientGround.rgb;
    return mix(_AmbientEquator.rgb, pole, abs(normal.y));
}

HALF vec3 LightningAt(vec3 position, HALF vec3 normal) {
    HALF vec3 light = vec3(0.0);
    for (int slot = 0; slot < 2; ++slot) {
        if (_LightningFlashColors[slot].w <= 0.0) continue;
        HALF float facing = 0.6 + 0.4 * dot(normal, normalize(_LightningFlashPositions[slot].xyz - position));
        light += ToLight(_LightningFlashColors[slot].rgb) * FlashAt(slot, position) * facing;
    }
    return light;
}

HALF vec3 TowardsCamera(vec3 place) {
    return _CameraForward.w > 0.5 ? -_CameraForward.xyz : normalize(_CameraPosition.xyz - place);
}

// How much of the sun's light a surface gets where no shadow falls on it, 0 to 1.
HALF float FacingSun(HALF vec3 n) { return clamp(dot(n, _SunDirection.xyz) * 0.92 + 0.08, 0.0, 1.0); }

// The same with shadows.
HALF float Sunlit(vec3 place, HALF vec3 n) {
    HALF float facing = FacingSun(n);
    return facing > 0.0 ? facing * SunAt(place, n) : 0.0;
}

// The light that leaves a surface, with a soft shine and a bright rim.
HALF vec3 Shade(HALF vec3 albedo, HALF vec3 n, vec3 place, HALF float shine, HALF float rim, HALF float sunlit) {
    HALF vec3 toCamera = TowardsCamera(place), sun = _SunDirection.xyz;
    HALF float facing = FacingSun(n);
    HALF vec3 direct = _SunColor.rgb * (sunlit + _SunShadowColor.rgb * (facing - sunlit));
    HALF vec3 ambient = AmbientFrom(n) * (0.82 + 0.25 * dot(n, sun));  // so that things in the shade keep their form
    HALF vec3 light = albedo * (direct + ambient + LightningAt(place, n));

    shine *= pow(max(dot(n, normalize(sun + toCamera)), 0.0), 24.0);
    HALF float edge = 1.0 - max(dot(n, toCamera), 0.0);
    return light + direct * shine + ambient * (edge * edge * edge * rim * (0.6 + 0.4 * n.y)) * (0.35 + albedo);
}
HALF vec3 Shade(HALF vec3 albedo, HALF vec3 n, vec3 place, HALF float shine, HALF float rim) {
    return Shade(albedo, n, place, shine, rim, Sunlit(place, n));
}
#endif
