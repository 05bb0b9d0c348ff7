/*
 * Sums the numeric characteristics of the equipped items into those of the store. Enabling runs
 * the sum once, and while the handler is enabled an upgrade or a change of equipment runs it
 * again. Recompute clears the old totals and then lets UpdateStat add to them, so UpdateStat is
 * right only when it is called from there.
 */
#include "game/figures/wardrobe/update_stat_from_equipment_handler.h"

#include "engine/base/register.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/numeric_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/items_manager.h"
#include "game/progression/upgrades/upgrade_manager.h"

namespace game {
REGISTER(UpdateStatFromEquipmentHandler)

void UpdateStatFromEquipmentHandler::OnEnable() {
    AttributeHandler::OnEnable();
    WhileEnabled(_upgradeManager->OnUpgraded.Subscribe([this](const auto&) { Recompute(); }));
    for (const auto* changed : {&_equipmentsManager->OnEquipmentChanged, &_equipmentsManager->OnItemEquipped,
                                &_equipmentsManager->OnItemUnequipped})
        WhileEnabled(changed->Subscribe([this](const EquipmentAttribute&, bool) { Recompute(); }));
    // The subscriptions report only later changes, so what is worn already is counted here.
    Recompute();
}

void UpdateStatFromEquipmentHandler::Recompute() {
    _attributable->RemoveAttribute<EffectsTag, InitializedEffectAttribute>();
    // Without the zeros a second run would add to the first: an item with 5 would then count as
    // 10.
    for (const auto& characteristic : _attributable->GetAttributes<CharacteristicsTag, FloatAttribute>())
        characteristic->SetValue(0);
    UpdateStat();
    _attributable->AddAttribute<EffectsTag, InitializedEffectAttribute>();
}

void UpdateStatFromEquipmentHandler::UpdateStat() {
    const Type& tag = TypeOf<CharacteristicsTag>();
    for (const auto& slot : _attributable->GetAttributes<EquipmentsTag, EquipmentAttribute>()) {
        // The slot gives only its type. The id comes from the manager, not from the slot's own
        // value.
        const ItemData* item = _itemsManager->GetItemData(_equipmentsManager->GetEquippedItemId(slot->GetType()));
        if (!item) continue;
        // Two items with 3 and 4 of one characteristic bring it from 0 to 7. One that the store
        // lacks is not added to it.
        for (const auto& own : item->GetAttributes<CharacteristicsTag, FloatAttribute>())
            if (auto* total = Cast<FloatAttribute>(_attributable->GetAttribute(tag, own->GetType())))
                total->IncreaseValue(own->Value());
    }
}

}  // namespace game
