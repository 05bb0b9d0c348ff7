#pragma once
// The full table of what a case can drop: a screen of groups, one for each rarity, which hold one row for each item.
#include <string>
#include <vector>

#include "engine/base/map.h"
#include "engine/space/color.h"
#include "game/screens/cards/chances/drop_chances.h"
#include "game/services/assets/asset_contract.h"
#include "game/ui/framework/data_view.h"

namespace engine {
class Label;
class RectTransform;
}  // namespace engine

namespace game {

class AssetsManager;

class ItemChanceView : public UiElement {
    REFLECTED(ItemChanceView, UiElement)
    static void Describe(Fields<ItemChanceView>& fields);

public:
    void Initialize(float chance, ItemData& item);  // The chance is in percent.

private:
    void OnEnable() override;
    Task<> InfoButtonClick();

    Ref<BaseDataContainer> _dataContainer;
    Ref<Label> _chance;
    Ref<Button> _infoButton;
    Ref<ItemData> _itemData;
};

class RarityChanceView : public UiElement {
    REFLECTED(RarityChanceView, UiElement)
    static void Describe(Fields<RarityChanceView>& fields);

public:
    // The new rows replace those of an earlier call. They may come some frames later.
    void Initialize(const CaseData& data, RarityInfo rarity, bool isRandom);

private:
    void Construct(Needs needs) { needs(_itemsManager, _assetsManager); }
    Task<> AddRows(RarityChances group);

    AddressableInstantiateContract<ItemChanceView> _itemChanceView;
    Ref<Label> _rarity, _chance;
    Ref<RectTransform> _parent;           // It lays the rows out.
    Map<RarityInfo, std::string> _names;  // Keys of translations.
    Map<RarityInfo, Color> _colors;

    std::vector<Ref<UiElement>> _rows;
    int _version = 0;  // Each Initialize raises it, so that an earlier one that still waits gives up.
    const ItemsManager* _itemsManager = nullptr;
    AssetsManager* _assetsManager = nullptr;
};

class AllChanceScreen : public AbstractScreen {
    REFLECTED(AllChanceScreen, AbstractScreen)
    static void Describe(Fields<AllChanceScreen>& fields);

public:
    // Shows the random pools or the guaranteed ones. The new groups replace those of an earlier opening.
    void Initialize(const CaseData& data, std::vector<RarityInfo> rarities, bool isRandom);

private:
    void Construct(Needs needs) { needs(_assetsManager); }
    Task<> AddGroups(Ref<const CaseData> data, std::vector<RarityInfo> rarities, bool isRandom);

    AddressableInstantiateContract<RarityChanceView> _rarityChanceView;
    Ref<RectTransform> _list;  // It scrolls, and each opening begins at its top.

    std::vector<Ref<UiElement>> _groups;
    int _version = 0;  // Each Initialize raises it, so that an earlier one that still waits gives up.
    AssetsManager* _assetsManager = nullptr;
};

}  // namespace game
