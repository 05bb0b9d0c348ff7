#pragma once
// The base of the two grids of the inventory. A grid lists the cards that the player owns and doesn't wear, strongest
// first, and rebuilds itself when his items, his equipment or a card's level change.
#include "game/items/item.h"
#include "game/ui/framework/data_view.h"

namespace engine {
class RectTransform;
}

namespace game {

class EquipmentAttribute;
class EquipmentsManager;
class InventoriesManager;
class ItemData;
class ItemsManager;
class UpgradeManager;

class CardGrid : public Component {
    REFLECTED(CardGrid, Component)
    static void Describe(Fields<CardGrid>& fields);

public:
    // Requests a rebuild and returns at once. All requests made during a rebuild cause one more after it.
    void NewCardUpdate() { RebuildUntilClean().Forget(); }

protected:
    using Types = std::vector<const Type*>;  // classes derived from EquipmentTypeAttribute
    // The tiles are created when a position is first needed, and are reused by position.
    using Tiles = std::vector<Ref<BaseDataContainer>>;
    struct Card {
        std::shared_ptr<Item> item;
        const ItemData* data;
        float power;
    };
    // A rebuild waits for the next frame after placing so many cards.
    static constexpr size_t YieldEvery = 15;

    virtual Task<> RebuildCards() = 0;
    // Called for each slot but that of the displayed weapon.
    virtual void EquipChange() = 0;

    // Listens to the items, the equipment and the upgrades until the grid is disabled.
    void SubscribeToChanges();
    // The selected tab is the only one that is active and takes no presses.
    static void ShowTab(Button& tab, bool isSelected);
    static void DisableTab(const Ref<Button>& tab);

    // Returns the cards of the current types. Of two with equal power, the one with the lower id comes first.
    std::vector<Card> ListCards() const;
    // Shows the card in the tile `index` of the list, at `position` in the grid. The result is false when a new tile is
    // needed and none can be shown.
    Task<bool> PlaceCard(Tiles* tiles, const Type* tileType, size_t index, size_t position, std::shared_ptr<Item> item);
    static void HideTiles(const Tiles& tiles, size_t first = 0);
    void RebuildLayout();

    Ref<RectTransform> _content;
    Ref<Button> _mainButton;  // the tab that is selected when the grid is enabled
    Types _currentTypes;      // An empty list lets every type through.

private:
    void Construct(Needs needs) {
        needs(_itemsManager, _equipmentsManager, _uiManager, _inventoriesManager, _upgradeManager);
    }
    Task<> RebuildUntilClean();

    bool _isUpdating = false;
    bool _isDirty = false;

    const ItemsManager* _itemsManager = nullptr;
    EquipmentsManager* _equipmentsManager = nullptr;
    UiManager* _uiManager = nullptr;
    InventoriesManager* _inventoriesManager = nullptr;
    UpgradeManager* _upgradeManager = nullptr;
};

}  // namespace game
