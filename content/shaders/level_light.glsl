// What a LightingController does to a surface: tints and corrections for its lit and its shaded side, a mask that darkens
// parts of the level, and the fog of war over all that has not been revealed.
#ifndef VERTEX
uniform float _FogOfWarEnable;
uniform vec4 _FogOfWarParams;          // = 0 0 0 1
// xy: the corner of the square that the maps cover, in the world's x and z; w: its side
uniform vec4 _FogColor;                // = 0 0 0 1
uniform sampler2D _FogMaskMap;         // = white
uniform vec4 _FogMaskMap_ST;           // = 1 1 0 0
uniform sampler2D _DistortionMap;      // = white
uniform vec4 _DistortionMap_ST;        // = 1 1 0 0
uniform sampler2D _LevelLightingMask;  // = white
uniform vec4 _LightingMask_ST;         // = 1 1 0 0
uniform vec4 _LightMultiplyColor;      // = 1 1 1 1
uniform vec4 _ShadowColor;             // = 1 1 1 1
uniform vec4 _ColorCorrectionParams;   // = 1 1 1 1
// saturation in the shadow and in the light, contrast and brightness in the shadow

vec2 OnLevel(vec3 place, vec4 tiling) { return (place.xz - _FogOfWarParams.xy) / _FogOfWarParams.w * tiling.xy + tiling.zw; }

vec3 Saturate(vec3 light, float saturation) {
    return max(mix(vec3(dot(light, vec3(0.3, 0.59, 0.11))), light, saturation), 0.0);
}

vec3 CorrectColors(vec3 light, float sunlit, vec3 place) {
    const float middle = 0.18;
    vec3 shaded = Saturate(light, _ColorCorrectionParams.x);
    shaded = max((shaded - middle) * _ColorCorrectionParams.z + middle, 0.0) * _ColorCorrectionParams.w;
    vec3 lit = Saturate(light, _ColorCorrectionParams.y);
    light = mix(shaded * ToLight(_ShadowColor.rgb), lit * ToLight(_LightMultiplyColor.rgb), smoothstep(0.0, 0.4, sunlit));
    return light * ToLight(texture(_LevelLightingMask, OnLevel(place, _LightingMask_ST)).rgb);
}

// Takes and answers a colour on the screen, so that the fog has exactly the colour of the camera's background.
vec3 CoverWithFogOfWar(vec3 color, vec3 place) {
    vec2 at = OnLevel(place, _FogMaskMap_ST);
    float seen = texture(_FogMaskMap, at).r * float(all(equal(at, clamp(at, 0.0, 1.0))));
    seen *= mix(0.45, 1.0, texture(_DistortionMap, OnLevel(place, _DistortionMap_ST)).r);
    float revealed = max(smoothstep(0.1, 0.4, seen), max(FlashAt(0, place) * _LightningFlashParams[0].x,
                                                         FlashAt(1, place) * _LightningFlashParams[1].x));
    return mix(color, _FogColor.rgb, _FogOfWarEnable * (1.0 - min(revealed, 1.0)));
}
#endif
