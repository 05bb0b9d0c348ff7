#pragma once
// Writes the triangles of one intact block at a time. A block is a sealed box: two faces in frames of bevel strips, the parts
// of its four sides that no neighbour hides, and a diagonal for each corner that is cut off.
//
// The second UV channel tells the shader the damage (x, 0 to 1) and the kind of surface (y): 0 for an ordinary one, 1 for a
// cut surface and 2 for a cut surface without a texture.
//
// block_emitter.cpp sets a block up and finishes its vertices, block_emitter_faces.cpp draws faces and sides, and
// block_emitter_wounds.cpp draws torn metal and craters.
#include "engine/render/mesh.h"
#include "game/walls/mesh/block_painter.h"
#include "game/walls/mesh/breach_chips.h"

namespace game {

class BlockEmitter {
public:
    BlockEmitter(const BlockWall& wall, BlockOutlines& outlines, BreachChips& chips, const WallAtlasConfig& config);

    // Replaces the content of the mesh with the intact blocks of a column, whose outlines must be up to date.
    void EmitColumn(int32_t column, MeshData& mesh);

private:
    // Points are measured from the middle of the block until they become vertices.
    struct Segment {
        vec3 Start, End;
    };
    // A block keeps its cells of the atlas for good, so they are picked once.
    struct Cells {
        AtlasCell Front, Back, TopAndBottom, LeftAndRight;
        EdgeSpan VerticalBounds;  // the heights that the cell of the left and right sides spans
    };
    struct Face {
        float Sign;
        float Z;
        float Orientation;  // -1 mirrors the texture
        AtlasCell Cell;
        CornerChip Chip;
        std::array<Segment, 4> Edges;
    };
    enum class Surface : bool { Ordinary, Cut };

    Cells PickCells(const WallBlock& block) const;
    AtlasCell EndAtlasCell(const WallBlock& block, bool horizontal, EdgeSpan& verticalBounds) const;
    static vec2 CellUV(const AtlasCell& cell, const vec2& normalized);

    void EmitDisplaced(int32_t index);
    void ApplyDamage(size_t firstVertex);
    float VertexDamage(float damage, const vec3& position) const;
    float GroundSinkAt(float heightInBlock) const;
    void Place(size_t firstVertex);
    bool IsFoldingSkin(size_t vertex) const { return vertex >= _foldingSkinStart && vertex < _foldingSkinEnd; }

    void EmitSealedBlock();
    void SetUpOutline();
    uint8_t SharedOpenEdges() const;
    void SetUpFaceRoom();
    ColorBytes SharedFaceTint() const;

    void EmitFace(float sign);
    void SetFaceEdges(Face& face) const;
    void AlignPieceFaceCorners(Face& face) const;
    void EmitFrame(const Face& face);
    void EmitBevelStrip(const Face& face, const Segment& outer, const Segment& inner, Surface surface, float shade);
    void EmitNotchedBevel(const Face& face, int edge, const Segment& outer);
    void CloseCorner(const Face& face, int edge);
    void AddNotchedFacePoint(const vec3& point);
    void EmitFacePlate(const Face& face, ColorBytes color);
    void EmitNotchedFace(const Face& face, ColorBytes color);
    Segment OuterSegment(int edge, float sign) const;

    void EmitSealedSide(int edge);
    void EmitTexturedEnd(int edge, const EdgeSpan& fractions, float near, float far);
    void EmitDiagonalEnd(const vec3& from, const vec3& to);
    vec2 EndUV(bool horizontal, const vec3& point) const;

    void EmitTornFace(const Face& face);
    void EmitFoldingSkin(const Face& face);
    void EmitScopeScar(const Face& face, ColorBytes color, const ScopeScar& scar);
    void EmitScarSurround(const Face& face, ColorBytes color, const Rect& hole);
    void ClipFace(const Face& face, ColorBytes color, bool preserveColor, std::span<const vec3> polygon);

    // The corners run clockwise as seen from -z, for either face.
    void RecessTri(const Face& face, ColorBytes color, Surface surface, const std::array<vec3, 3>& corners,
                   float shade);
    void AddTriangle(const Face& face, ColorBytes color, Surface surface, std::array<vec3, 3> corners,
                     const vec3& normal, float light);
    void FaceQuad(ColorBytes color, const Rect& rect, float z, float sign, const AtlasCell& cell);
    void CutQuad(const std::array<vec3, 4>& corners, const vec3& normal, bool horizontal);
    void AddFan(uint32_t first, uint32_t count, bool reversed);
    void AddVertex(const vec3& point, const vec3& normal, ColorBytes color, const vec2& uv, bool textured,
                   Surface surface);
    ColorBytes EdgeTint(ColorBytes color, const vec3& point, const vec3& normal) const;
    vec2 FaceUV(const AtlasCell& cell, float orientation, const vec3& point) const;
    float FaceUOrientation(float sign) const;
    uint32_t VertexCount() const { return static_cast<uint32_t>(_mesh->positions.size()); }

    const BlockWall& _wall;
    BlockOutlines& _outlines;
    BreachChips& _chips;
    const WallAtlasConfig& _config;
    PieceSurface _surface;
    BlockPainter _painter;
    std::vector<Cells> _cells;  // for each block
    MeshData* _mesh = nullptr;

    // The block that is being written.
    int32_t _index = NoBlock;
    const WallBlock* _block = nullptr;
    const BlockOutline* _outline = nullptr;
    vec3 _currentCenter{0};  // It includes the block's push.
    vec3 _half{0};
    ColorBytes _color;
    float _textureDamage = 0;
    bool _emitPieceTint = false;  // The colours come from the surface of its group.
    std::array<int32_t, 4> _mates{};
    int32_t _metalMate = NoBlock;
    std::array<Segment, 4> _outer{};  // its edges without the cut corners, at z = 0
    BreachChips::FaceRoom _faceRoom;
    bool _isNotched = false;
    std::vector<vec3> _notchedFace, _sunkFace;
    size_t _foldingSkinStart = 0, _foldingSkinEnd = 0;  // These vertices are in their final place already.
};

}  // namespace game
