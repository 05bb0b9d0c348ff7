#pragma once
#include <vector>

#include "engine/space/color.h"
#include "game/core/ids/uid.h"
#include "game/figures/wardrobe/bone_cache.h"
#include "game/figures/wardrobe/equipment_attribute_handler.h"

namespace game {

class EnemyProfileManager;
class FormulaContext;
class HairAttributeHandler;
class ItemsConfig;
class MeshTriangleGroups;
namespace Legacy {
class XrayController;
}

// A figure wears only those meshes of a garment whose names end in "torso", "legs" or "feet", in any case.
enum class BodyParts : int32_t { Chest, Legs, Boots };

// Stitches a garment onto a figure, and adds its characteristics to those of the character.
class GarmentAttributeHandler : public EquipmentAttributeHandler {
    REFLECTED(GarmentAttributeHandler, EquipmentAttributeHandler)
    static void Describe(Fields<GarmentAttributeHandler>& fields);

public:
    bool IsReady() const override { return EquipmentAttributeHandler::IsReady() && _isInitialized; }
    bool IsChest() const { return _bodyPart == BodyParts::Chest; }

protected:
    using EquipmentAttributeHandler::EquipmentAttributeHandler;

    Task<> UpdateEquipment() override;
    void RemoveStats();

private:
    struct Stat {
        const Type* characteristic;
        float value;
        bool operator==(const Stat&) const = default;
    };

    void Construct(Needs needs) { needs(_enemyProfileManager); }
    // Gives the context the level to which the opponent has brought the item.
    void UpdateContext(FormulaContext& context, const ItemData& item) const;
    std::vector<Stat> GetStats(const ItemData& item) const;
    void ChangeStats();

    void CoverBody(const ItemData* item, bool isCovered) const;
    Task<> HairBlendShape();
    void ShowBasicEquipment();
    void AttachEquipment(const SceneObject* equipment);
    void DestroyActiveRenderers();
    void RebuildBoneCache();
    // Returns those of the handler's body part, and destroys the others.
    std::vector<SkinnedMeshRenderer*> EnableRequiredRenderer(const std::vector<SkinnedMeshRenderer*>& renderers);
    void DyeAndAddToXray(SkinnedMeshRenderer& renderer);

    Ref<SceneObject> _basicEquipment;         // the garment built into the figure, seen while the slot is empty
    UIDRef<ItemsConfig> _basicEquipmentData;  // its definition, which counts for its mesh groups alone
    Ref<Transform> _animatorTransform;        // above the bones
    Ref<MeshTriangleGroups> _meshTriangleGroups;
    BodyParts _bodyPart = BodyParts::Chest;
    Ref<Legacy::XrayController> _xrayController;      // where content names none, that of the character, if it has one
    Ref<HairAttributeHandler> _hairAttributeHandler;  // of hair that a collar shapes
    std::vector<Color> _dyes;                         // one of them is that of its cloth

    const EnemyProfileManager* _enemyProfileManager = nullptr;
    std::vector<Ref<SceneObject>> _activeRenderers;
    BoneCache _characterBoneCache;
    std::vector<Stat> _stats;  // that it has added
    int _dye = -1;
};

class ChestAttributeHandler : public GarmentAttributeHandler {
    REFLECTED(ChestAttributeHandler, GarmentAttributeHandler)
public:
    ChestAttributeHandler();
};

class PantsAttributeHandler : public GarmentAttributeHandler {
    REFLECTED(PantsAttributeHandler, GarmentAttributeHandler)
public:
    PantsAttributeHandler();
};

class BootsAttributeHandler : public GarmentAttributeHandler {
    REFLECTED(BootsAttributeHandler, GarmentAttributeHandler)
public:
    BootsAttributeHandler();
};

}  // namespace game
