// What every shader may use. A shader is one file: its vertex part under #ifdef VERTEX, its fragment part under #else.
// Values that materials set are uniforms with the standard value behind them:
//     uniform vec4 _Color;  // = 1 1 1 1
// HALF stands before colours, directions and shares, for which half the precision is enough. A phone computes these faster.
// Places, distances and times need all of it.
// Colours arrive as they look on the screen; light is computed on their squares (ToLight) and given back by Finish.

#ifdef VERTEX
#define PASSED out
#else
#define PASSED in
#endif

// Of the whole picture.
layout(std140) uniform View {
    mat4 _ViewProjection;
    mat4 _FromClip;            // back into the world
    mat4 _Shadows[4];          // from the world into each shadow map
    vec4 _CameraPosition;
    vec4 _CameraRight;
    vec4 _CameraUp;
    vec4 _CameraForward;       // w: 1 when all rays are parallel
    vec4 _SunDirection;        // towards the sun; w: number of shadow maps
    HALF vec4 _SunColor;       // light; 0 without a sun
    vec4 _SunShadowColor;      // what of the sun's light is left in its shadow; w: size of a shadow map's pixel, 0..1
    vec4 _ShadowBias;          // metres along the normal, for each shadow map
    HALF vec4 _AmbientSky;     // light from above, from the sides and from below
    HALF vec4 _AmbientEquator;
    HALF vec4 _AmbientGround;
    HALF vec4 _HazeColor;      // light; w: 0 none, 1 linear, 2 exponential, 3 exponential squared
    vec4 _FogRange;            // density, start, end, glow around the sun
    vec4 _Time;                // seconds, and their sine and cosine
    vec4 _ScreenSize;          // pixels, and 1 / pixels
};

HALF vec3 ToLight(HALF vec3 color) { return color * color; }

#ifndef VERTEX
out vec4 _output;

// Up to two strikes of lightning light what is around them.
uniform vec4 _LightningFlashPositions[2];  // w: how far the light reaches
uniform vec4 _LightningFlashColors[2];     // w: its strength, 0 without a strike
uniform vec4 _LightningFlashParams[2];     // x: how far it shines through fog

// How strongly one of them shines on a place.
float FlashAt(int slot, vec3 position) {
    if (_LightningFlashColors[slot].w <= 0.0) return 0.0;
    vec4 strike = _LightningFlashPositions[slot];
    float nearness = clamp(1.0 - distance(strike.xyz, position) / max(strike.w, 1e-3), 0.0, 1.0);
    return nearness * nearness * _LightningFlashColors[slot].w;
}

// How much of a surface is hidden by fog, and the colour of that fog.
HALF vec4 FogAt(vec3 position) {
    vec3 ray = position - _CameraPosition.xyz;
    float distance = _CameraForward.w > 0.5 ? dot(ray, _CameraForward.xyz) : length(ray);
    float thickness = _FogRange.x * distance;
    HALF float clear = 1.0;
    if (_HazeColor.w > 1.5) clear = exp(-thickness * (_HazeColor.w > 2.5 ? thickness : 1.0));
    else if (_HazeColor.w > 0.5) clear = clamp((_FogRange.z - distance) / max(_FogRange.z - _FogRange.y, 1e-3), 0.0, 1.0);
    float revealed = FlashAt(0, position) * _LightningFlashParams[0].x + FlashAt(1, position) * _LightningFlashParams[1].x;
    clear = mix(clear, 1.0, clamp(revealed, 0.0, 1.0));
    HALF float sun = max(dot(ray / max(distance, 1e-3), _SunDirection.xyz), 0.0);
    sun *= sun;
    return vec4(_HazeColor.rgb + _SunColor.rgb * (_FogRange.w * sun * sun), 1.0 - clear);
}

// Light becomes a colour on the screen; what is too bright fades into white instead of being cut off.
HALF vec3 ToScreen(HALF vec3 light) {
    const HALF float knee = 0.64;
    HALF vec3 bright = max(light - knee, 0.0) / (1.0 - knee);
    light = min(light, vec3(knee)) + (1.0 - knee) * (1.0 - exp(-bright));
    return sqrt(light);
}

// The last step of every surface. NO_FOG keeps it clear at any distance.
void Finish(HALF vec3 light, HALF float alpha, vec3 position) {
#ifndef NO_FOG
    HALF vec4 fog = FogAt(position);
    light = mix(light, fog.rgb, fog.a);
#endif
    _output = vec4(ToScreen(light), alpha);
}
#endif
