#pragma once
#include <string_view>
#include <vector>

#include "engine/space/color.h"
#include "game/core/uid.h"
#include "game/units/wardrobe/look_attribute_handler.h"

namespace game {

class EnemyProfileManager;
class HairAttributeHandler;
class ItemsConfig;
class MeshTriangleGroups;

// Puts a piece of clothing onto a figure, and its characteristics on top of those of who wears it.
class GarmentAttributeHandler : public LookAttributeHandler {
    REFLECTED(GarmentAttributeHandler, LookAttributeHandler)
    static void Describe(Fields<GarmentAttributeHandler>& fields);

protected:
    // Of a garment for several parts of the body only those meshes are seen whose names end so.
    GarmentAttributeHandler(const Type& slot, std::string_view bodyPart)
        : LookAttributeHandler(slot), _bodyPart(bodyPart) {}

    Task<> UpdateEquipment() override;
    const ItemData* GetShownItem() const override;
    void TakeOff() override;
    void PutOn() override;

private:
    void Construct(EnemyProfileManager& enemyProfile) { _enemyProfileManager = &enemyProfile; }
    void ChangeStats();
    void CoverBody(bool isCovered) const;

    const std::string_view _bodyPart;
    const EnemyProfileManager* _enemyProfileManager = nullptr;
    UIDRef<ItemsConfig> _basicEquipmentData;  // worn while the slot is empty; adds nothing
    Ref<MeshTriangleGroups> _meshTriangleGroups;
    std::vector<Color> _dyes;  // one of them is that of its cloth

    struct Stat {
        const Type* characteristic;
        float value;
    };
    std::vector<Stat> _stats;  // that it has added
    const ItemData* _wornItem = nullptr;
    std::vector<Ref<SceneObject>> _bones;  // of its own
    int _dye = -1;
};

class ChestAttributeHandler : public GarmentAttributeHandler {
    REFLECTED(ChestAttributeHandler, GarmentAttributeHandler)
    static void Describe(Fields<ChestAttributeHandler>& fields);

public:
    ChestAttributeHandler();

protected:
    void PutOn() override;

private:
    Ref<HairAttributeHandler> _hairAttributeHandler;  // of hair that a collar shapes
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
