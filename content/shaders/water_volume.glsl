// Tints what is seen through a box of water, the more the longer the view runs inside it. `pos` is the middle of the box
// and `bounds` its size. It is drawn on a mesh that encloses that box.
#include "surface.glsl"
#include "depth.glsl"

uniform vec4 _Color;     // = 0.08 0.42 0.55 1
uniform float _Density;  // = 0.12
// for each metre
uniform vec4 pos;        // = 0 0 0 0
uniform vec4 bounds;     // = 100 10 100 0

#ifdef VERTEX
void main() { gl_Position = _ViewProjection * vec4(WorldPosition(_position), 1.0); }
#else
void main() {
    vec3 ground = SurfaceBehind(), way = ground - _CameraPosition.xyz;
    vec3 low = (pos.xyz - bounds.xyz * 0.5 - _CameraPosition.xyz) / way;
    vec3 high = (pos.xyz + bounds.xyz * 0.5 - _CameraPosition.xyz) / way;
    vec3 enters = min(low, high), leaves = max(low, high);
    float first = max(max(enters.x, enters.y), max(enters.z, 0.0)), last = min(min(leaves.x, leaves.y), min(leaves.z, 1.0));
    float murk = 1.0 - exp(-_Density * max(last - first, 0.0) * length(way));

    // The waves gather the sunlight into a net that wanders over the ground.
    vec2 net = sin(ground.xz * 2.6 + sin(ground.zx * 1.9 + _Time.x * 1.1) * 1.4 + _Time.x * 0.7);
    float bright = last >= 1.0 && last > first ? pow(1.0 - abs(net.x + net.y) * 0.5, 8.0) * (1.0 - murk) : 0.0;
    _output = vec4(_Color.rgb * murk + bright * 0.16, murk);
}
#endif
