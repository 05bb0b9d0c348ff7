/*
 * Turns a wall's blocks into mesh data, column by column. PrepareRenderBounds updates the outlines
 * of dirty columns, and RebuildMerged or RebuildColumn then has the emitter produce triangles, so
 * preparing comes first. RebuildMerged reads the dirty marks again, so they must last until it is
 * done. It keeps the vertices of each column and can therefore move clean columns without emitting
 * them anew.
 */
#include "game/walls/mesh/wall_mesher.h"

#include "game/walls/mesh/wall_atlas.h"

namespace game {

using namespace BlockEdge;

namespace {

// An intact block has about 100 vertices. A column that is shot to pieces stays below this average too.
constexpr size_t VerticesPerBlock = 256, IndicesPerBlock = 320;

// Reserve, Truncate and Append all go through this list. A vertex stream left out here would get
// out of step with the positions.
void ForEachStream(MeshData& target, const MeshData& source, auto action) {
    action(target.positions, source.positions);
    action(target.normals, source.normals);
    action(target.uv, source.uv);
    action(target.uv2, source.uv2);
    action(target.colors, source.colors);
}

void Reserve(MeshData& mesh, size_t blocks) {
    ForEachStream(mesh, mesh, [&](auto& stream, const auto&) { stream.reserve(blocks * VerticesPerBlock); });
    mesh.submeshes[0].reserve(blocks * IndicesPerBlock);
}

void Truncate(MeshData& mesh, size_t vertices, size_t indices) {
    ForEachStream(mesh, mesh, [&](auto& stream, const auto&) { stream.resize(vertices); });
    mesh.submeshes[0].resize(indices);
}

void Append(MeshData& merged, const MeshData& column) {
    // Must be read before the streams grow. A column's indices count from 0, so after 300 merged
    // vertices its index 5 becomes 305.
    const auto firstVertex = static_cast<uint32_t>(merged.positions.size());
    ForEachStream(merged, column,
                  [](auto& stream, const auto& more) { stream.insert(stream.end(), more.begin(), more.end()); });
    std::vector<uint32_t>& indices = merged.submeshes[0];
    const auto added = indices.insert(indices.end(), column.submeshes[0].begin(), column.submeshes[0].end());
    for (uint32_t& index : std::span(added, indices.end())) index += firstVertex;
}

}  // namespace

// Members are initialised in the order of their declaration in the header. It must stay as it is,
// because the chips are given the outlines, and the emitter both.
WallMesher::WallMesher(BlockWall& wall)
    : _wall(wall),
      _config(WallAtlas::Config()),
      _outlines(wall, _config),
      _chips(wall, _outlines, _config),
      _emitter(wall, _outlines, _chips, _config) {
    _changedColumns.reserve(wall.Layout().Columns.size());
}

void WallMesher::PrepareRenderBounds() {
    // The columns that are marked on the way only need new triangles: no outline depends on another outline.
    _changedColumns.clear();
    for (int32_t column = 0; column < std::ssize(_wall.Layout().Columns); ++column)
        if (_wall.IsDirty(column)) _changedColumns.push_back(column);

    for (const int32_t column : _changedColumns) {
        _outlines.PreparePieceGroups(column);
        for (const int32_t index : _wall.ColumnBlocks(column))
            if (!_wall.IsBroken(index)) PrepareOutline(index);
    }
}

// The steps build on each other: open edges decide whether there are base cuts, these go into the
// chips, and the chips can deepen the final cuts.
void WallMesher::PrepareOutline(int32_t index) {
    BlockOutline& outline = _outlines[index];
    outline.OpenEdges = _outlines.FindOpenEdges(index);
    outline.BaseCuts = outline.OpenEdges ? _outlines.CalculateCornerCuts(index, _wall.Blocks()[index].DamageFraction())
                                         : CornerCuts(0);

    // Prepares the chips of this block, which the next statement reads by edge, so no other block
    // may come between them.
    _chips.PrepareBreachChips(index, outline.BaseCuts);
    const CornerCuts forced{_chips[Left].LowerCut, _chips[Left].UpperCut, _chips[Right].UpperCut,
                            _chips[Right].LowerCut};
    // Each corner takes the larger cut: 0.02 from the outline and 0.05 from a chip give 0.05.
    const CornerCuts cuts = glm::max(outline.BaseCuts, forced);
    const float halfDepth = RenderHalfDepth(index);

    // Compares with the values of the last run, so it must come before they are overwritten.
    // Changes within Tolerance are stored without marking the neighbours.
    if (CutsDiffer(cuts, outline.Cuts) || std::abs(halfDepth - outline.HalfDepth) > Tolerance)
        _wall.MarkRenderContactsDirty(index);
    outline.Cuts = cuts;
    outline.HalfDepth = halfDepth;
}

float WallMesher::RenderHalfDepth(int32_t index) const {
    // The rise is the step from the block's sides out to its faces.
    constexpr float ShareOfChip = 0.45f, HighestRiseForChip = 0.012f;
    constexpr float LargestShareOfThickness = 0.35f, LargestShareOfCourse = 0.24f;
    const WallBlock& block = _wall.Blocks()[index];
    const float seam = WallAtlas::SeamWidth() > 0 ? WallAtlas::SeamDepth() : 0;
    float rise = _outlines.DamageBevelScale(_outlines.PlateProfileDamage(index, block.DamageFraction())) *
                 std::max(seam, _outlines.BlockBevel(block) / 2);
    if (rise <= Tolerance) {
        // A brick without bevels still needs some depth for a knocked-off corner.
        const Rect face{vec2(block.Size) / -2.f, vec2(block.Size) / 2.f};
        CornerChip chip = _chips.BrickChipCorner(block, face, 1);
        if (chip.Corner == CornerChip::NoCorner) chip = _chips.BrickChipCorner(block, face, -1);
        // A chip of 0.02 by 0.03 gives a rise of 0.009; one of 0.04 by 0.04 would give 0.018 and
        // is held at 0.012.
        if (chip.Corner != CornerChip::NoCorner)
            rise = std::min(ShareOfChip * std::min(chip.Size.x, chip.Size.y), HighestRiseForChip);
    }
    // The limits keep the sides from vanishing, as at least 0.15 of the thickness remains on
    // either half. With thickness and course height both 0.1, a rise of 0.03 is cut to 0.024,
    // which leaves 0.026.
    return block.Size.z / 2 - std::min({rise, block.Size.z * LargestShareOfThickness,
                                        _wall.Layout().CourseHeight() * LargestShareOfCourse});
}

void WallMesher::RebuildColumn(int32_t column, Mesh& mesh) { _emitter.EmitColumn(column, mesh.Edit()); }

void WallMesher::RebuildMerged(Mesh& mesh) {
    MeshData& merged = mesh.Edit();
    // On this first call all columns must be dirty, since a clean one would be appended from its
    // empty copy.
    if (_columns.empty()) ReserveMerged(merged);

    // The columns before the first dirty one stay where they are.
    int32_t column = 0;
    size_t vertices = 0, indices = 0;
    for (; column < std::ssize(_columns) && !_wall.IsDirty(column); ++column) {
        vertices += _columns[column].positions.size();
        indices += _columns[column].submeshes[0].size();
    }
    // If only column 2 is dirty, columns 0 and 1 stay, 2 is emitted, and those after it are
    // appended from their copies, because their vertices may have moved. With no dirty column
    // nothing is cut off.
    Truncate(merged, vertices, indices);
    for (; column < std::ssize(_columns); ++column) {
        if (_wall.IsDirty(column)) _emitter.EmitColumn(column, _columns[column]);
        Append(merged, _columns[column]);
    }
}

void WallMesher::ReserveMerged(MeshData& merged) {
    // Comes first because RebuildMerged loops over this list and takes an empty one for the first
    // call.
    _columns.resize(_wall.Layout().Columns.size());
    for (int32_t column = 0; column < std::ssize(_columns); ++column)
        Reserve(_columns[column], _wall.ColumnBlocks(column).size());
    Reserve(merged, _wall.Blocks().size());
}

}  // namespace game
