// Sun, shadow and the light from around.
#ifndef VERTEX
uniform highp sampler2DArrayShadow _ShadowMaps;

// 0 in the shadow, 1 in the sun. The first map that holds the place counts: it is the finest one.
float SunAt(vec3 position, vec3 normal) {
    int maps = int(_SunDirection.w);
    for (int i = 0; i < maps; ++i) {
        vec3 place = (_Shadows[i] * vec4(position + normal * _ShadowBias[i], 1.0)).xyz;
        vec2 border = vec2(2.0 * _ShadowColor.w);
        if (any(lessThan(place.xy, border)) || any(greaterThan(place.xy, 1.0 - border))) continue;
        place.z = min(place.z, 1.0);
        float step = 1.1 * _ShadowColor.w, sun = 0.0;
        sun += 2.0 * texture(_ShadowMaps, vec4(place.xy, i, place.z));
        sun += texture(_ShadowMaps, vec4(place.xy + vec2(step, 0.4 * step), i, place.z));
        sun += texture(_ShadowMaps, vec4(place.xy + vec2(-0.4 * step, step), i, place.z));
        sun += texture(_ShadowMaps, vec4(place.xy + vec2(-step, -0.4 * step), i, place.z));
        sun += texture(_ShadowMaps, vec4(place.xy + vec2(0.4 * step, -step), i, place.z));
        return sun / 6.0;
    }
    return 1.0;
}

vec3 AmbientFrom(vec3 normal) {
    vec3 pole = normal.y > 0.0 ? _AmbientSky.rgb : _AmbientGround.rgb;
    return mix(_AmbientEquator.rgb, pole, abs(normal.y));
}
#endif
