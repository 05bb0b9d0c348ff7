/*
 * Builds the mesh of one column of a block wall. EmitColumn clears the mesh and sends each
 * unbroken block through EmitDisplaced, which sets the members that describe the current block,
 * emits its faces, sides and cut corners, and then corrects the new vertices in two passes:
 * ApplyDamage and Place. The helpers for triangles and texture coordinates read those members, so
 * they work only while a block is being emitted. Points are relative to the block's centre until
 * AddVertex adds it.
 */
#include "game/walls/mesh/block_emitter.h"

#include "game/walls/mesh/wall_atlas.h"

namespace game {

using namespace BlockEdge;

namespace {

constexpr float GroundSink = 0.03f;  // The foot of the wall reaches so far into the ground.
// Stands in uv2.x until ApplyDamage turns it into 0. It spares untextured vertices the damage and
// the whitening.
constexpr float UntexturedMark = -1;
constexpr size_t RoomForNotchedFace = 32;

}  // namespace

BlockEmitter::BlockEmitter(const BlockWall& wall, BlockOutlines& outlines, BreachChips& chips,
                           const WallAtlasConfig& config)
    : _wall(wall),
      _outlines(outlines),
      _chips(chips),
      _config(config),
      _surface(wall, outlines),
      _painter(wall, _surface) {
    _cells.reserve(wall.Blocks().size());
    // The cells are looked up by block index later, so broken blocks get theirs too and the order
    // must be that of the wall's list.
    for (const WallBlock& block : wall.Blocks()) _cells.push_back(PickCells(block));
    _notchedFace.reserve(RoomForNotchedFace);
    _sunkFace.reserve(RoomForNotchedFace);
}

// ---- the atlas

BlockEmitter::Cells BlockEmitter::PickCells(const WallBlock& block) const {
    Cells cells;
    cells.Front = _wall.FaceCell(block, 1);
    cells.Back = _wall.FaceCell(block, -1);
    // Both calls write VerticalBounds, and the second must be the one for left and right: it
    // leaves the height of the whole group or plate, which EndUV needs, where the first leaves
    // just the block's own.
    cells.TopAndBottom = EndAtlasCell(block, true, cells.VerticalBounds);
    cells.LeftAndRight = EndAtlasCell(block, false, cells.VerticalBounds);
    return cells;
}

// The blocks of a piece or plate share one region, so that the texture runs on across their joints.
AtlasCell BlockEmitter::EndAtlasCell(const WallBlock& block, bool horizontal, EdgeSpan& verticalBounds) const {
    const auto heightsOf = [](const WallBlock& of) {
        return EdgeSpan{of.Center.y - of.Size.y / 2, of.Center.y + of.Size.y / 2};
    };
    const auto pick = [&](float width, float height, int32_t seed) {
        return WallAtlas::Pick(block.Material, true, width, height, seed, block.Preset);
    };
    verticalBounds = heightsOf(block);

    if (horizontal) {
        const EdgeSpan group{block.GroupX0, block.GroupX1};
        // A group that is no wider than the block needs no sharing. Otherwise the block takes its
        // part of the group's cell: in a group from 0 to 2 m, a block from 0.5 to 1 m gets the
        // second quarter, so a cell from 0.1 to 0.5 yields 0.2 to 0.3.
        if (group.Length() <= block.Size.x + 1e-4f) return pick(block.Size.x, block.Size.z, block.VisualSeed);
        const AtlasCell cell = pick(group.Length(), block.Size.z, block.VisualSeed);
        return {Lerp(cell.x, cell.z, group.FractionOf(block.LeftEdge())), cell.y,
                Lerp(cell.x, cell.z, group.FractionOf(block.RightEdge())), cell.w};
    }

    int32_t seed = block.VisualSeed;
    if (block.SplitVertically) {
        verticalBounds = {block.GroupY0, block.GroupY1};
    } else if (block.MetalPlateMate != NoBlock) {
        const WallBlock& mate = _wall.Blocks()[block.MetalPlateMate];
        verticalBounds = {std::min(verticalBounds.Low, heightsOf(mate).Low),
                          std::max(verticalBounds.High, heightsOf(mate).High)};
        // Both halves of a plate use the seed of the lower one, as they do the joint height, and
        // so pick the same cell.
        if (mate.Course < block.Course) seed = mate.VisualSeed;
    }
    return pick(block.Size.z, verticalBounds.Length(), seed);
}

// The coordinates run from -1 to 1 across the cell.
vec2 BlockEmitter::CellUV(const AtlasCell& cell, const vec2& normalized) {
    const vec2 low(cell.x, cell.y), high(cell.z, cell.w);
    // For the white cell every point reads the middle. Elsewhere points beyond the block are
    // clamped to the cell, so that they don't show its neighbours in the atlas.
    if (cell == WallAtlas::WhiteCell) return (low + high) / 2.f;
    return low + (high - low) * glm::clamp(normalized / 2.f + 0.5f, 0.f, 1.f);
}

vec2 BlockEmitter::FaceUV(const AtlasCell& cell, float orientation, const vec3& point) const {
    return CellUV(cell, vec2(point.x * orientation, point.y) / vec2(_half));
}

vec2 BlockEmitter::EndUV(bool horizontal, const vec3& point) const {
    const Cells& cells = _cells[_index];
    if (horizontal) return CellUV(cells.TopAndBottom, {point.x / _half.x, point.z / _half.z});
    // The height is measured in the wall and not in the block. With bounds from 1.0 to 1.6 m, a
    // point at 1.3 m lies at 0.5, the middle of the shared cell.
    const float height = cells.VerticalBounds.FractionOf(_block->Center.y + point.y);
    return CellUV(cells.LeftAndRight, {point.z / _half.z, height * 2 - 1});
}

float BlockEmitter::FaceUOrientation(float sign) const {
    // Seen from behind, x runs the other way, so the back is mirrored to read like the front. On
    // metal, u grows with x on both faces.
    return sign > 0 || _block->Material == WallMaterial::Metal ? 1 : -1;
}

// ---- one block from start to finish

void BlockEmitter::EmitColumn(int32_t column, MeshData& mesh) {
    _mesh = &mesh;
    mesh.Clear();
    _surface.Forget();
    for (const int32_t index : _wall.ColumnBlocks(column))
        if (!_wall.IsBroken(index)) EmitDisplaced(index);
}

void BlockEmitter::EmitDisplaced(int32_t index) {
    _index = index;
    _block = &_wall.Blocks()[index];
    _outline = &_outlines[index];
    _textureDamage = _block->DamageFraction();
    _metalMate = _outlines.JoinedMetalMate(*_block);
    // Reset, so that the range of the block before isn't applied to this one.
    _foldingSkinStart = _foldingSkinEnd = 0;
    _painter.Begin(index);

    if (_outline->IsInGroup()) {
        _surface.PreparePieceSurface(_outline->PieceRoot);
    } else if (_block->Material == WallMaterial::Metal) {
        // A plate outside of a group starts with a fresh surface and collects the rims of both its
        // halves, which VertexDamage asks about later.
        _surface.Forget();
        _surface.CollectPieceBreachRim(index);
        if (_metalMate != NoBlock) _surface.CollectPieceBreachRim(_metalMate);
    }

    const size_t firstVertex = VertexCount();
    EmitSealedBlock();
    // ApplyDamage must come before Place, because it measures from the pushed centre, and Place
    // takes the push away and shifts the ends.
    ApplyDamage(firstVertex);
    Place(firstVertex);
}

void BlockEmitter::ApplyDamage(size_t firstVertex) {
    const float whitening = _block->Material == WallMaterial::Metal ? 0 : Clamp01(_config.damageVertexWhitening);
    for (size_t vertex = firstVertex; vertex < VertexCount(); ++vertex) {
        float& damage = _mesh->uv2[vertex].x;
        if (damage == UntexturedMark) {
            damage = 0;
            continue;
        }
        // The folding skin of a grouped block keeps the damage that it was emitted with.
        if (!_outline->IsInGroup() || !IsFoldingSkin(vertex)) damage = VertexDamage(damage, _mesh->positions[vertex]);
        if (whitening > 0 && damage > 0)
            _mesh->colors[vertex] = BlockPainter::Blend(_mesh->colors[vertex], BlockPainter::White, whitening * damage);
    }
}

float BlockEmitter::VertexDamage(float damage, const vec3& position) const {
    if (_outline->IsInGroup()) return _painter.PieceDamage(position);

    const vec2 point = position - _currentCenter;
    if (_block->Material != WallMaterial::Metal) {
        // Away from holes a block has the same damage all over. Beside one, the mask can raise it
        // but not lower it.
        if (!_chips.TouchesHole()) return damage;
        return std::max(damage, _chips.BreachDamageMask(point, _block->Size, _faceRoom.Bounds));
    }

    if (_metalMate != NoBlock) {
        const WallBlock& mate = _wall.Blocks()[_metalMate];
        const float joint = _block->Course < mate.Course ? _half.y : -_half.y;
        // The damage nears the average of both halves towards their joint, so that no step shows
        // there. With 0.6 here and 0.2 in the mate, it falls from 0.6 in the block's middle to 0.4
        // at the joint, where the mate arrives at 0.4 as well.
        damage = Lerp(damage, (damage + mate.DamageFraction()) / 2, 1 - std::abs(point.y - joint) / _half.y);
    }
    // The rim is compared in the wall's coordinates, with x moved as Place will move it.
    const vec2 drawn(_outline->RenderX.At(point.x / _block->Size.x + 0.5f), point.y + _block->Center.y);
    return std::max(damage, _surface.PieceBreachDamage(drawn, false));
}

float BlockEmitter::GroundSinkAt(float heightInBlock) const {
    // Only the lowest 3 cm are pulled down, and less the higher they are: by 0.03 m at the foot,
    // by 0.02 m at a height of 0.01 m, and by nothing from 0.03 m up.
    return _block->IsOnGround() ? Clamp01(1 - heightInBlock / GroundSink) * GroundSink : 0;
}

// A pushed block is drawn where it was built, and only looks darker; just its folding skin keeps the push. Its ends go where
// the column's rough edges put them.
void BlockEmitter::Place(size_t firstVertex) {
    const float bottom = _block->Center.y - _half.y, narrowing = _block->Size.x / _outline->RenderX.Length();
    for (size_t vertex = firstVertex; vertex < VertexCount(); ++vertex) {
        if (IsFoldingSkin(vertex)) continue;
        vec3 &position = _mesh->positions[vertex], &normal = _mesh->normals[vertex];
        // The push goes first, since the bottom and the horizontal fraction below refer to the
        // unpushed centre.
        position -= _block->Offset;
        position.y -= GroundSinkAt(position.y - bottom);
        position.x = _outline->RenderX.At((position.x - _block->Center.x) / _block->Size.x + 0.5f);
        // Squeezing a shape in x tilts its slanted normals further towards x. If a block of 0.5 m
        // is drawn 0.4 m wide, the x part grows by 1.25 before the normal is made a unit again.
        if (normal.x != 0) normal = Normalize(vec3(normal.x * narrowing, normal.y, normal.z));
    }
}

void BlockEmitter::EmitSealedBlock() {
    _currentCenter = _block->Center + _block->Offset;
    _half = _block->Size / 2.f;
    for (const int edge : All) _mates[edge] = _outlines.MateOn(*_block, edge);
    _chips.PrepareBreachChips(_index, _outline->BaseCuts);
    SetUpOutline();
    SetUpFaceRoom();
    // The chips are fitted into the room of the face, so SetUpFaceRoom has to run before this.
    for (const int edge : {Left, Right, Top, Bottom})
        _chips.FitBreachChip(edge, _block->Size, _outline->Cuts, _faceRoom);
    _isNotched = _chips.IsAnyActive() || _faceRoom.Cuts != CornerCuts(0);
    _color = SharedFaceTint();

    // The tint of a whole piece applies to the two faces alone. The flag must be off again before
    // the sides are emitted.
    _emitPieceTint = _outline->IsInGroup();
    EmitFace(-1);
    EmitFace(1);
    _emitPieceTint = false;

    for (const int edge : All) {
        // Inside a piece, the sides between mates are left out. Corner Next(edge) lies between
        // this edge and the next one, so the loop meets each cut corner once.
        if (!_outline->IsInGroup() || _mates[edge] == NoBlock) EmitSealedSide(edge);
        if (_outline->Cuts[Next(edge)] > 0) EmitDiagonalEnd(_outer[edge].End, _outer[Next(edge)].Start);
    }
}

void BlockEmitter::SetUpOutline() {
    const Rect box{-vec2(_half), vec2(_half)};
    // Each edge is shortened at both ends. On a left edge from -0.1 to 0.1, cuts of 0.05 below and
    // 0.02 above leave -0.05 to 0.08.
    for (const int edge : All)
        _outer[edge] = {RectCorner(edge, box, 0) + Direction(edge) * _outline->Cuts[edge],
                        RectCorner(Next(edge), box, 0) - Direction(edge) * _outline->Cuts[Next(edge)]};
}

// A bevel keeps its width along all the mates that it passes.
uint8_t BlockEmitter::SharedOpenEdges() const {
    // Mates above and below share the left and right edges, and mates in the same row share the
    // top and bottom. If such an edge is open on one of them, it counts as open on all.
    uint8_t open = _outline->OpenEdges;
    if (_wall.HasIntact(_block->MetalPlateMate))
        open |= _outlines[_block->MetalPlateMate].OpenEdges & (Bit(Left) | Bit(Right));
    for (int32_t member = _outline->PieceRoot; member != NoBlock; member = _outlines[member].PieceNext) {
        const WallBlock& other = _wall.Blocks()[member];
        if (SameCellRow(*_block, other)) open |= _outlines[member].OpenEdges & (Bit(Top) | Bit(Bottom));
        if (other.LogicalX == _block->LogicalX) open |= _outlines[member].OpenEdges & (Bit(Left) | Bit(Right));
    }
    return open;
}

void BlockEmitter::SetUpFaceRoom() {
    const float scale = _outlines.DamageBevelScale(_outlines.PlateProfileDamage(_index, _textureDamage));
    const float halfWidth = _outline->IsInGroup() ? _outlines[_outline->PieceRoot].PieceMinWidth / 2 : _half.x;
    // No inset takes more than a quarter of the block's smaller extent. In a group the narrowest
    // width of the piece is used, so that the members agree on the limit.
    const float limit = 0.5f * std::min(halfWidth, _half.y);
    const float seam = WallAtlas::SeamDepth() > 0 ? WallAtlas::SeamWidth() : 0;
    float openInset = std::min(limit, scale * std::max(seam, _outlines.BlockBevel(*_block)));
    float closedInset = std::min(limit, scale * seam);
    // Where the face stands out beyond the outline's depth, the inset is at least a quarter of
    // that rise, within the limit: 0.04 m of rise needs 0.01 m. An open edge gets no less than a
    // closed one.
    if (const float rise = _half.z - _outline->HalfDepth; rise > Tolerance) {
        closedInset = std::max(closedInset, std::min(limit, rise / 4));
        openInset = std::max(openInset, closedInset);
    }

    const uint8_t open = SharedOpenEdges();
    vec4 insets(0);
    for (const int edge : All)
        if (_mates[edge] == NoBlock) insets[edge] = open & Bit(edge) ? openInset : closedInset;

    Rect& bounds = _faceRoom.Bounds;
    bounds = {{insets[Left] - _half.x, insets[Bottom] - _half.y}, {_half.x - insets[Right], _half.y - insets[Top]}};
    _faceRoom.Front = _chips.BrickChipCorner(*_block, bounds, 1);
    _faceRoom.Back = _chips.BrickChipCorner(*_block, bounds, -1);
    constexpr float JustUnderHalf = 0.49f;  // The cuts of two corners never meet.
    const float largestCut = JustUnderHalf * std::min(bounds.GetWidth(), bounds.GetHeight());
    for (const int corner : All)
        _faceRoom.Cuts[corner] =
            std::clamp(_outline->Cuts[corner] - insets[corner] - insets[Previous(corner)], 0.f, largestCut);
}

ColorBytes BlockEmitter::SharedFaceTint() const {
    const ColorBytes own = BlockPainter::FaceTint(_wall, *_block);
    if (_outline->IsInGroup() || _metalMate == NoBlock) return own;
    // An even blend gives both halves of a plate the same colour. Pieces are tinted by position
    // instead.
    return BlockPainter::Blend(own, BlockPainter::FaceTint(_wall, _wall.Blocks()[_metalMate]), 0.5f);
}

// ---- triangles

void BlockEmitter::AddVertex(const vec3& point, const vec3& normal, ColorBytes color, const vec2& uv, bool textured,
                             Surface surface) {
    _mesh->positions.push_back(_currentCenter + point);
    _mesh->normals.push_back(normal);
    _mesh->colors.push_back(color);
    _mesh->uv.push_back(uv);
    // uv2.x holds the damage or the mark. uv2.y tells the surface: 0 is ordinary, 1 a textured cut
    // and 2 an untextured one.
    _mesh->uv2.emplace_back(textured ? _textureDamage : UntexturedMark,
                            surface == Surface::Cut ? (textured ? 1 : 2) : 0);
}

void BlockEmitter::AddFan(uint32_t first, uint32_t count, bool reversed) {
    std::vector<uint32_t>& triangles = _mesh->submeshes[0];
    // A fan of 4 from vertex 10 gives 10, 11, 12 and 10, 12, 13; reversed, the last two of each
    // change places. It only writes indices, so callers pass the vertex count before they add the
    // vertices.
    for (uint32_t second = first + 1; second + 1 < first + count; ++second) {
        triangles.push_back(first);
        triangles.push_back(reversed ? second + 1 : second);
        triangles.push_back(reversed ? second : second + 1);
    }
}

ColorBytes BlockEmitter::EdgeTint(ColorBytes color, const vec3& point, const vec3& normal) const {
    const vec3 position = _currentCenter + point;
    return _emitPieceTint ? _painter.PieceFaceTint(position, 1) : _painter.DamageEdgeTint(color, position, normal);
}

// The order of the corners decides which side is the outside. The normal could not: the triangles of a cut corner stand at
// a right angle to the face.
void BlockEmitter::RecessTri(const Face& face, ColorBytes color, Surface surface, const std::array<vec3, 3>& corners,
                             float shade) {
    const vec3 cross = glm::cross(corners[1] - corners[0], corners[2] - corners[0]);
    const float squaredLength = glm::dot(cross, cross);
    // A sliver has no usable normal and covers nothing, so it is dropped before the division.
    if (squaredLength < 1e-12f) return;
    const vec3 normal = cross * (-face.Sign / std::sqrt(squaredLength));
    // A part that lies flat in the face keeps its full light, and a slope darkens quickly: at a
    // normal.z of 0.9 it loses 0.4 of the shade, and from 0.75 down all of it.
    AddTriangle(face, color, surface, corners, normal, 1 - Clamp01((1 - std::abs(normal.z)) * 4) * shade);
}

void BlockEmitter::AddTriangle(const Face& face, ColorBytes color, Surface surface, std::array<vec3, 3> corners,
                               const vec3& normal, float light) {
    // After this swap, the triangles of both faces run the same way round their normals, and the
    // fan needs no reversal.
    if (face.Sign > 0) std::swap(corners[1], corners[2]);
    const ColorBytes shaded = BlockPainter::Scale(color, light);

    AddFan(VertexCount(), 3, false);
    for (const vec3& corner : corners) {
        const ColorBytes tint = _emitPieceTint            ? _painter.PieceFaceTint(_currentCenter + corner, light)
                                : surface == Surface::Cut ? shaded
                                                          : EdgeTint(shaded, corner, normal);
        AddVertex(corner, normal, tint, FaceUV(face.Cell, face.Orientation, corner), true, surface);
    }
}

void BlockEmitter::FaceQuad(ColorBytes color, const Rect& rect, float z, float sign, const AtlasCell& cell) {
    const vec3 normal(0, 0, sign);
    const bool isTextured = cell != WallAtlas::WhiteCell;
    // The corners are listed counterclockwise as seen from the front, so the back has to be
    // reversed.
    AddFan(VertexCount(), 4, sign < 0);
    for (const int corner : {0, 3, 2, 1}) {
        const vec3 point = RectCorner(corner, rect, z);
        // The dark interior of metal keeps its colour, which the tint of a piece would replace.
        const ColorBytes tint = isTextured ? EdgeTint(color, point, normal)
                                           : _painter.DamageEdgeTint(color, _currentCenter + point, normal);
        AddVertex(point, normal, tint, FaceUV(cell, FaceUOrientation(sign), point), isTextured, Surface::Ordinary);
    }
}

void BlockEmitter::CutQuad(const std::array<vec3, 4>& corners, const vec3& normal, bool horizontal) {
    // The direction is worked out from the normal, so the corners may go round the quad either
    // way, but they must be in order round it.
    AddFan(VertexCount(), 4, glm::dot(glm::cross(corners[1] - corners[0], corners[2] - corners[0]), normal) < 0);
    for (const vec3& corner : corners)
        AddVertex(corner, normal, BlockPainter::White, EndUV(horizontal, corner), true, Surface::Cut);
}

}  // namespace game
