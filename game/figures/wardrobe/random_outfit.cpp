#include "engine/base/random.h"
#include "engine/base/register.h"
#include "game/core/attributes/tags.h"
#include "game/items/equipment/equipments_config.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"

namespace game {

// The component dresses a character once, at its start: in the fixed outfit when that has more than one piece, or else
// in one random piece for each slot. It fills the character's slots, and the wardrobe shows what they hold.
class RandomOutfit : public Component {
    REFLECTED(RandomOutfit, Component)
    static void Describe(Fields<RandomOutfit>& fields) { FIELDS(m_Manager, m_AllAssets, _notRandomAssets); }

protected:
    void OnStart() override {
        if (_notRandomAssets.size() > 1) {
            for (const int32_t itemId : _notRandomAssets) Equip(itemId);
            return;
        }
        Map<const Type*, std::vector<int32_t>> bySlot;
        for (const int32_t itemId : m_AllAssets) bySlot[&GetSlot(itemId)].push_back(itemId);
        for (const auto& [slot, itemIds] : bySlot) Equip(Random::Current().Pick(itemIds));
    }

private:
    void Construct(Needs needs) { needs(_itemsManager, _equipmentsManager); }

    const Type& GetSlot(int32_t itemId) const {
        const ItemData* item = _itemsManager->GetItemData(itemId);
        const auto* type = item ? item->GetAttribute<StaticsTag, EquipmentTypeAttribute>() : nullptr;
        const Type* slot = type ? _equipmentsManager->Config().GetSlot(type->GetType()) : nullptr;
        if (!slot) throw std::runtime_error("the item " + std::to_string(itemId) + " can't be worn");
        return *slot;
    }

    // A piece for a slot that the character lacks is passed over.
    void Equip(int32_t itemId) const {
        if (auto* slot = Cast<EquipmentAttribute>(m_Manager->GetAttribute(TypeOf<EquipmentsTag>(), GetSlot(itemId))))
            slot->SetValue(itemId);
    }

    Ref<IAttributable> m_Manager;  // the store that has the character's slots
    std::vector<UIDRef<ItemsConfig>> m_AllAssets, _notRandomAssets;
    const ItemsManager* _itemsManager = nullptr;
    const EquipmentsManager* _equipmentsManager = nullptr;
};
REGISTER(RandomOutfit)

}  // namespace game
