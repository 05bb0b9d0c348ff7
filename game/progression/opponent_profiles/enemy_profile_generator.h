#pragma once
// The generator dresses and arms the opponent of the next duel. In the player's first duels he has little, and later his
// items have higher levels with each victory of the player in the arena.
#include "engine/base/map.h"
#include "engine/base/type.h"
#include "game/core/ids/uid.h"
#include "game/names.h"

namespace game {

class ArenaManager;
class EnemyEquipmentData;
class EquipmentsManager;
class ItemsConfig;
class ItemsManager;

class EnemyProfileGenerator : public Object {
    REFLECTED(EnemyProfileGenerator, Object)
public:
    // `isLoop`: the arena lies behind the last one that has equipment of its own. A mistake in the data throws, but a
    // list of pieces that is too short or an item that is drawn twice is only logged: the slot then gets another piece
    // or keeps what it has.
    void SetEnemyEquipments(const EnemyEquipmentData& data, bool isLoop);
    // Tells the level of each item that he wears.
    const Map<int32_t, int32_t>& EnemyEquipmentsUpgrades() const { return _enemyEquipmentsUpgrades; }

    // Draws a number from `from` to `to`, both inclusive. It climbs with the player's victories in this arena. Where both
    // are equal, it may be one less as soon as he has won here.
    int32_t DrawByVictories(int32_t from, int32_t to) const;

private:
    void Construct(Needs needs) { needs(_equipmentsManager, _arenaManager, _itemsManager); }

    using ItemWeights = Map<UIDRef<ItemsConfig>, float>;

    // Levels are drawn below `maxLevel`.
    void EquipBasicItems(const Map<const Type*, ItemWeights>& basicEnemyEquipmentVariants, int32_t maxLevel);
    void EquipBasicVariant(const EnemyEquipmentData& data, const Type& equipmentType, int32_t maxLevel);
    void EquipWeightedItems(const EnemyEquipmentData& data);
    void EquipOutfit(const EnemyEquipmentData& data, bool mayLack);
    // Draws an item, or returns 0 for a slot that the player leaves empty.
    int32_t GetItemId(const ItemWeights& itemsVariants, const Type& equipmentType) const;
    static const Type& GetItemRarity(const Map<const Type*, float>& rarityVariants);  // There must be at least one.
    // Puts the item on at a level that fits its rarity and the player's progress.
    void AddEquipment(const EnemyEquipmentData& data, const Type& rarity, int32_t itemId, const Type& equipmentType);
    const Type* GetRarity(int32_t itemId) const;  // or none
    // Replaces what the slot holds, which then no longer counts. The item 0 empties the slot.
    void Wear(const Type& type, int32_t itemId, int32_t level);

    EquipmentsManager* _equipmentsManager = nullptr;
    const ArenaManager* _arenaManager = nullptr;
    const ItemsManager* _itemsManager = nullptr;
    Map<int32_t, int32_t> _enemyEquipmentsUpgrades;
    bool _isLoop = false;
};

}  // namespace game
