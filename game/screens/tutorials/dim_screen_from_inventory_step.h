#pragma once
#include "game/tutorial/dim_screen_steps.h"

namespace game {

class EquipmentTypeAttribute;
class ItemsManager;

// Lifts a card of the inventory's grid and switches on its last child, the highlight. A card without a highlight is
// lifted with the whole grid.
class DimScreenFromInventoryStep : public DimStep {
    REFLECTED(DimScreenFromInventoryStep, DimStep)
    static void Describe(Fields<DimScreenFromInventoryStep>& fields);

public:
    void Activate() override { Dim().Forget(); }
    void Deactivate() override;

private:
    void Construct(Needs needs) { needs(_itemsManager); }
    Task<> Dim();
    // Returns none when no card is of the wanted type.
    SceneObject* ChooseCard() const;
    bool IsOfWantedType(const SceneObject& card) const;

    Ref<RectTransform> _uiElementParent;  // The grid.
    Ref<SceneObject> _from;
    bool _uniqueItem = false;  // The step takes the first card of _itemType instead of the first of all.
    std::shared_ptr<EquipmentTypeAttribute> _itemType;
    Placement _placement;
    Ref<SceneObject> _highlight;
    Ref<SceneObject> _temp;  // It keeps the card's cell free in the grid.
    const ItemsManager* _itemsManager = nullptr;
};

}  // namespace game
