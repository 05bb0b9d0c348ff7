#pragma once
// Dresses and arms the opponent of the next duel. He has little against a beginner, and better things with each victory
// of the player in the arena.
#include <functional>

#include "engine/base/map.h"
#include "engine/base/type.h"
#include "game/names.h"

namespace game {

class ArenaManager;
class EnemyEquipmentData;
class EquipmentsManager;
class ItemsManager;

class EnemyProfileGenerator : public Object {
    REFLECTED(EnemyProfileGenerator, Object)
public:
    // `isLoop`: the arena lies behind the last one that has equipment of its own.
    void SetEnemyEquipments(const EnemyEquipmentData& data, bool isLoop);
    // By item that he wears: the level that he has brought it to.
    const Map<int32_t, int32_t>& EnemyEquipmentsUpgrades() const { return _enemyEquipmentsUpgrades; }

    // A number between both, included. It climbs from one to the other with the victories in this arena.
    int32_t DrawByVictories(int32_t from, int32_t to) const;

private:
    void Construct(EquipmentsManager& equipmentsManager, ArenaManager& arenaManager, ItemsManager& itemsManager);

    void EquipBeginner(const EnemyEquipmentData& data, int32_t games);
    void EquipOutfit(const EnemyEquipmentData& data, bool isLoop, bool mayLack);
    // Something for each slot that the player uses, too.
    void EquipWeighted(const EnemyEquipmentData& data, const std::function<int32_t(int32_t itemId)>& drawLevel);
    int32_t DrawLevel(const EnemyEquipmentData& data, int32_t itemId, bool isLoop) const;
    const Type* GetRarity(int32_t itemId) const;
    // `type` is that of the item.
    void Wear(const Type& type, int32_t itemId, int32_t level);

    EquipmentsManager* _equipmentsManager = nullptr;
    const ArenaManager* _arenaManager = nullptr;
    const ItemsManager* _itemsManager = nullptr;
    Map<int32_t, int32_t> _enemyEquipmentsUpgrades;
};

}  // namespace game
