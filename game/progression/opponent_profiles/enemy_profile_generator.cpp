/*
 * Dresses the opponent of the next duel, drawing items and levels according to how many duels the
 * player has finished. SetEnemyEquipments drops the last outfit and takes one of two paths: a few
 * simple pieces at first, later weighted items followed by an outfit drawn by rarity. Both paths
 * end in Wear, which keeps the worn items in the equipments manager and their levels in
 * `_enemyEquipmentsUpgrades` in step. `_isLoop` has to be set before dressing starts, because
 * EquipOutfit and AddEquipment choose their tables by it.
 */
#include "game/progression/opponent_profiles/enemy_profile_generator.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "game/core/attributes/tags.h"
#include "game/core/utilities/weighted_random.h"
#include "game/items/equipment/equipments_config.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_config.h"

namespace game {
REGISTER(EnemyProfileGenerator)

namespace {

[[noreturn]] void Fail(const std::string& mistake) {
    throw std::runtime_error("The opponent can't be equipped: " + mistake + ".");
}

// Only some draws run into such a mistake, so it must not keep the player from his duel.
void Report(const std::string& mistake) { Log::Error("The opponent wears something else: " + mistake + "."); }

const std::vector<EnemyEquipmentData::ItemId>& GetVariants(const EnemyEquipmentData& data, const Type& type) {
    const auto* variants = data.EquipmentVariants.Find(&type);
    if (!variants) Fail(Format("{0} has no variants", type.name));
    return *variants;
}

struct Levels {
    int32_t from = 0, to = 0;
};

// Behind the last arena that has its own.
Levels GetLoopLevels(const Type* rarity, int32_t arena) {
    // The integer division lets epic and legendary levels move only at even arenas. Arenas 10 and
    // 11 both have a half of 5, which gives epic 8 to 10 and legendary 2 to 4, while common goes
    // from 20 to 22 up to 22 to 24.
    const int32_t half = arena / 2;
    if (rarity == &TypeOf<CommonRarityAttribute>()) return {2 * arena, 2 * arena + 2};
    if (rarity == &TypeOf<RareRarityAttribute>()) return {2 * arena - 2, 2 * arena};
    if (rarity == &TypeOf<EpicRarityAttribute>()) return {2 * half - 2, 2 * half};
    if (rarity == &TypeOf<LegendaryRarityAttribute>()) return {std::max(0, 2 * half - 8), std::max(0, 2 * half - 6)};
    return {};
}

}  // namespace

void EnemyProfileGenerator::SetEnemyEquipments(const EnemyEquipmentData& data, bool isLoop) {
    constexpr int32_t PantsFrom = 2, BootsFrom = 3, OutfitFrom = 4;  // duels that the player has finished
    _isLoop = isLoop;
    _enemyEquipmentsUpgrades.clear();
    // Belongs with the clearing of the map above: Wear asks the manager what a slot holds and the
    // map which items are worn, so both must start empty.
    _equipmentsManager->ResetEnemyEquipment();
    const int32_t games = _arenaManager->GetTotalGames(GameResult::Total);
    if (games >= OutfitFrom) {
        EquipWeightedItems(data);
        // Comes after the weighted items, so that a piece of the outfit replaces what they put in
        // the same slot. Only after exactly four duels may a variant of 0 leave a slot bare.
        return EquipOutfit(data, games == OutfitFrom);
    }
    // Range leaves out its upper end, so the least value is 1, which gives level 0. After three
    // duels the levels are 0 to 2.
    const int32_t maxLevel = std::max(games, 1);
    EquipBasicItems(data.EnemyEquipment, maxLevel);
    if (games >= PantsFrom) EquipBasicVariant(data, TypeOf<PantsTypeAttribute>(), maxLevel);
    if (games >= BootsFrom) EquipBasicVariant(data, TypeOf<BootsTypeAttribute>(), maxLevel);
}

void EnemyProfileGenerator::EquipBasicItems(const Map<const Type*, ItemWeights>& basicEnemyEquipmentVariants,
                                            int32_t maxLevel) {
    for (const auto& [type, weights] : basicEnemyEquipmentVariants)
        if (const int32_t itemId = GetItemId(weights, *type)) Wear(*type, itemId, Random::Current().Range(0, maxLevel));
}

// A beginner's opponent wears neither the plainest piece nor one of the two best.
void EnemyProfileGenerator::EquipBasicVariant(const EnemyEquipmentData& data, const Type& equipmentType,
                                              int32_t maxLevel) {
    const auto& variants = GetVariants(data, equipmentType);
    if (variants.empty()) return;
    const int count = static_cast<int>(variants.size());
    // The upper end is left out here too: of five variants, index 1 or 2 is drawn.
    const int32_t itemId = variants[count < 3 ? 0 : Random::Current().Range(1, count - 2)];
    Wear(equipmentType, itemId, Random::Current().Range(0, maxLevel));
}

void EnemyProfileGenerator::EquipWeightedItems(const EnemyEquipmentData& data) {
    for (const auto& [type, weights] : data.EnemyEquipment) {
        const int32_t itemId = GetItemId(weights, *type);
        if (itemId == 0) continue;
        const Type* rarity = GetRarity(itemId);
        if (!rarity) Fail("the item " + _itemsManager->GetItemData(itemId)->Id().ToText() + " has no rarity");
        AddEquipment(data, *rarity, itemId, *type);
    }
}

void EnemyProfileGenerator::EquipOutfit(const EnemyEquipmentData& data, bool mayLack) {
    Map<const Type*, int> places;  // by rarity, so that pieces of one set are worn together
    for (const auto& [type, rarities] :
         _isLoop ? _arenaManager->ArenaConfig().LoopRarityVariants : data.RarityVariants) {
        if (rarities.empty()) {
            Report(Format("{0} has no weights of rarities", type->name));
            continue;
        }
        const Type& rarity = GetItemRarity(rarities);
        std::vector<int32_t> pieces;
        // The id 0 means no piece. It is sorted out before GetRarity, which throws when there is
        // no item with the id.
        for (const int32_t itemId : GetVariants(data, *type))
            if (itemId == 0 ? mayLack : GetRarity(itemId) == &rarity) pieces.push_back(itemId);
        const int count = static_cast<int>(pieces.size());
        if (count == 0) {
            Report(Format("{0} has no variants of {1}", type->name, rarity.name));
            continue;
        }
        // The first slot of a rarity draws the place, and later slots of that rarity reuse it. If
        // the place is 3 and a slot has only two pieces, 3 % 2 picks index 1.
        if (!places.Contains(&rarity)) places[&rarity] = Random::Current().Range(0, count);
        if (places[&rarity] >= count) Report(Format("{0} has too few variants of {1}", type->name, rarity.name));
        const int place = places[&rarity] % count;
        if (pieces[place] == 0)
            Wear(*type, 0, 0);
        else
            AddEquipment(data, rarity, pieces[place], *type);
    }
}

int32_t EnemyProfileGenerator::GetItemId(const ItemWeights& itemsVariants, const Type& equipmentType) const {
    const Type* slot = _equipmentsManager->Config().GetSlot(equipmentType);
    if (!slot || !_equipmentsManager->GetEquippedItem(*slot)) return 0;
    return WeightedRandomSelector::SelectKey(itemsVariants);
}

const Type& EnemyProfileGenerator::GetItemRarity(const Map<const Type*, float>& rarityVariants) {
    const Type* rarity = WeightedRandomSelector::SelectKey(rarityVariants);
    // Taking the first entry needs a map that isn't empty, which EquipOutfit checks before it
    // calls.
    return rarity ? *rarity : *rarityVariants.begin()->key;
}

const Type* EnemyProfileGenerator::GetRarity(int32_t itemId) const {
    const ItemData* item = _itemsManager->GetItemData(itemId);
    if (!item) Fail(Format("there is no item {0}", itemId));
    const auto* rarity = item->GetAttribute<StaticsTag, RarityAttribute>();
    return rarity ? &rarity->GetType() : nullptr;
}

void EnemyProfileGenerator::AddEquipment(const EnemyEquipmentData& data, const Type& rarity, int32_t itemId,
                                         const Type& equipmentType) {
    constexpr int32_t LastLevel = 19;
    const RangeUpgradeLevel* range = data.EnemyItemsUpgradeLevelRange.Find(&rarity);
    // The range must exist in the loop too, although the levels then come from GetLoopLevels.
    if (!range || range->RangeLevel.empty()) Fail(Format("{0} has no range of levels", rarity.name));
    const Levels levels = _isLoop ? GetLoopLevels(&rarity, _arenaManager->SelectedLeagueIndex())
                                  : Levels{range->RangeLevel.front(), range->RangeLevel.back()};
    // The clamp works at both ends: common items in loop arena 10 ask for 20 to 22 and get 19,
    // while a draw between 0 and 0 can give -1 and becomes 0.
    Wear(equipmentType, itemId, std::clamp(DrawByVictories(levels.from, levels.to), 0, LastLevel));
}

int32_t EnemyProfileGenerator::DrawByVictories(int32_t from, int32_t to) const {
    const int32_t required = _arenaManager->GetRequiredVictories();
    const int32_t victories = std::min(_arenaManager->GetPlayResults(true), required);
    const float share = required > 0 ? static_cast<float>(victories) / static_cast<float>(required) : 0;
    // The share of the required victories moves a window of two neighbouring numbers upwards. From
    // 4 to 8 with 5 of 10 victories, floor(0.5 * 3) is 1, so 5 or 6 is drawn; with all 10 it is 7
    // or 8.
    const int32_t climbed = ToInteger(std::floor(share * static_cast<float>(to - from - 1)));
    return Random::Current().Range(from + climbed, std::min(from + climbed + 1, to) + 1);
}

void EnemyProfileGenerator::Wear(const Type& type, int32_t itemId, int32_t level) {
    const Type* slot = _equipmentsManager->Config().GetSlot(type);
    if (!slot) return;
    const int32_t replaced = _equipmentsManager->GetEnemyEquippedItemId(*slot);
    // The map holds one level per item, so an item can't be worn in two slots. Drawing it again
    // for its own slot passes and only renews the level.
    if (itemId != replaced && _enemyEquipmentsUpgrades.Contains(itemId))
        return Report(Format("the item {0} was drawn for two slots", itemId));
    // Otherwise the replaced item would still add to the opponent's health and power.
    _enemyEquipmentsUpgrades.Remove(replaced);
    // EnemyEquipItem takes an attribute object and not a Type, so one is made just for this call.
    const std::unique_ptr<Object> marker(type.create());
    _equipmentsManager->EnemyEquipItem(*Cast<EquipmentTypeAttribute>(marker.get()), itemId);
    if (itemId != 0) _enemyEquipmentsUpgrades[itemId] = level;
}

}  // namespace game
