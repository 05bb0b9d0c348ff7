/*
 * Binds a garment's skinned meshes to the bones of a figure by name, after hanging the garment's
 * extra bones onto that figure.
 */
#include "game/units/wardrobe/advanced_bone_stitcher.h"

#include "engine/base/register.h"
#include "engine/render/skinned_mesh_renderer.h"
#include "engine/scene/scene_object.h"

namespace game {

REGISTER(AdvancedBoneStitcher)
void AdvancedBoneStitcher::Describe(Fields<AdvancedBoneStitcher>& fields) {
    fields("characterRoot", &AdvancedBoneStitcher::characterRoot);
}

std::vector<Ref<SceneObject>> AdvancedBoneStitcher::AttachEquipment(SceneObject& garment) const {
    const SceneObject& figure = characterRoot ? characterRoot->GetObject() : GetObject();
    std::vector<Ref<SceneObject>> moved;
    const auto findBone = [&](const SceneObject& namesake) {
        SceneObject* bone = figure.FindBelow(namesake.GetName());
        // The garment may already be below the figure, where its own bones must not count as
        // matches.
        return bone && !bone->IsBelow(garment) ? bone : nullptr;
    };
    const auto moveBones = [&](const auto& self, const SceneObject& parent) -> void {
        std::vector<SceneObject*> children;
        // A copy, because SetParent changes the list of children.
        for (const auto& child : parent.GetChildren()) children.push_back(child.get());
        SceneObject* bone = findBone(parent);
        for (SceneObject* child : children) {
            if (!bone || findBone(*child)) {
                self(self, *child);
            } else {
                // The child takes its whole branch along, so there is no need to go deeper.
                child->SetParent(bone, Keep::Local);
                moved.emplace_back(child);
            }
        }
    };
    moveBones(moveBones, garment);
    // Comes after the move, so that the extra bones are found below the figure too.
    for (auto* renderer : garment.GetComponentsInChildren<SkinnedMeshRenderer>(Inactive::Include))
        renderer->FindBones(figure);
    return moved;
}

}  // namespace game
