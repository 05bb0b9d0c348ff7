/*
 * Picks the opponent's equipment for the coming duel and gives each worn item a level.
 * SetEnemyEquipments empties the last outfit, then goes one of two ways by the number of games
 * played: a small beginner's choice, or weighted items followed by clothes chosen by rarity. Both
 * ways put things on through Wear, which keeps the map of levels in step with the slots. After the
 * beginner's games, levels come from a range for the item's rarity, narrowed by the victories in
 * the arena.
 */
#include "game/opponents/enemy_profile_generator.h"

#include <algorithm>
#include <cmath>

#include "engine/base/random.h"
#include "engine/base/register.h"
#include "game/core/tags.h"
#include "game/core/weighted_random.h"
#include "game/items/equipments_config.h"
#include "game/items/equipments_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/opponents/enemy_profile_config.h"
#include "game/progression/arena_manager.h"

namespace game {
REGISTER(EnemyProfileGenerator)

namespace {

struct Levels {
    int32_t from = 0, to = 0;
};

// Behind the last arena that has its own.
Levels GetLoopLevels(const Type* rarity, int32_t arena) {
    // Halving drops the remainder, so epic and legendary levels rise only with every second arena:
    // 10 and 11 both give 8 to 10 for epic, 2 to 4 for legendary. Common gives 20 to 22 at arena
    // 10, which DrawLevel cuts to 19.
    const int32_t half = arena / 2;
    if (rarity == &TypeOf<CommonRarityAttribute>()) return {2 * arena, 2 * arena + 2};
    if (rarity == &TypeOf<RareRarityAttribute>()) return {2 * arena - 2, 2 * arena};
    if (rarity == &TypeOf<EpicRarityAttribute>()) return {2 * half - 2, 2 * half};
    if (rarity == &TypeOf<LegendaryRarityAttribute>()) return {std::max(0, 2 * half - 8), std::max(0, 2 * half - 6)};
    return {};
}

}  // namespace

void EnemyProfileGenerator::Construct(EquipmentsManager& equipmentsManager, ArenaManager& arenaManager,
                                      ItemsManager& itemsManager) {
    _equipmentsManager = &equipmentsManager;
    _arenaManager = &arenaManager;
    _itemsManager = &itemsManager;
}

void EnemyProfileGenerator::SetEnemyEquipments(const EnemyEquipmentData& data, bool isLoop) {
    // Both the levels and the slots are emptied: Wear drops only the level of the piece it
    // replaces, so levels of the last opponent would otherwise stay in the map.
    _enemyEquipmentsUpgrades.clear();
    _equipmentsManager->ResetEnemyEquipment();
    const int32_t games = _arenaManager->GetTotalGames(GameResult::Total);
    if (games < 4) return EquipBeginner(data, games);
    EquipWeighted(data, [&](int32_t itemId) { return DrawLevel(data, itemId, isLoop); });
    // With exactly four games played, an entry 0 among the variants is a valid choice and he may
    // lack that piece; later such entries are passed over.
    EquipOutfit(data, isLoop, games == 4);
}

void EnemyProfileGenerator::EquipBeginner(const EnemyEquipmentData& data, int32_t games) {
    // The level stays below the number of games: 0 in the first two duels, 0 to 2 after three
    // games.
    const auto drawLevel = [&](int32_t) { return Random::Current().Range(0, std::max(games, 1)); };
    EquipWeighted(data, drawLevel);
    for (const auto& [type, firstGame] :
         {std::pair(&TypeOf<PantsTypeAttribute>(), 2), {&TypeOf<BootsTypeAttribute>(), 3}}) {
        const auto* variants = data.EquipmentVariants.Find(type);
        if (games < firstGame || !variants || variants->empty()) continue;
        // Neither the plainest piece nor the two best.
        const int count = static_cast<int>(variants->size());
        // Six variants give index 1, 2 or 3; one or two variants give the first.
        const int index = count < 3 ? 0 : Random::Current().Range(1, count - 2);
        Wear(*type, (*variants)[index], drawLevel(0));
    }
}

void EnemyProfileGenerator::EquipWeighted(const EnemyEquipmentData& data,
                                          const std::function<int32_t(int32_t)>& drawLevel) {
    for (const auto& [type, variants] : data.EnemyEquipment) {
        const Type* slot = _equipmentsManager->Config().GetSlot(*type);
        if (!slot || !_equipmentsManager->GetEquippedItem(*slot)) continue;
        if (const int32_t itemId = WeightedRandomSelector::SelectKey(variants)) Wear(*type, itemId, drawLevel(itemId));
    }
}

void EnemyProfileGenerator::EquipOutfit(const EnemyEquipmentData& data, bool isLoop, bool mayLack) {
    Map<const Type*, int> places;  // by rarity, so that pieces of one set are worn together
    for (const auto& [type, rarities] : isLoop ? _arenaManager->Config().LoopRarityVariants : data.RarityVariants) {
        const Type* rarity = WeightedRandomSelector::SelectKey(rarities);
        std::vector<int32_t> pieces;
        if (const auto* variants = data.EquipmentVariants.Find(type))
            for (const int32_t itemId : *variants)
                if (itemId == 0 ? mayLack : GetRarity(itemId) == rarity) pieces.push_back(itemId);
        if (pieces.empty()) continue;
        // The place is drawn once for a rarity and used again by later types, wrapped by their own
        // count: place 2 becomes 0 where a type has two pieces. Pieces of a set meet only if the
        // types list their variants in the same order.
        if (!places.Contains(rarity)) places[rarity] = Random::Current().Range(0, static_cast<int>(pieces.size()));
        const int32_t itemId = pieces[places[rarity] % pieces.size()];
        Wear(*type, itemId, DrawLevel(data, itemId, isLoop));
    }
}

const Type* EnemyProfileGenerator::GetRarity(int32_t itemId) const {
    const ItemData* item = _itemsManager->GetItemData(itemId);
    const auto* rarity = item ? item->GetAttribute<StaticsTag, RarityAttribute>() : nullptr;
    return rarity ? &rarity->GetType() : nullptr;
}

int32_t EnemyProfileGenerator::DrawLevel(const EnemyEquipmentData& data, int32_t itemId, bool isLoop) const {
    constexpr int32_t LastLevel = 19;
    const Type* rarity = GetRarity(itemId);
    // Stays 0 to 0, which gives level 0, where the arena has no range for this rarity. Of a range,
    // the first and last entries count.
    Levels levels;
    if (isLoop)
        levels = GetLoopLevels(rarity, _arenaManager->SelectedLeagueIndex());
    else if (const auto* range = data.EnemyItemsUpgradeLevelRange.Find(rarity); range && !range->empty())
        levels = {range->front(), range->back()};
    return std::clamp(DrawByVictories(levels.from, levels.to), 0, LastLevel);
}

// Slides a window of two neighbouring numbers upwards. From 0 to 5 with 4 of 8 victories,
// `climbed` is 2 and the draw gives 2 or 3; with all 8 it gives 4 or 5. Surplus victories add
// nothing, and where none are required the window stays at the start.
int32_t EnemyProfileGenerator::DrawByVictories(int32_t from, int32_t to) const {
    const int32_t required = _arenaManager->GetRequiredVictories();
    const int32_t victories = std::min(_arenaManager->GetPlayResults(true), required);
    const float share = required > 0 ? static_cast<float>(victories) / static_cast<float>(required) : 0;
    const int32_t climbed = ToInteger(share * static_cast<float>(std::max(to - from - 1, 0)));
    return Random::Current().Range(from + climbed, std::min(from + climbed + 1, to) + 1);
}

void EnemyProfileGenerator::Wear(const Type& type, int32_t itemId, int32_t level) {
    const Type* slot = _equipmentsManager->Config().GetSlot(type);
    if (!slot) return;
    // Must precede the equipping, while the slot still names the old item.
    _enemyEquipmentsUpgrades.Remove(_equipmentsManager->GetEnemyEquippedItemId(*slot));
    _equipmentsManager->EnemyEquipItem(*slot, itemId);
    if (itemId != 0) _enemyEquipmentsUpgrades[itemId] = level;
}

}  // namespace game
