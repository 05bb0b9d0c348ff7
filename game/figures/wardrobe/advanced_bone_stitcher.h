#pragma once
#include "game/figures/wardrobe/bone_cache.h"

namespace game {

// Puts skinned garments onto a figure without the rules of the slots: every mesh is kept, and nothing is taken off.
class AdvancedBoneStitcher : public Component {
    REFLECTED(AdvancedBoneStitcher, Component)
    static void Describe(Fields<AdvancedBoneStitcher>& fields);

public:
    void RebuildBoneCache();
    // The meshes of a new instance of the template end below the stitcher's object.
    void AttachEquipment(const SceneObject& equipment);
    static void SafeDestroy(SceneObject& object) { object.Destroy(); }

protected:
    void OnCreate() override { RebuildBoneCache(); }

private:
    Ref<Transform> characterRoot;  // above the bones; none: its own
    BoneCache _characterBoneCache;
};

}  // namespace game
