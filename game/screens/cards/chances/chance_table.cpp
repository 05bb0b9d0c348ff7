/*
 * Builds a nested table from pooled views: AllChanceScreen adds a group for each rarity it is
 * given, and each group adds a row for each item that RarityChances::Of returns. Both levels load
 * their elements one at a time. Initialize releases the old elements and starts a coroutine, which
 * raises _version and compares it with its own copy after each wait. A tap on a row opens the info
 * screen of its item.
 */
#include "game/screens/cards/chances/chance_table.h"

#include <cmath>
#include <utility>

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/label.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/ui.h"
#include "game/core/localization/localization.h"
#include "game/items/items_manager.h"
#include "game/items/weapon_kind.h"
#include "game/progression/cases/cases_config.h"
#include "game/screens/cards/card_info_screen.h"
#include "game/services/assets/assets_manager.h"
#include "game/ui/buttons/button.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

namespace {

// Their templates switch _autoRelease off, so that they stay with their owner while the table is hidden.
void ReleaseAll(std::vector<Ref<UiElement>>& elements) {
    // The list is emptied before the first release, so code reached from Release finds no released
    // element in it, and Append counts from 0 again.
    for (const auto& element : std::exchange(elements, {}))
        if (element) element->Release();
}

// An element from the pool may already lie anywhere among its siblings.
void Append(std::vector<Ref<UiElement>>& elements, UiElement& element) {
    // The size before the insertion is the new index: the first element gets 0, the third gets 2.
    element.GetObject().SetSiblingIndex(static_cast<int>(elements.size()));
    elements.emplace_back(&element);
}

}  // namespace

REGISTER(ItemChanceView)
void ItemChanceView::Describe(Fields<ItemChanceView>& fields) { FIELDS(_dataContainer, _chance, _infoButton); }

void ItemChanceView::Initialize(float chance, ItemData& item) {
    _itemData = &item;
    // Rounding to four decimals comes before the test for a whole number, so 25.00001 is shown as
    // 25%, while 12.5 is shown as 12.5000%.
    const double rounded = Round(static_cast<double>(chance) * 10'000) / 10'000;
    _chance->SetText(Format(rounded == std::trunc(rounded) ? "{0:0}%" : "{0:0.0000}%", rounded));
    _dataContainer->Initialize(&item);
}

void ItemChanceView::OnEnable() {
    UiElement::OnEnable();
    OnClick(_infoButton, &ItemChanceView::InfoButtonClick);
}

Task<> ItemChanceView::InfoButtonClick() {
    // The item is copied before the wait, during which Initialize may give this row another one.
    const Ref<ItemData> item = _itemData;
    const Type& type = IsWeapon(*item) ? TypeOf<CardWeaponInfoScreen>() : TypeOf<CardInfoScreen>();
    if (auto* screen = co_await _uiManager->ShowUiElement<CardInfoScreen>(UiLayers::Popups, type))
        screen->Initialize(item);
}

REGISTER(RarityChanceView)
void RarityChanceView::Describe(Fields<RarityChanceView>& fields) {
    FIELDS(_itemChanceView, _rarity, _chance, _parent, _names, _colors);
}

void RarityChanceView::Initialize(const CaseData& data, RarityInfo rarity, bool isRandom) {
    if (const std::string* key = _names.Find(rarity)) _rarity->SetText(Localization::GetTranslation(*key));
    if (const Color* color = _colors.Find(rarity)) _rarity->SetColor(*color);
    RarityChances group = RarityChances::Of(data, rarity, isRandom, *_itemsManager);
    _chance->SetText(Format("{0} {1}%", Localization::GetTranslation("Meta.DropRateInfo"), group.Chance));
    // The old rows must go before AddRows starts, because Append takes its index from the size of
    // this list.
    ReleaseAll(_rows);
    AddRows(std::move(group)).Forget();
}

// The group is taken by value, since the coroutine can outlive the call that started it and a
// reference could dangle after the first wait.
Task<> RarityChanceView::AddRows(RarityChances group) {
    const int version = ++_version;
    for (const auto& [item, chance] : group.Rows) {
        _assetsManager->EnqueueContract(_itemChanceView);
        ItemChanceView* row = co_await _assetsManager->GetAsset(_itemChanceView);
        // This row came for a call that a newer one has replaced. It stands in no list yet, so it
        // has to be released here.
        if (version != _version) co_return row->Release();
        Append(_rows, *row);
        row->Initialize(chance, *item);
    }
    Layout& layout = Ui::Current().layout;
    // The rebuild goes from the inside out, as the outer layout depends on the size of the inner
    // one.
    layout.Rebuild(*_parent);
    if (auto* table = Cast<RectTransform>(GetTransform().GetParent())) layout.Rebuild(*table);
}

REGISTER(AllChanceScreen)
void AllChanceScreen::Describe(Fields<AllChanceScreen>& fields) { FIELDS(_rarityChanceView, _list); }

void AllChanceScreen::Initialize(const CaseData& data, std::vector<RarityInfo> rarities, bool isRandom) {
    ReleaseAll(_groups);
    _list->SetAnchoredPosition({0, 0});
    AddGroups(&data, std::move(rarities), isRandom).Forget();
}

Task<> AllChanceScreen::AddGroups(Ref<const CaseData> data, std::vector<RarityInfo> rarities, bool isRandom) {
    const int version = ++_version;
    for (const RarityInfo rarity : rarities) {
        _assetsManager->EnqueueContract(_rarityChanceView);
        RarityChanceView* group = co_await _assetsManager->GetAsset(_rarityChanceView);
        if (version != _version) co_return group->Release();
        // This starts the group's own loading without waiting for it, so the next group can appear
        // before these rows are complete.
        group->Initialize(*data, rarity, isRandom);
        Append(_groups, *group);
    }
}

}  // namespace game
