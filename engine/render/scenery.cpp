/*
 * Bakes mesh renderers into one set of vertices in world space and one list of indices, then draws
 * only the ranges that a camera needs. Merging fills both and notes for each piece its bounds and
 * the ranges of each level. When a renderer is collected, its visible pieces each pick a level,
 * and their ranges are gathered by list and material into a common draw. A component starts the
 * merging for all suitable renderers below it once graphics are open.
 */
#include "engine/render/scenery.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/render/draw_list.h"
#include "engine/render/graphics.h"
#include "engine/scene/scene_object.h"

namespace engine {

void MergedMeshes::Merge(std::span<MeshRenderer* const> renderers) {
    const auto merged = std::make_shared<MergedMeshes>();
    for (MeshRenderer* renderer : renderers) {
        renderer->_merged = merged;
        // Taken before Add, which appends the member that this number refers to.
        renderer->_memberNumber = merged->_members.size();
        merged->Add(*renderer);
    }
}

void MergedMeshes::Add(const MeshRenderer& renderer) {
    // The wind moves vertices beyond their box, by this share of its height at most.
    constexpr float Sway = 0.15f;
    Mesh& mesh = *renderer.GetMesh();
    Member member{&mesh, mesh.GetVersion(), renderer.GetTransform().GetMatrix(), {}};
    for (const MeshPiece& part : mesh.GetPieces()) {
        const mat4 matrix = member.matrix * part.place;
        Piece piece{part.mesh->GetBounds().Transformed(matrix), part.firstSlot, {}};
        // Only pieces with uv2 data get the margin. One that is 10 m high grows by 3 m along each
        // axis, 1.5 m to each side.
        if (!part.mesh->GetData().uv2.empty())
            piece.bounds =
                Bounds::Around(piece.bounds.Center(), piece.bounds.Size() + 2 * Sway * piece.bounds.Size().y);
        // The full mesh has error 0, so there is a level for every tolerance from 0 up.
        piece.levels.push_back(AddLevel(part.mesh->GetData(), matrix, 0));
        for (const MeshLevel& level : part.mesh->GetLevels())
            piece.levels.push_back(AddLevel(level.mesh->GetData(), matrix, level.error * GetLargestScale(matrix)));
        member.pieces.push_back(std::move(piece));
    }
    _members.push_back(std::move(member));
}

MergedMeshes::Level MergedMeshes::AddLevel(const MeshData& data, const mat4& matrix, float error) {
    MeshData& all = _vertices.Edit();
    all.Append(data, matrix);
    Level level{error, {}};
    for (size_t i = 0; i < data.submeshes.size(); ++i) {
        level.submeshes.push_back({0, uint32_t(_indices.size()), uint32_t(all.submeshes[i].size())});
        _indices.insert(_indices.end(), all.submeshes[i].begin(), all.submeshes[i].end());
        // Emptied so that the next mesh finds only its own indices here. If 300 indices were
        // stored before, a submesh with 36 has the range that starts at 300 and counts 36.
        all.submeshes[i].clear();
    }
    return level;
}

bool MergedMeshes::CanDraw(const MeshRenderer& renderer) const {
    const Member& member = _members[renderer._memberNumber];
    const Mesh* mesh = renderer.GetMesh();
    // The vertices were baked with this matrix, so it has to match exactly. A mesh with pieces may
    // stay merged even when the renderer isn't plain.
    return mesh == member.mesh && mesh->GetVersion() == member.meshVersion &&
           renderer.GetTransform().GetMatrix() == member.matrix && (mesh->HasPieces() || renderer.IsPlain());
}

void MergedMeshes::Collect(const MeshRenderer& renderer, DrawList& list) {
    const size_t slots = renderer.GetSharedMaterials().size();
    for (const Piece& piece : _members[renderer._memberNumber].pieces) {
        if (!list.MaySee(piece.bounds)) continue;
        const float tolerance = list.GetTolerance(piece.bounds);
        // Takes the coarsest level whose error is within the tolerance, which needs the errors in
        // rising order. With errors 0, 0.02 and 0.1 and a tolerance of 0.05, the search stops at
        // 0.1 and the step back gives 0.02.
        const Level& level = *(std::ranges::upper_bound(piece.levels, tolerance, {}, &Level::error) - 1);
        const int ring = list.GetRing(piece.bounds);
        for (size_t i = 0; i < level.submeshes.size() && piece.firstSlot + i < slots; ++i)
            if (level.submeshes[i].count > 0 && renderer.GetSharedMaterial(piece.firstSlot + i))
                GetRanges(renderer, piece.firstSlot + i, list)
                    .push_back({ring, level.submeshes[i].first, level.submeshes[i].count});
    }
}

// The first piece with a material adds the draw to the list, and the following ones join it.
std::vector<IndexRange>& MergedMeshes::GetRanges(const MeshRenderer& renderer, size_t slot, DrawList& list) {
    Material* material = renderer.GetSharedMaterial(slot);
    auto choice = std::ranges::find_if(
        _choices, [&](const Choice& one) { return one.list == &list && one.material == material; });
    // Ranges are still pushed after the draw was added, so a selection must not move. Inserting at
    // the end of a deque leaves its elements in place.
    if (choice == _choices.end()) choice = _choices.insert(choice, {&list, material, 0, {&_indices, {}, {}, {}}});
    // The ranges of an earlier round are dropped once, by the first piece of the new round.
    if (choice->round != list.GetRound()) {
        choice->round = list.GetRound();
        choice->selection.ranges.clear();
        list.AddSelection(renderer, slot, _vertices, choice->selection);
    }
    return choice->selection.ranges;
}

REGISTER(Scenery)

// A run without a screen never pays for the merging.
void Scenery::OnStart() {
    Graphics& graphics = Graphics::Current();
    if (graphics.IsOpen()) return Merge();
    WhileAlive(graphics.OnOpened.Subscribe([this] { Merge(); }));
}

void Scenery::Merge() {
    // Keeps the baking to one time, even if the event comes again.
    if (std::exchange(_isMerged, true)) return;
    std::vector<MeshRenderer*> renderers = GetObject().GetComponentsInChildren<MeshRenderer>(Inactive::Include);
    // Add reads the mesh without a check, so renderers without one have to go first.
    std::erase_if(renderers, [](const MeshRenderer* renderer) {
        const Mesh* mesh = renderer->GetMesh();
        return !mesh || !mesh->IsAuthored() || !(mesh->HasPieces() || renderer->IsPlain());
    });
    MergedMeshes::Merge(renderers);
}

}  // namespace engine
