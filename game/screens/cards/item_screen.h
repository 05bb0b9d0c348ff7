#pragma once
#include <string>

#include "game/ui/framework/data_view.h"
#include "game/ui/framework/ui_layers.h"

namespace game {

class EquipmentsManager;
class Item;
class ItemData;
class ItemsManager;

// The base of the screens on which the player looks at an item that he owns, and puts it on or takes it off.
class ItemScreen : public AbstractScreen, public IDataScreen {
    REFLECTED(ItemScreen, AbstractScreen, IDataScreen)
    static void Describe(Fields<ItemScreen>& fields);

public:
    // Opens the screen of a tile that was tapped. The tile may show another item by the time that the screen is loaded.
    static Task<> Open(UiManager& ui, UiLayers layer, const Type& screenType, DataRef item);

    // It takes the player's stack of the item.
    void Initialize(DataRef data) override;

protected:
    void OnEnable() override;
    // Puts the item on or takes it off, and closes the screen.
    virtual Task<> HandleEquipButtonClick();
    // Looks the definition up anew. It throws when the screen has no item.
    const ItemData& ReadItemData();

    Ref<BaseDataContainer> _baseDataContainer;
    Ref<Button> _equipButton;
    std::string _soundOpenID, _soundEquipID;

    std::shared_ptr<Item> _item;
    const ItemData* _itemData = nullptr;

    const ItemsManager* _itemsManager = nullptr;
    EquipmentsManager* _equipmentsManager = nullptr;

private:
    void Construct(Needs needs) { needs(_itemsManager, _equipmentsManager); }
};

}  // namespace game
