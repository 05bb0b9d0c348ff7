/*
 * Animates one block by rewriting the vertex positions of the wall's meshes. Start keeps a copy of
 * the positions and marks the vertices of the block, and repeated calls of Advance derive the
 * current shape from that copy until the time is up.
 */
#include "game/screens/wall/preview/block_settling.h"

#include "engine/base/clock.h"
#include "engine/space/math.h"

namespace game {

namespace {

// Whether a triangle with this centre and normal belongs to the block in the slot. The faces of its neighbours lie on
// the slot's border and look into it.
bool BelongsToSlot(const Rect& slot, vec2 center, const vec3& normal) {
    constexpr float Tolerance = 0.0001f;  // metres
    if (!slot.Contains(center)) return false;
    // On the left or lower border, a face that looks right or up belongs to a neighbour. The
    // block's own face there looks outwards and is kept.
    for (const int axis : {0, 1}) {
        if (std::abs(center[axis] - slot.min[axis]) < Tolerance && normal[axis] > 0) return false;
        if (std::abs(center[axis] - slot.max[axis]) < Tolerance && normal[axis] < 0) return false;
    }
    return true;
}

}  // namespace

void BlockSettling::Start(const std::vector<Mesh*>& wall, const Rect& slot) {
    // Earlier meshes get their full height back before the new ones are read. Otherwise a mesh
    // that is still settling would pass on its squashed positions as the original.
    for (const SettlingMesh& earlier : std::exchange(_meshes, {})) earlier.mesh->Edit().positions = earlier.original;
    _center = slot.GetCenter().y;
    _start = Clock::Current().GetUnscaledTime();
    for (Mesh* mesh : wall) {
        const MeshData& data = mesh->GetData();
        std::vector<bool> selected(data.positions.size());
        const std::vector<uint32_t>& indices = data.submeshes[0];
        for (size_t i = 0; i + 2 < indices.size(); i += 3) {
            const uint32_t a = indices[i], b = indices[i + 1], c = indices[i + 2];
            const vec2 center = (data.positions[a] + data.positions[b] + data.positions[c]) / 3.f;
            // The normal of the first vertex stands for the whole triangle.
            if (BelongsToSlot(slot, center, data.normals[a])) selected[a] = selected[b] = selected[c] = true;
        }
        _meshes.push_back({mesh, data.positions, std::move(selected)});
    }
}

bool BlockSettling::Advance() {
    constexpr float SettleSeconds = 0.24f, Squash = 0.04f;
    if (_meshes.empty()) return false;
    const float left = 1 - Clamp01(float(Clock::Current().GetUnscaledTime() - _start) / SettleSeconds);
    for (const SettlingMesh& settling : _meshes) {
        std::vector<vec3>& positions = settling.mesh->Edit().positions;
        // Starting from the original keeps the squash from adding up over the frames. A vertex 1
        // above the centre is lowered by 0.04 at first and by 0.01 at half time.
        positions = settling.original;
        for (size_t i = 0; i < positions.size(); ++i)
            if (settling.selected[i]) positions[i].y -= Squash * left * left * (positions[i].y - _center);
    }
    // Here the positions equal the original exactly. This call still returns true, so that the
    // final shape counts as a change.
    if (left == 0) Stop();
    return true;
}

}  // namespace game
