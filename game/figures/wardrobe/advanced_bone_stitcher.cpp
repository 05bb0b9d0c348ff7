#include "game/figures/wardrobe/advanced_bone_stitcher.h"

#include "engine/animation/cloth.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/render/skinned_mesh_renderer.h"
#include "engine/scene/scene_object.h"

namespace game {

REGISTER(AdvancedBoneStitcher)
void AdvancedBoneStitcher::Describe(Fields<AdvancedBoneStitcher>& fields) { FIELDS(characterRoot); }

void AdvancedBoneStitcher::RebuildBoneCache() {
    if (!characterRoot) characterRoot = &GetTransform();
    _characterBoneCache.Rebuild(characterRoot->GetObject());
}

void AdvancedBoneStitcher::AttachEquipment(const SceneObject& equipment) {
    RebuildBoneCache();
    SceneObject& instance = BoneCache::Instantiate(equipment, *characterRoot);
    const auto renderers = instance.GetComponentsInChildren<SkinnedMeshRenderer>(Inactive::Include);
    if (renderers.empty()) {
        Log::Error("[BoneStitcher] В шаблоне одежды нет SkinnedMeshRenderer: " + equipment.GetName());
        return SafeDestroy(instance);
    }
    _characterBoneCache.Graft(BoneCache::FindGarmentRoot(instance, renderers));
    for (SkinnedMeshRenderer* renderer : renderers) {
        _characterBoneCache.Rebind(*renderer, GetObject());
        for (Cloth* cloth : renderer->GetObject().GetComponentsInChildren<Cloth>(Inactive::Include))
            for (const std::string& bone : _characterBoneCache.Rebind(*cloth))
                Log::Warning("[BoneStitcher] Кость ткани не найдена в скелете персонажа: " + bone);
    }
    SafeDestroy(instance);
}

}  // namespace game
