/*
 * Turns the state of a player into named texts and compares two such sets. Items, upgrades and the
 * wall are written out here, while the other managers supply their own text through
 * CapturePurchaseState. A caller captures once before a restart and once after it, then passes
 * both to Compare, which gives an empty string if nothing differs.
 */
#include "tests/game/mishaps/belongings.h"

#include <algorithm>

#include "engine/base/format.h"
#include "engine/content/content.h"
#include "engine/scene/container.h"
#include "game/items/inventories/inventories_config.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/shop/offers/offers_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/wall_meta/wall_manager.h"

namespace game {

namespace {

// Each text is filed under the reflected name of its manager, so a further manager needs only a
// CapturePurchaseState and a place in the list of types.
template <class... Managers>
void CaptureManagers(engine::Container& container, Belongings& belongings) {
    ((belongings[std::string(TypeOf<Managers>().name)] = container.Get<Managers>().CapturePurchaseState()), ...);
}

// The amounts alone: whether a card is still marked as new is no loss.
std::string CaptureItems(const InventoriesManager& inventories) {
    // An inventory without stacks adds nothing, whether it is empty or unknown to the manager. The
    // texts are later compared as they stand, so the order of the stacks counts too.
    std::string items;
    for (const UIDInfo& inventory : Content::Load<InventoriesConfig>("configs/inventories").GetIds())
        if (const auto* stacks = inventories.GetItems(inventory.Id.Id()))
            for (const auto& [id, item] : *stacks)
                items += Format("{0}/{1}: {2}, ", inventory.Id.Name(), id, item->Amount());
    return items;
}

std::string CaptureUpgrades(const UpgradeManager& upgrades) {
    std::string levels;
    // Going through the config instead of the saved levels lists upgrades that were never bought
    // too, in the same order at each capture.
    for (const auto& upgrade : Content::Load<UpgradeConfig>("configs/upgrades").Datas())
        levels += Format("{0}: {1}, ", upgrade->Id().Name(), upgrades.GetUpgradeLevel(upgrade->Id()));
    return levels;
}

std::string CaptureWall(const WallManager& wall) {
    std::string text;
    // Running jobs are written beside the slots, so a job that is lost shows up even if the slots
    // are the same.
    for (const int level : wall.State().Slots) text += Format("{0} ", level);
    for (const auto& job : wall.Jobs()) text += Format("({0},{1} to {2})", job->Column, job->Row, job->Target);
    return text;
}

}  // namespace

Belongings CaptureBelongings(engine::Container& container) {
    Belongings belongings{{"Items", CaptureItems(container.Get<InventoriesManager>())},
                          {"Upgrades", CaptureUpgrades(container.Get<UpgradeManager>())},
                          {"Wall", CaptureWall(container.Get<WallManager>())}};
    CaptureManagers<TokensManager, CasesManager, ProgressManager, OffersManager>(container, belongings);
    return belongings;
}

std::string Compare(const Belongings& before, const Belongings& after) {
    std::string changes;
    for (const auto& [name, had] : before) {
        // Both sides need the same names, as two results of CaptureBelongings have: at() throws
        // for a name that is missing.
        const std::string& has = after.at(name);
        if (has == had) continue;
        // The index of the first difference. If one text is the beginning of the other, this is
        // the length of the shorter one, which is still a valid start for substr in both.
        const size_t same = std::ranges::mismatch(had, has).in1 - had.begin();
        // Long texts are cut to 300 characters that begin up to 100 before the difference. One at
        // 250 is shown from 150 on, one at 40 from the start, since the min keeps the unsigned
        // subtraction from going below 0.
        const auto show = [&](const std::string& text) { return text.substr(same - std::min<size_t>(same, 100), 300); };
        changes += Format("{0}: {1}\n  instead of {2}\n", name, show(has), show(had));
    }
    return changes;
}

}  // namespace game
