#pragma once
// Writes the triangles of the block that is being drawn. All points are measured from its middle.
//
// The second UV channel tells the shader the damage (x, 0 to 1) and the kind of surface (y): 0 for an ordinary one, 1 for a
// cut surface and 2 for a cut surface without a texture.
#include "engine/render/mesh.h"
#include "engine/space/rotation.h"
#include "game/walls/mesh/block_painter.h"
#include "game/walls/mesh/emitter/block_shaper.h"

namespace game {

struct BlockFace {
    float Sign;
    float Z;
    float Orientation;  // -1 mirrors the texture
    AtlasCell Cell;
    CornerChip Chip;
    std::array<BlockSegment, 4> Edges;
};

class BlockTriangles {
public:
    enum class Surface : bool { Ordinary, Cut };
    static constexpr float UntexturedMark = -1;  // stands for the damage of a vertex without a texture

    BlockTriangles(const BlockShape& shape, const BlockPainter& painter) : _shape(shape), _painter(painter) {}

    void Begin(MeshData& mesh);  // The shape has changed. The triangles go into this mesh.
    uint32_t VertexCount() const { return static_cast<uint32_t>(_mesh->positions.size()); }

    // The corners run clockwise as seen from -z, for either face.
    void RecessTri(const BlockFace& face, ColorBytes color, Surface surface, const std::array<vec3, 3>& corners,
                   float shade);
    void AddTriangle(const BlockFace& face, ColorBytes color, Surface surface, std::array<vec3, 3> corners,
                     const vec3& normal, float light);
    void AddPolygon(const BlockFace& face, ColorBytes color, bool preserveColor, std::span<const vec3> corners,
                    const vec3& normal, bool reversed);
    void FaceQuad(ColorBytes color, const Rect& rect, float z, float sign, const AtlasCell& cell);
    void CutQuad(const std::array<vec3, 4>& corners, const vec3& normal, bool horizontal);  // on a side

    // Turns the vertices from this one on around the pivot, and moves them so that it comes to lie at `place` in the wall.
    // Nothing may move them further.
    void Settle(uint32_t firstVertex, const vec3& pivot, const vec3& place, const quat& rotation);
    bool IsSettled(size_t vertex) const { return vertex >= _settledStart && vertex < _settledEnd; }

private:
    void AddFan(uint32_t count, bool reversed);  // of the vertices that come next
    void AddVertex(const vec3& point, const vec3& normal, ColorBytes color, const vec2& uv, bool textured,
                   Surface surface);
    ColorBytes EdgeTint(ColorBytes color, const vec3& point, const vec3& normal) const;
    vec2 FaceUV(const AtlasCell& cell, float orientation, const vec3& point) const;
    vec2 EndUV(bool horizontal, const vec3& point) const;

    const BlockShape& _shape;
    const BlockPainter& _painter;
    MeshData* _mesh = nullptr;
    size_t _settledStart = 0, _settledEnd = 0;
};

}  // namespace game
