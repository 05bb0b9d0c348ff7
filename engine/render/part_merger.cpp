#include "engine/render/part_merger.h"

#include <algorithm>

namespace engine {

namespace {

// A mesh that the game builds may change in every frame, and would have to be merged anew each time.
bool IsPart(const Gpu::Draw& draw) { return !draw.selection && (draw.bones || draw.mesh->IsAuthored()); }

bool MoveAlike(const Gpu::Draw& a, const Gpu::Draw& b) {
    if (a.bones && b.bones) return *a.bones == *b.bones;
    return !a.bones && !b.bones && *a.matrix == *b.matrix;
}

bool AreSame(const ShaderValues* a, const ShaderValues* b) { return a && b ? a->HasSameValues(*b) : a == b; }

bool LookAlike(const Gpu::Draw& a, const Gpu::Draw& b) {
    return a.material == b.material && AreSame(a.slotValues, b.slotValues) &&
           AreSame(a.rendererValues, b.rendererValues);
}

}  // namespace

void PartMerger::Merge(std::vector<DrawList::Item>& items, Look look) {
    for (size_t i = 0; i < items.size(); ++i) {
        Gpu::Draw& first = items[i].draw;
        if (!IsPart(first)) continue;
        const auto belongs = [&](const Gpu::Draw& other) {
            const bool fits =
                look == Look::Counts ? LookAlike(first, other) : first.material->faces == other.material->faces;
            return fits && IsPart(other) && MoveAlike(first, other);
        };
        const auto take = [this](const Gpu::Draw& draw) {
            _parts.push_back({draw.mesh, draw.mesh->GetVersion(), draw.submesh});
        };
        _parts.clear();
        take(first);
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

Mesh& PartMerger::GetWhole() {
    auto whole = std::ranges::find(_wholes, _parts, &Whole::parts);
    if (whole == _wholes.end()) {
        MeshData all;
        for (const Part& part : _parts) {
            MeshData data = part.mesh->GetData();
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
    const int limit = _wholes.size() > MostKept ? 1 : KeptFrames;
    for (Whole& whole : _wholes) ++whole.idleFrames;
    std::erase_if(_wholes, [=](const Whole& whole) { return whole.idleFrames > limit; });
}

}  // namespace engine
