#pragma once
// Makes the coarser forms of a smooth mesh, which are drawn in its place when it looks small.
#include "engine/render/mesh.h"

namespace engine {

// A level is worth its memory when it has at most this share of the triangles of the level before it.
inline constexpr float WorthALevel = 0.75f;

// Melts neighbouring vertices into each other where the surface, its colours and its movement change least. Open
// borders stay as they are, so neighbouring meshes still meet. A mesh with several submeshes gets no levels.
std::vector<MeshLevel> SimplifySmoothMesh(const Mesh& mesh);

}  // namespace engine
