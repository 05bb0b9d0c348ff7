/*
 * Appends vertices and indices to one mesh, and gives each vertex its place in the wall, its
 * colour and its texture coordinates. A drawing method first calls AddFan, which writes indices
 * for vertices that don't exist yet, and then adds exactly that many vertices; nothing may come
 * between the two. Begin has to run first, because the mesh pointer starts as null. Settle changes
 * vertices that are already written.
 */
#include "game/walls/mesh/emitter/block_triangles.h"

#include "game/walls/mesh/wall_atlas.h"

namespace game {

using namespace BlockEdge;

namespace {

// The coordinates run from -1 to 1 across the cell.
vec2 CellUV(const AtlasCell& cell, const vec2& normalized) {
    const vec2 low(cell.x, cell.y), high(cell.z, cell.w);
    // An untextured vertex reads the middle of the white cell, wherever it lies. For other cells
    // the clamp keeps a point beyond the block's half size inside the cell: in a cell from 0.1 to
    // 0.3, a coordinate of 0.5 gives 0.25, and 1.4 gives 0.3.
    if (cell == WallAtlas::WhiteCell) return (low + high) / 2.f;
    return low + (high - low) * glm::clamp(normalized / 2.f + 0.5f, 0.f, 1.f);
}

}  // namespace

void BlockTriangles::Begin(MeshData& mesh) {
    _mesh = &mesh;
    // An end of 0 means that nothing has settled yet; Settle relies on it to recognise its first
    // call for this block.
    _settledStart = _settledEnd = 0;
}

// The order of the corners decides which side is the outside. The normal could not: the triangles of a cut corner stand at
// a right angle to the face.
void BlockTriangles::RecessTri(const BlockFace& face, ColorBytes color, Surface surface,
                               const std::array<vec3, 3>& corners, float shade) {
    const vec3 cross = glm::cross(corners[1] - corners[0], corners[2] - corners[0]);
    const float squaredLength = glm::dot(cross, cross);
    // A triangle without area has no normal, and the division below would fail.
    if (squaredLength < 1e-12f) return;
    const vec3 normal = cross * (-face.Sign / std::sqrt(squaredLength));
    // The light falls with the tilt away from the face and is lowest once the normal's z is 0.75
    // or less. With a z of 0.9 and a shade of 0.5 it is 1 - 0.4 * 0.5 = 0.8.
    AddTriangle(face, color, surface, corners, normal, 1 - Clamp01((1 - std::abs(normal.z)) * 4) * shade);
}

void BlockTriangles::AddTriangle(const BlockFace& face, ColorBytes color, Surface surface, std::array<vec3, 3> corners,
                                 const vec3& normal, float light) {
    // Callers give the same order for both faces, so the face towards +z needs the opposite
    // winding. The normal is passed separately and stays as it is.
    if (face.Sign > 0) std::swap(corners[1], corners[2]);
    const ColorBytes shaded = BlockPainter::Scale(color, light);

    AddFan(3, false);
    for (const vec3& corner : corners) {
        const ColorBytes tint = _shape.IsInGroup()        ? _painter.PieceFaceTint(_shape.Center + corner, light)
                                : surface == Surface::Cut ? shaded
                                                          : EdgeTint(shaded, corner, normal);
        AddVertex(corner, normal, tint, FaceUV(face.Cell, face.Orientation, corner), true, surface);
    }
}

void BlockTriangles::AddPolygon(const BlockFace& face, ColorBytes color, bool preserveColor,
                                std::span<const vec3> corners, const vec3& normal, bool reversed) {
    // The fan starts at the first corner, so the polygon has to be convex.
    AddFan(static_cast<uint32_t>(corners.size()), reversed);
    for (const vec3& corner : corners)
        AddVertex(corner, normal, preserveColor ? color : EdgeTint(color, corner, normal),
                  FaceUV(face.Cell, face.Orientation, corner), face.Cell != WallAtlas::WhiteCell, Surface::Ordinary);
}

void BlockTriangles::FaceQuad(ColorBytes color, const Rect& rect, float z, float sign, const AtlasCell& cell) {
    const vec3 normal(0, 0, sign);
    const bool isTextured = cell != WallAtlas::WhiteCell;
    AddFan(4, sign < 0);
    for (const int corner : {0, 3, 2, 1}) {
        const vec3 point = RectCorner(corner, rect, z);
        // The dark interior of metal keeps its colour, which the tint of a piece would replace.
        const ColorBytes tint =
            isTextured ? EdgeTint(color, point, normal) : _painter.DamageEdgeTint(color, _shape.Center + point, normal);
        AddVertex(point, normal, tint, FaceUV(cell, _shape.FaceUOrientation(sign), point), isTextured,
                  Surface::Ordinary);
    }
}

void BlockTriangles::CutQuad(const std::array<vec3, 4>& corners, const vec3& normal, bool horizontal) {
    // The winding follows the normal, so callers may list the corners in either direction round
    // the quad.
    AddFan(4, glm::dot(glm::cross(corners[1] - corners[0], corners[2] - corners[0]), normal) < 0);
    for (const vec3& corner : corners)
        AddVertex(corner, normal, BlockPainter::White, EndUV(horizontal, corner), true, Surface::Cut);
}

void BlockTriangles::Settle(uint32_t firstVertex, const vec3& pivot, const vec3& place, const quat& rotation) {
    // The settled vertices are one run, from the start of the first call to the end of the last. A
    // vertex that is added between two calls counts as settled too.
    if (_settledEnd == 0) _settledStart = firstVertex;
    _settledEnd = VertexCount();
    for (uint32_t vertex = firstVertex; vertex < _settledEnd; ++vertex) {
        // The stored positions already include the block's centre, so it is taken off together
        // with the pivot before the turn.
        _mesh->positions[vertex] = place + rotation * (_mesh->positions[vertex] - (_shape.Center + pivot));
        _mesh->normals[vertex] = rotation * _mesh->normals[vertex];
    }
}

void BlockTriangles::AddFan(uint32_t count, bool reversed) {
    const uint32_t first = VertexCount();
    std::vector<uint32_t>& triangles = _mesh->submeshes[0];
    // Five corners give the triangles 0-1-2, 0-2-3 and 0-3-4; fewer than three give none.
    for (uint32_t second = first + 1; second + 1 < first + count; ++second) {
        triangles.push_back(first);
        triangles.push_back(reversed ? second + 1 : second);
        triangles.push_back(reversed ? second : second + 1);
    }
}

void BlockTriangles::AddVertex(const vec3& point, const vec3& normal, ColorBytes color, const vec2& uv, bool textured,
                               Surface surface) {
    // The arrays must grow in step, since one index addresses them all.
    _mesh->positions.push_back(_shape.Center + point);
    _mesh->normals.push_back(normal);
    _mesh->colors.push_back(color);
    _mesh->uv.push_back(uv);
    _mesh->uv2.emplace_back(textured ? _shape.Damage : UntexturedMark,
                            surface == Surface::Cut ? (textured ? 1 : 2) : 0);
}

ColorBytes BlockTriangles::EdgeTint(ColorBytes color, const vec3& point, const vec3& normal) const {
    const vec3 position = _shape.Center + point;
    return _shape.IsInGroup() ? _painter.PieceFaceTint(position, 1) : _painter.DamageEdgeTint(color, position, normal);
}

vec2 BlockTriangles::FaceUV(const AtlasCell& cell, float orientation, const vec3& point) const {
    return CellUV(cell, vec2(point.x * orientation, point.y) / vec2(_shape.Half));
}

vec2 BlockTriangles::EndUV(bool horizontal, const vec3& point) const {
    const BlockCells& cells = *_shape.Cells;
    if (horizontal) return CellUV(cells.TopAndBottom, {point.x / _shape.Half.x, point.z / _shape.Half.z});
    // The height is taken from the block's centre without its push, so a push doesn't slide the
    // texture along the side.
    const float height = cells.VerticalBounds.FractionOf(_shape.Block->Center.y + point.y);
    return CellUV(cells.LeftAndRight, {point.z / _shape.Half.z, height * 2 - 1});
}

}  // namespace game
