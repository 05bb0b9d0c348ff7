// Where the opaque surfaces are that the camera has drawn. A shader that calls these draws nothing on a device without
// depth textures.
#ifndef VERTEX
uniform highp sampler2D _CameraDepth;

// `screen` is (0, 0) in the picture's lower left corner and (1, 1) in its upper right one.
vec3 SurfaceAt(vec2 screen) {
    vec4 place = _FromClip * vec4(vec3(screen, texture(_CameraDepth, screen).r) * 2.0 - 1.0, 1.0);
    return place.xyz / place.w;
}
vec3 SurfaceBehind() { return SurfaceAt(gl_FragCoord.xy * _ScreenSize.zw); }

// Metres along the camera's view.
float EyeDepth(vec3 place) { return dot(place - _CameraPosition.xyz, _CameraForward.xyz); }
#endif
