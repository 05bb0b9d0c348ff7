#pragma once
#include <span>
#include <string>
#include <vector>

#include "engine/base/map.h"
#include "engine/scene/scene_object.h"
#include "game/names.h"

namespace engine {
class Cloth;
class SkinnedMeshRenderer;
}  // namespace engine

namespace game {

// The bones of a character by name, and the steps that stitch a garment with a skeleton of its own onto them.
class BoneCache {
public:
    // Takes the root and all objects below it. Of several with one name the first one counts.
    void Rebuild(SceneObject& root);
    // A new garment at the place of the character's skeleton. The caller destroys what is left of it afterwards.
    static SceneObject& Instantiate(const SceneObject& garment, const Transform& skeleton);

    // The child "Armature", or else the parent of the first mesh's root bone, or else the garment itself.
    static SceneObject& FindGarmentRoot(SceneObject& garment, std::span<SkinnedMeshRenderer* const> renderers);
    // Poses the bones of the garment as the character's bones of the same names.
    void AlignBones(SceneObject& garmentRoot) const;
    // Moves bones that the character lacks, such as straps, to the character's bone that has the name of their parent.
    // They stay on the character.
    void Graft(SceneObject& garmentRoot);
    // Lets the mesh follow the character's bones, and moves it below `parent`.
    void Rebind(SkinnedMeshRenderer& renderer, SceneObject& parent) const;
    // Gives the cloth the character's bones as its roots. Returns the names of those that the character lacks.
    std::vector<std::string> Rebind(Cloth& cloth) const;

private:
    Transform* Find(const std::string& name) const;

    Map<std::string, Ref<Transform>> _bones;
};

}  // namespace game
