#pragma once
#include "game/core/scene_object_instance.h"
#include "game/figures/wardrobe/equipment_attribute_handler.h"

namespace engine {
class Cloth;
class SkinnedMeshRenderer;
}  // namespace engine

namespace game {

class AssetsManager;
class EquipmentsManager;
namespace Legacy {
class Unit;
class XrayController;
}  // namespace Legacy

// Hands itself back to the asset service when it is disabled.
class HairInstance : public SceneObjectInstance {
    REFLECTED(HairInstance, SceneObjectInstance)
    static void Describe(Fields<HairInstance>& fields);

public:
    // Lets the swinging parts of the hair collide with the fighter's ClothCollidersAttribute.
    void SetColliders(const Legacy::Unit& fighter);
    // Sets the weight of its first blend shape, 0 to 100. Hair without one stays as it is.
    void SetBlandShape(float weight);

protected:
    void OnDisable() override { Release(); }

private:
    Ref<Cloth> _clothComponent;  // or none
    Ref<SkinnedMeshRenderer> _skinnedMeshRenderer;
};

// What belongs to a face: a ring, a scar, a moustache. Hands itself back to the asset service when it is disabled.
class EarringsInstance : public SceneObjectInstance {
    REFLECTED(EarringsInstance, SceneObjectInstance)
protected:
    void OnDisable() override { Release(); }
};

class HairAttributeHandler : public EquipmentAttributeHandler {
    REFLECTED(HairAttributeHandler, EquipmentAttributeHandler)
    static void Describe(Fields<HairAttributeHandler>& fields);

public:
    HairAttributeHandler();
    HairInstance* HairObject() const;  // or none

protected:
    Task<> UpdateEquipment() override;

private:
    void Construct(Needs needs) { needs(_assetsManager, _equipmentsManager); }

    Ref<SceneObject> _hairConteiner;
    Ref<Legacy::XrayController> _xrayController;  // where content names none, that of the character, if it has one
    Ref<HairInstance> _hairObject;
    AssetsManager* _assetsManager = nullptr;
    const EquipmentsManager* _equipmentsManager = nullptr;
};

// One head has all faces: each item brings the blend shape that has its name to bear.
class FaceAttributeHandler : public EquipmentAttributeHandler {
    REFLECTED(FaceAttributeHandler, EquipmentAttributeHandler)
    static void Describe(Fields<FaceAttributeHandler>& fields);

public:
    FaceAttributeHandler();

protected:
    Task<> UpdateEquipment() override;

private:
    void Construct(Needs needs) { needs(_assetsManager); }

    Ref<SceneObject> _earringsConteiner;
    Ref<SkinnedMeshRenderer> _skinnedMeshRenderer;
    Ref<EarringsInstance> _earringsObject;
    AssetsManager* _assetsManager = nullptr;
};

}  // namespace game
