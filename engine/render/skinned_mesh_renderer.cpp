/*
 * Draws a mesh whose vertices follow bones. Bones are found by name at creation, unless they are
 * already given, and are matched to bind poses by index; where one is missing, the renderer's own
 * transform takes its place. Collecting computes a matrix for each bind pose, picks a level of
 * detail and, for pictures, mixes in the blend shapes. The shaped mesh and the reach of each bone
 * are cached by mesh version, and setting a version back to 0 forces them to be made again.
 */
#include "engine/render/skinned_mesh_renderer.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/render/draw_list.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER(SkinnedMeshRenderer)
void SkinnedMeshRenderer::Describe(Fields<SkinnedMeshRenderer>& fields) {
    fields("mesh", &SkinnedMeshRenderer::_mesh);
    fields("bones", &SkinnedMeshRenderer::_bones);
    fields("skeleton", &SkinnedMeshRenderer::_skeleton);
    fields("blendShapes", &SkinnedMeshRenderer::_shapeWeights);
}

void SkinnedMeshRenderer::OnCreate() {
    // Bones that were given win over the skeleton, and the skeleton wins over a search.
    if (!_bones.empty()) return;
    if (_skeleton) return FindBones(*_skeleton);
    FindBonesAbove();
}

void SkinnedMeshRenderer::FindBonesAbove() {
    if (!_mesh || _mesh->GetData().boneNames.empty()) return;
    const std::string& first = _mesh->GetData().boneNames.front();
    // The nearest ancestor that has the first bone below it is taken as the skeleton for all
    // bones. If there is none, the list stays empty and the mesh follows its own transform.
    for (const SceneObject* above = GetObject().GetParent(); above; above = above->GetParent())
        if (above->FindBelow(first)) return FindBones(*above);
}

void SkinnedMeshRenderer::FindBones(const SceneObject& skeleton) {
    _bones.clear();
    if (!_mesh) return;
    for (const std::string& name : _mesh->GetData().boneNames) {
        const SceneObject* bone = skeleton.GetName() == name ? &skeleton : skeleton.FindBelow(name);
        // A bone that isn't found still takes a place, as the indices must match the mesh: if the
        // second of three names is unknown, the third stays at index 2.
        _bones.emplace_back(bone ? &bone->GetTransform() : nullptr);
    }
}

void SkinnedMeshRenderer::SetMesh(Mesh* mesh) {
    _mesh = mesh;
    _shapedVersion = _reachVersion = 0;
}

void SkinnedMeshRenderer::SetBlendShape(size_t index, float weight) {
    // An unchanged weight returns early, which saves mixing the whole mesh again.
    if (!_mesh || index >= _mesh->GetData().blendShapes.size() || GetBlendShape(index) == weight) return;
    if (index >= _shapeWeights.size()) _shapeWeights.resize(index + 1);
    _shapeWeights[index] = weight;
    _shapedVersion = 0;
}

void SkinnedMeshRenderer::SetBlendShape(std::string_view name, float weight) {
    if (!_mesh) return;
    const auto& shapes = _mesh->GetData().blendShapes;
    const auto shape = std::ranges::find(shapes, name, &BlendShape::name);
    if (shape != shapes.end()) SetBlendShape(size_t(shape - shapes.begin()), weight);
}

Mesh& SkinnedMeshRenderer::GetShapedMesh(Mesh& level) {
    // Without any weight the level itself is drawn, and no copy is made.
    if (std::ranges::all_of(_shapeWeights, [](float weight) { return weight == 0; })) return level;
    // The cache holds one level at a time, so asking for another one mixes again.
    if (_shapedLevel == &level && _shapedVersion == level.GetVersion()) return *_shaped;

    if (!_shaped) _shaped = std::make_unique<Mesh>();
    MeshData& data = _shaped->Edit();
    // Starts from the unmoved vertices each time, otherwise the moves would add up from one mix to
    // the next.
    data = level.GetData();
    for (size_t i = 0; i < std::min(_shapeWeights.size(), data.blendShapes.size()); ++i) {
        const BlendShape& shape = data.blendShapes[i];
        // Weights are percentages: at 50, a move of 0.02 adds 0.01.
        const float share = _shapeWeights[i] / 100;
        if (share == 0) continue;
        const auto mix = [&](std::vector<vec3>& list, const std::vector<vec3>& moves) {
            for (size_t v = 0; v < std::min(list.size(), moves.size()); ++v) list[v] += moves[v] * share;
        };
        mix(data.positions, shape.positions);
        mix(data.normals, shape.normals);
    }
    _shapedLevel = &level;
    _shapedVersion = level.GetVersion();
    return *_shaped;
}

// Finds for each bone the box, in the bone's own space, around the vertices it pulls. A vertex
// whose weights add up to 1 lies between the places its bones give it, so the moved boxes together
// hold it. The vertices need no visit when only the pose changes.
void SkinnedMeshRenderer::MeasureReach() const {
    const MeshData& data = _mesh->GetData();
    _reach.assign(data.bindPoses.size(), {});
    for (size_t v = 0; v < std::min(data.positions.size(), data.weights.size()); ++v) {
        for (int i = 0; i < 4; ++i) {
            const size_t bone = data.weights[v].bones[i];
            if (data.weights[v].weights[i] > 0 && bone < _reach.size())
                _reach[bone].Include(vec3(data.bindPoses[bone] * vec4(data.positions[v], 1)));
        }
    }
    _reachVersion = _mesh->GetVersion();
}

Bounds SkinnedMeshRenderer::GetBounds() const {
    Bounds bounds;
    if (_mesh) {
        // Without bind poses the mesh is rigid and moves with its object.
        if (_mesh->GetData().bindPoses.empty()) return _mesh->GetBounds().Transformed(GetTransform().GetMatrix());
        if (_reachVersion != _mesh->GetVersion()) MeasureReach();
        for (size_t i = 0; i < _reach.size(); ++i) {
            const Transform* bone = i < _bones.size() ? _bones[i].Get() : nullptr;
            if (!_reach[i].IsEmpty())
                bounds.Include(_reach[i].Transformed((bone ? *bone : GetTransform()).GetMatrix()));
        }
    }
    // With no mesh or no weighted vertices, the bounds shrink to the object's position instead of
    // staying empty.
    if (bounds.IsEmpty()) bounds.Include(GetTransform().GetPosition());
    return bounds;
}

void SkinnedMeshRenderer::Collect(DrawList& list) {
    if (!_mesh) return;
    const std::vector<mat4>& bindPoses = _mesh->GetData().bindPoses;
    // The list is given the address of this member, so the matrices outlive the call.
    _matrices.resize(bindPoses.size());
    for (size_t i = 0; i < bindPoses.size(); ++i) {
        const Transform* bone = i < _bones.size() ? _bones[i].Get() : nullptr;
        // The bind pose takes a vertex into the bone's space, and the bone's matrix takes it from
        // there into the world. Transposing puts the rows one after another in memory.
        _matrices[i] = glm::transpose((bone ? *bone : GetTransform()).GetMatrix() * bindPoses[i]);
    }
    const mat4& matrix = GetTransform().GetMatrix();
    const Bounds bounds = GetBounds();
    Mesh& level = _mesh->GetLevel(list.GetTolerance(bounds) / GetLargestScale(matrix));
    // Blend shapes move too little to show in a shadow or a silhouette, which is drawn at another level.
    list.Add(*this, list.GetKind() == DrawList::Kind::Picture ? GetShapedMesh(level) : level, matrix, bounds.Center(),
             bindPoses.empty() ? nullptr : &_matrices);
}

}  // namespace engine
