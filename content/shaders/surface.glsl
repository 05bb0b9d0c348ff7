// The vertices of meshes, skinned or not.
#include "common.glsl"

#ifdef VERTEX
layout(location = 0) in vec3 _position;
layout(location = 1) in vec3 _normal;
layout(location = 2) in vec2 _uv;
layout(location = 3) in vec2 _uv2;
layout(location = 4) in vec4 _color;

uniform mat4 _World;

#ifdef SKINNED
layout(location = 5) in uvec4 _bones;
layout(location = 6) in vec4 _weights;
layout(std140) uniform Bones { mat3x4 _Bones[128]; };  // each into the world

mat3x4 Skin() {
    return _Bones[_bones.x] * _weights.x + _Bones[_bones.y] * _weights.y + _Bones[_bones.z] * _weights.z +
           _Bones[_bones.w] * _weights.w;
}
vec3 WorldPosition(vec3 position) { return vec4(position, 1.0) * Skin(); }
vec3 WorldNormal(vec3 normal) { return normalize(vec4(normal, 0.0) * Skin()); }
#else
vec3 WorldPosition(vec3 position) { return (_World * vec4(position, 1.0)).xyz; }
// Right for uneven scales too, as long as nothing is sheared.
vec3 WorldNormal(vec3 normal) {
    mat3 world = mat3(_World);
    return normalize(world * (normal / vec3(dot(world[0], world[0]), dot(world[1], world[1]), dot(world[2], world[2]))));
}
#endif
#endif
