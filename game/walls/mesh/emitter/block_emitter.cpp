/*
 * Turns the intact blocks of one column into mesh vertices. For each block the shaper fills
 * _shape, the painter and surface are made ready, and the faces and sides then append triangles at
 * the block's pushed position. Two passes over the new vertices follow: ApplyDamage leaves the
 * final damage in uv2.x, and Place moves the vertices to where they are drawn. Damage has to come
 * first, because it measures positions from the pushed centre, which Place takes away.
 */
#include "game/walls/mesh/emitter/block_emitter.h"

#include "game/walls/mesh/wall_atlas_config.h"

namespace game {

// Members are built in the order in which the class declares them, so a part may use only what is
// declared above it. _shape is overwritten in place for each block, which keeps the reference held
// by BlockFaces valid.
BlockEmitter::BlockEmitter(const BlockWall& wall, BlockOutlines& outlines, BreachChips& chips,
                           const WallAtlasConfig& config)
    : _wall(wall),
      _config(config),
      _shaper(wall, outlines, chips),
      _surface(wall, outlines),
      _painter(wall, _surface),
      _triangles(_shape, _painter),
      _wounds(_shape, _triangles, wall.GetTransform()),
      _faces(_shape, _triangles, _wounds, config),
      _sides(_shape, outlines, _triangles) {}

void BlockEmitter::EmitColumn(int32_t column, MeshData& mesh) {
    mesh.Clear();
    _surface.Forget();
    for (const int32_t index : _wall.ColumnBlocks(column))
        if (!_wall.IsBroken(index)) EmitDisplaced(index, mesh);
}

void BlockEmitter::EmitDisplaced(int32_t index, MeshData& mesh) {
    _shape = _shaper.Shape(index);
    _painter.Begin(index);
    PrepareSurface();

    const size_t firstVertex = mesh.positions.size();
    _triangles.Begin(mesh);
    _faces.EmitFace(-1);
    _faces.EmitFace(1);
    _sides.EmitSides();
    ApplyDamage(firstVertex, mesh);
    Place(firstVertex, mesh);
}

void BlockEmitter::PrepareSurface() {
    if (_shape.IsInGroup()) return _surface.PreparePieceSurface(_shape.Outline->PieceRoot);
    if (_shape.Block->Material != WallMaterial::Metal) return;
    // Drops the rims gathered for an earlier block. The joined mate's rim is added too, so that
    // damage near a hole runs on across the joint.
    _surface.Forget();
    _surface.CollectPieceBreachRim(_shape.Index);
    if (_shape.MetalMate != NoBlock) _surface.CollectPieceBreachRim(_shape.MetalMate);
}

void BlockEmitter::ApplyDamage(size_t firstVertex, MeshData& mesh) const {
    const float whitening = _shape.Block->Material == WallMaterial::Metal ? 0 : Clamp01(_config.damageVertexWhitening);
    for (size_t vertex = firstVertex; vertex < mesh.positions.size(); ++vertex) {
        float& damage = mesh.uv2[vertex].x;
        // Until this pass, uv2.x may hold a mark instead of a damage. It becomes 0 here, and the
        // vertex is not whitened.
        if (damage == BlockTriangles::UntexturedMark) {
            damage = 0;
            continue;
        }
        if (!_shape.IsInGroup() || !_triangles.IsSettled(vertex)) damage = VertexDamage(damage, mesh.positions[vertex]);
        if (whitening > 0 && damage > 0)
            mesh.colors[vertex] = BlockPainter::Blend(mesh.colors[vertex], BlockPainter::White, whitening * damage);
    }
}

float BlockEmitter::VertexDamage(float damage, const vec3& position) const {
    if (_shape.IsInGroup()) return _painter.PieceDamage(position);

    const vec2 point = position - _shape.Center;
    if (_shape.Block->Material != WallMaterial::Metal) {
        if (!_shape.Chips->TouchesHole()) return damage;
        return std::max(damage, _shape.Chips->BreachDamageMask(point, _shape.Block->Size, _shape.FaceRoom.Bounds));
    }

    if (_shape.MetalMate != NoBlock) {
        const WallBlock& mate = _wall.Blocks()[_shape.MetalMate];
        const float joint = _shape.Block->Course < mate.Course ? _shape.Half.y : -_shape.Half.y;
        // The weight is 1 at the joint and falls to 0 at the block's middle: a damage of 0.2
        // beside a mate at 0.6 becomes 0.4 at the joint.
        damage = Lerp(damage, (damage + mate.DamageFraction()) / 2, 1 - std::abs(point.y - joint) / _shape.Half.y);
    }
    const vec2 drawn(_shape.Outline->RenderX.At(point.x / _shape.Block->Size.x + 0.5f),
                     point.y + _shape.Block->Center.y);
    return std::max(damage, _surface.PieceBreachDamage(drawn, false));
}

// A pushed block is drawn where it was built, and only looks darker; just its folding skin keeps the push. Its ends go where
// the column's rough edges put them.
void BlockEmitter::Place(size_t firstVertex, MeshData& mesh) const {
    const float bottom = _shape.Block->Center.y - _shape.Half.y,
                narrowing = _shape.Block->Size.x / _shape.Outline->RenderX.Length();
    for (size_t vertex = firstVertex; vertex < mesh.positions.size(); ++vertex) {
        if (_triangles.IsSettled(vertex)) continue;
        vec3 &position = mesh.positions[vertex], &normal = mesh.normals[vertex];
        // The push comes off first, since both the sinking and RenderX are measured from the built
        // position.
        position -= _shape.Block->Offset;
        position.y -= _shape.GroundSinkAt(position.y - bottom);
        position.x = _shape.Outline->RenderX.At((position.x - _shape.Block->Center.x) / _shape.Block->Size.x + 0.5f);
        // Squeezing x tilts normals the other way: a block 0.5 wide that is drawn 0.4 wide has
        // normal.x multiplied by 1.25 before normalizing.
        if (normal.x != 0) normal = Normalize(vec3(normal.x * narrowing, normal.y, normal.z));
    }
}

}  // namespace game
