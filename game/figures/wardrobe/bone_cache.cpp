#include "game/figures/wardrobe/bone_cache.h"

#include "engine/animation/cloth.h"
#include "engine/render/skinned_mesh_renderer.h"

namespace game {

// The root and all objects below it, parents before their children.
static std::vector<SceneObject*> ListTree(SceneObject& root) {
    std::vector<SceneObject*> objects;
    const auto visit = [&](const auto& self, SceneObject& object) -> void {
        objects.push_back(&object);
        for (const auto& child : object.GetChildren()) self(self, *child);
    };
    visit(visit, root);
    return objects;
}

void BoneCache::Rebuild(SceneObject& root) {
    _bones.clear();
    for (SceneObject* bone : ListTree(root))
        if (!_bones.Contains(bone->GetName())) _bones[bone->GetName()] = &bone->GetTransform();
}

Transform* BoneCache::Find(const std::string& name) const {
    const Ref<Transform>* bone = _bones.Find(name);
    return bone ? bone->Get() : nullptr;
}

SceneObject& BoneCache::Instantiate(const SceneObject& garment, const Transform& skeleton) {
    SceneObject& instance = SceneObject::Instantiate(garment, *skeleton.GetObject().GetScene());
    instance.GetTransform().SetPositionAndRotation(skeleton.GetPosition(), skeleton.GetRotation());
    instance.GetTransform().SetLocalScale(instance.GetTransform().GetLocalScale() * skeleton.GetScale());
    return instance;
}

SceneObject& BoneCache::FindGarmentRoot(SceneObject& garment, std::span<SkinnedMeshRenderer* const> renderers) {
    if (SceneObject* armature = garment.Find("Armature")) return *armature;
    if (renderers.empty() || renderers.front()->GetBones().empty()) return garment;
    const Transform* rootBone = renderers.front()->GetBones().front().Get();
    SceneObject* parent = rootBone ? rootBone->GetObject().GetParent() : nullptr;
    return parent ? *parent : garment;
}

void BoneCache::AlignBones(SceneObject& garmentRoot) const {
    for (SceneObject* object : ListTree(garmentRoot))
        if (const Transform* bone = Find(object->GetName())) {
            object->GetTransform().SetLocalPosition(bone->GetLocalPosition());
            object->GetTransform().SetLocalRotation(bone->GetLocalRotation());
            object->GetTransform().SetLocalScale(bone->GetLocalScale());
        }
}

void BoneCache::Graft(SceneObject& garmentRoot) {
    for (SceneObject* object : ListTree(garmentRoot)) {
        if (object == &garmentRoot || Find(object->GetName())) continue;
        const Transform* parent = Find(object->GetParent()->GetName());
        if (!parent) continue;
        object->SetParent(&parent->GetObject());
        _bones[object->GetName()] = &object->GetTransform();
    }
}

void BoneCache::Rebind(SkinnedMeshRenderer& renderer, SceneObject& parent) const {
    // A garment without a skeleton of its own has the names of its bones in its mesh alone.
    std::vector<Ref<Transform>> bones = renderer.GetBones();
    std::span<const std::string> names;
    if (renderer.GetMesh()) names = renderer.GetMesh()->GetData().boneNames;
    bones.resize(std::max(bones.size(), names.size()));
    for (size_t i = 0; i < bones.size(); ++i) {
        if (bones[i])
            bones[i] = Find(bones[i]->GetObject().GetName());
        else if (i < names.size())
            bones[i] = Find(names[i]);
    }
    renderer.SetBones(std::move(bones));
    renderer.GetObject().SetParent(&parent);
}

std::vector<std::string> BoneCache::Rebind(Cloth& cloth) const {
    std::vector<std::string> missing;
    for (const Ref<Transform>& root : std::exchange(cloth.rootBones, {})) {
        if (!root) continue;
        if (Transform* bone = Find(root->GetObject().GetName()))
            cloth.rootBones.emplace_back(bone);
        else
            missing.push_back(root->GetObject().GetName());
    }
    cloth.Rebuild();
    return missing;
}

}  // namespace game
