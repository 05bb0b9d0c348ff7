// A lit surface for meshes without UVs. Its texture is projected along the world's z, so pieces side by side share it.
#include "surface.glsl"
#include "light.glsl"

uniform vec4 _Color;          // = 1 1 1 1
uniform vec4 _InstanceColor;  // = 1 1 1 1
uniform sampler2D _MainTex;   // = white
uniform float _TileSize;      // = 1
// in metres

#ifndef SHADOW
PASSED vec3 place;
PASSED vec3 normal;
#endif

#ifdef VERTEX
void main() {
    vec3 world = WorldPosition(_position);
    gl_Position = _ViewProjection * vec4(world, 1.0);
#ifndef SHADOW
    place = world;
    normal = WorldNormal(_normal);
#endif
}
#elif defined(SHADOW)
void main() {}
#else
void main() {
    vec4 surface = _Color * _InstanceColor * texture(_MainTex, place.xy / _TileSize);
    Finish(Shade(ToLight(surface.rgb), normalize(normal), place, 0.04, 0.12), 1.0, place);
}
#endif
