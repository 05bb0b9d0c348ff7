// The Gear tab of a player who owns every card.
#include <benchmark/benchmark.h>

#include "bench_suite/game/menu.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/progression/upgrades/upgrade_attributes.h"
#include "game/screens/cards/card_container.h"
#include "game/screens/cards/cards_controller.h"
#include "game/screens/cards/cards_upgrade_controller.h"
#include "game/screens/cards/inventory/new_inventory_screen.h"
#include "game/screens/shell/new_bot_screen.h"

namespace game {
namespace {

// The player has coins enough but no spare copy of any card, so none is ready and each is checked to the end.
void OwnAllCards(Menu& menu) {
    InventoriesManager& inventories = menu.Get<InventoriesManager>();
    inventories.AddItem(Constants::SoftCurrencyId, 100000, "bench");
    for (const auto& item : menu.Get<ItemsManager>().GetAllItemData()) {
        if (!item->ContainAttribute<StaticsTag, UpgradeKeyAttribute>()) continue;
        inventories.AddItem(item->Id(), 1, "bench");
        inventories.RemoveAllItem(item->Id(), "bench");
    }
}

// All frames of one rebuild, with the tiles at hand.
void CardGridFill(benchmark::State& state) {
    Menu menu;
    OwnAllCards(menu);
    menu.Open(TypeOf<NewInventoryScreen>());
    auto& grid = *menu.ui().GetUiElement<NewInventoryScreen>()->GetObject().GetComponentInChildren<CardsController>();
    const SceneObject& loading = *grid.GetObject().FindBelow("Loading");
    for (auto _ : state) {
        grid.NewCardUpdate();
        while (loading.IsActive()) menu.Frame();
    }
    const auto tiles = grid.GetObject().FindBelow("Cards")->GetComponentsInChildren<NewCardContainer>();
    state.SetLabel(std::to_string(tiles.size()) + " cards");
}
BENCHMARK(CardGridFill)->Name("card_grid_fill")->Iterations(200)->Unit(benchmark::kMillisecond);

// What the badge of the Gear tab adds to one inventory event.
void UpgradeScan(benchmark::State& state) {
    Menu menu;
    OwnAllCards(menu);
    auto& badge = *menu.ui().GetUiElement<NewBotScreen>()->GetObject().GetComponentInChildren<CardsUpgradeController>();
    for (auto _ : state) badge.CardUpdate();
}
BENCHMARK(UpgradeScan)->Name("upgrade_scan")->Iterations(20000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
