#pragma once
// A mesh holds triangles in memory, where code can read and change them. The GPU gets them when the mesh is first
// drawn, and again after each change.
#include <glm/gtc/type_precision.hpp>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/object.h"
#include "engine/render/gpu_handle.h"
#include "engine/space/color.h"
#include "engine/space/shapes.h"

namespace engine {

// The up to four bones that move a vertex, as indices into the bones of its renderer.
struct BoneWeights {
    glm::u8vec4 bones{0};
    glm::u8vec4 weights{255, 0, 0, 0};  // 255 in total
};

// Offsets of the vertices, such as for a smile. A skinned renderer adds them with a weight.
struct BlendShape {
    std::string name;
    std::vector<vec3> positions, normals;  // one offset for each vertex
};

// The vertices and triangles. Each list of values for vertices is as long as `positions`, or empty.
struct MeshData {
    std::vector<vec3> positions;
    std::vector<vec3> normals;
    std::vector<vec2> uv, uv2;
    std::vector<ColorBytes> colors;  // white where empty
    std::vector<BoneWeights> weights;
    std::vector<mat4> bindPoses;         // for each bone, from the mesh's space into the bone's
    std::vector<std::string> boneNames;  // in the same order, for renderers that find their bones by name
    std::vector<BlendShape> blendShapes;

    // Indices of the vertices, three for a triangle, clockwise as seen from its front. One list for each material.
    std::vector<std::vector<uint32_t>> submeshes{1};

    // Empties all lists and keeps their memory.
    void Clear();
    void ShrinkToFit();  // gives back the memory that no list needs
    size_t CountTriangles() const;
    // Makes normals that are smooth across triangles with a common vertex. Larger triangles count more.
    void RecalculateNormals();
    // Adds all of `other`, transformed by the matrix, from this submesh on. Where only one of the two has colours or
    // normals, the other one gets them too.
    void Append(const MeshData& other, const mat4& matrix, size_t submesh = 0);
};

class Mesh;

// A form of a mesh with fewer triangles. The last level of a small mesh may have none.
struct MeshLevel {
    float error;  // metres by which it may stray from the mesh
    std::unique_ptr<Mesh> mesh;
};

// A part of a large mesh that is left out by itself when the camera doesn't see it.
struct MeshPiece {
    Mesh* mesh;
    mat4 place{1};         // in the space of the whole
    size_t firstSlot = 0;  // the renderer's material for its first submesh
};

// Returns the largest factor by which the matrix stretches a length.
float GetLargestScale(const mat4& matrix);

class Mesh : public Object {
    REFLECTED(Mesh, Object)

public:
    Mesh() = default;
    explicit Mesh(MeshData data) : _data(std::move(data)) {}

    const MeshData& GetData() const { return _data; }
    // Call this for every change. Write before the mesh is next drawn or its bounds are next read.
    MeshData& Edit();

    // The box around all vertices.
    const Bounds& GetBounds() const;
    // Grows with every change.
    uint32_t GetVersion() const { return _version; }
    // True for a mesh that content describes, which doesn't change while the game runs.
    bool IsAuthored() const { return _isAuthored; }

    // Gives levels to a smooth mesh that the game has built and that seldom changes. They last until the next Edit.
    void AllowLevels() { _needsLevels = true; }
    // The coarser forms of an authored mesh, the finest first. They are built when they are first needed.
    const std::vector<MeshLevel>& GetLevels();
    // The coarsest form that strays by no more than so many metres, which may be this mesh itself.
    Mesh& GetLevel(float tolerance);

    // A mesh that has pieces is drawn as those. Any other mesh is its own only piece.
    virtual bool HasPieces() const { return false; }
    virtual std::vector<MeshPiece> GetPieces() { return {{this}}; }

protected:
    void SetAuthored(MeshData data);
    virtual std::vector<MeshLevel> BuildLevels() const;

private:
    friend class Gpu;
    friend class DrawList;

    MeshData _data;
    mutable Bounds _bounds;
    mutable bool _boundsStale = true;
    uint32_t _version = 1;
    uint32_t _place = 0;  // in the order of drawing
    bool _isAuthored = false;
    bool _needsLevels = false;
    std::vector<MeshLevel> _levels;

    uint32_t _gpuVersion = 0;  // the version that the GPU has
    GpuHandle _vertices, _indices, _layout;
    uint32_t _vertexRoom = 0, _indexRoom = 0;  // bytes
    bool _hasShortIndices = true;
};

}  // namespace engine
