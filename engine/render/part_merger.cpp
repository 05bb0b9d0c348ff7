/*
 * Shortens a draw list by letting one draw stand for several, in three ways. Merge joins parts
 * that share a matrix or bones and caches the result across frames, while the two Join methods
 * rebuild their meshes each time from a pool. All of them rewrite the first draw of a group and
 * remove the others from the list. EndFrame hands the pool back and ages the cache, so it must
 * come after the frame's draws are done with their meshes.
 */
#include "engine/render/part_merger.h"

#include <algorithm>

namespace engine {

namespace {

// A mesh that the game builds may change in every frame, and would have to be merged anew each time.
bool IsPart(const Gpu::Draw& draw) { return !draw.selection && (draw.bones || draw.mesh->IsAuthored()); }

// Bones are compared by value, and the matrices are then ignored. A draw with bones never matches
// one without.
bool MoveAlike(const Gpu::Draw& a, const Gpu::Draw& b) {
    if (a.bones && b.bones) return *a.bones == *b.bones;
    return !a.bones && !b.bones && *a.matrix == *b.matrix;
}

bool AreSame(const ShaderValues* a, const ShaderValues* b) { return a && b ? a->HasSameValues(*b) : a == b; }

bool LookAlike(const Gpu::Draw& a, const Gpu::Draw& b) {
    return a.material == b.material && AreSame(a.slotValues, b.slotValues) &&
           AreSame(a.rendererValues, b.rendererValues);
}

// Leaves out whatever IsPart accepts, so a draw is never a candidate for both Merge and
// JoinNeighbours.
bool IsSmallAndChanging(const Gpu::Draw& draw) {
    constexpr size_t MostVertices = 1000;
    return !draw.selection && !IsPart(draw) && draw.mesh->GetData().positions.size() <= MostVertices;
}

bool IsSmallThing(const Gpu::Draw& draw) {
    constexpr size_t MostVertices = 400;
    const MeshData& data = draw.mesh->GetData();
    // A single submesh is required because JoinSmallThings appends the whole mesh and doesn't look
    // at draw.submesh.
    return !draw.bones && draw.mesh->IsAuthored() && data.submeshes.size() == 1 &&
           data.positions.size() <= MostVertices;
}

// If only one of two joined meshes had colours, say, the list would be shorter than the positions,
// and later vertices would get the wrong entries.
bool HaveSameLists(const MeshData& a, const MeshData& b) {
    return a.normals.empty() == b.normals.empty() && a.uv.empty() == b.uv.empty() && a.uv2.empty() == b.uv2.empty() &&
           a.colors.empty() == b.colors.empty();
}

// Unlike MeshData::Append, it leaves the normals as long as they are, because particles make use of that.
void Join(MeshData& all, const Gpu::Draw& draw) {
    const MeshData& data = draw.mesh->GetData();
    // Must run before the positions are added, as their old count is the offset: after 4 vertices,
    // corner 2 becomes 6.
    for (const uint32_t corner : data.submeshes[draw.submesh])
        all.submeshes[0].push_back(corner + uint32_t(all.positions.size()));
    const auto add = [](auto& list, const auto& more) { list.insert(list.end(), more.begin(), more.end()); };
    add(all.positions, data.positions);
    add(all.normals, data.normals);
    add(all.uv, data.uv);
    add(all.uv2, data.uv2);
    add(all.colors, data.colors);
}

}  // namespace

void PartMerger::JoinNeighbours(std::vector<DrawList::Item>& items) {
    for (auto first = items.begin(); first != items.end(); ++first) {
        Gpu::Draw& draw = first->draw;
        if (!IsSmallAndChanging(draw)) continue;
        // Stops at the first draw that doesn't fit, even if later ones would, since joining across
        // it would change the drawing order.
        const auto end = std::find_if_not(first + 1, items.end(), [&](const DrawList::Item& next) {
            return IsSmallAndChanging(next.draw) && LookAlike(draw, next.draw) && MoveAlike(draw, next.draw) &&
                   HaveSameLists(draw.mesh->GetData(), next.draw.mesh->GetData());
        });
        if (end == first + 1) continue;
        Mesh& joined = TakeEmptyMesh();
        for (auto item = first; item != end; ++item) Join(joined.Edit(), item->draw);
        draw.mesh = &joined;
        draw.submesh = 0;
        items.erase(first + 1, end);
    }
}

void PartMerger::JoinSmallThings(std::vector<DrawList::Item>& items) {
    // Static because the draws keep a pointer to it after this method returns. The matrices are
    // already applied to the joined vertices.
    static constexpr mat4 InPlace(1);
    for (auto first = items.begin(); first != items.end(); ++first) {
        Gpu::Draw& draw = first->draw;
        const auto belongs = [&](const DrawList::Item& item) {
            return LookAlike(draw, item.draw) && IsSmallThing(item.draw);
        };
        if (!IsSmallThing(draw) || std::none_of(first + 1, items.end(), belongs)) continue;
        Mesh& joined = TakeEmptyMesh();
        for (auto item = first; item != items.end(); ++item)
            if (belongs(*item)) joined.Edit().Append(item->draw.mesh->GetData(), *item->draw.matrix);
        items.erase(std::remove_if(first + 1, items.end(), belongs), items.end());
        draw.mesh = &joined;
        draw.matrix = &InPlace;
    }
}

// The pool is a deque, so adding a mesh at its end leaves the addresses that earlier draws hold
// valid.
Mesh& PartMerger::TakeEmptyMesh() {
    if (_joinedInUse == _joined.size()) _joined.emplace_back();
    Mesh& mesh = _joined[_joinedInUse++];
    mesh.Edit().Clear();
    return mesh;
}

void PartMerger::Merge(std::vector<DrawList::Item>& items, Look look) {
    for (size_t i = 0; i < items.size(); ++i) {
        Gpu::Draw& first = items[i].draw;
        if (!IsPart(first)) continue;
        const auto belongs = [&](const Gpu::Draw& other) {
            // Even when looks are ignored, the faces setting must match, because the merged draw
            // uses the first one's material.
            const bool fits =
                look == Look::Counts ? LookAlike(first, other) : first.material->faces == other.material->faces;
            return fits && IsPart(other) && MoveAlike(first, other);
        };
        const auto take = [this](const Gpu::Draw& draw) {
            _parts.push_back({draw.mesh, draw.mesh->GetVersion(), draw.submesh});
        };
        _parts.clear();
        take(first);
        // Closes the gaps in place and keeps the order. From A, B, A2, C, where A2 belongs to A,
        // it leaves A, B, C. `kept` never passes `other`, so no unread item is overwritten.
        size_t kept = i + 1;
        for (size_t other = i + 1; other < items.size(); ++other) {
            if (belongs(items[other].draw))
                take(items[other].draw);
            else
                items[kept++] = items[other];
        }
        items.resize(kept);
        if (_parts.size() == 1) continue;
        first.mesh = &GetWhole();
        first.submesh = 0;
    }
}

// The parts are compared in order and with their versions, so an edited mesh gets a new whole, and
// the old one is left to age.
Mesh& PartMerger::GetWhole() {
    auto whole = std::ranges::find(_wholes, _parts, &Whole::parts);
    if (whole == _wholes.end()) {
        MeshData all;
        for (const Part& part : _parts) {
            MeshData data = part.mesh->GetData();
            // Narrows the copy to the submesh being drawn, so that the others don't appear in the
            // whole. All vertices stay, which keeps the indices valid.
            data.submeshes = {data.submeshes[part.submesh]};
            all.Append(data, mat4(1));
        }
        whole = _wholes.insert(whole, {_parts, std::make_unique<Mesh>(std::move(all))});
    }
    whole->idleFrames = 0;
    return *whole->mesh;
}

void PartMerger::EndFrame() {
    constexpr int KeptFrames = 600;  // A duel goes back and forth between its two views.
    constexpr size_t MostKept = 64;
    // A whole drawn in this frame has a count of 1 after the increment, so a limit of 1 keeps just
    // those. Otherwise a whole goes after 600 frames without use.
    const int limit = _wholes.size() > MostKept ? 1 : KeptFrames;
    _joinedInUse = 0;
    for (Whole& whole : _wholes) ++whole.idleFrames;
    std::erase_if(_wholes, [=](const Whole& whole) { return whole.idleFrames > limit; });
}

}  // namespace engine
