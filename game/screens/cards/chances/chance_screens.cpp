/*
 * Writes the counts and chances of a case into the labels of a summary and keeps what the full
 * table will need. Each Initialize passes through Begin, which stores the case, the card and the
 * kind of pools and empties _rarityList. It must therefore run before a subclass adds a rarity.
 * OpenInfo later hands the stored case, list and flag to AllChanceScreen.
 */
#include "game/screens/cards/chances/chance_screens.h"

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/groups.h"
#include "engine/ui/label.h"
#include "game/core/localization/localization.h"
#include "game/items/items_manager.h"
#include "game/progression/cases/cases_config.h"
#include "game/screens/cards/chances/chance_table.h"
#include "game/ui/buttons/button.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

using enum RarityInfo;

REGISTER(ChanceScreen)
void ChanceScreen::Describe(Fields<ChanceScreen>& fields) { FIELDS(_amountLabel, _cnanceButton); }

void ChanceScreen::Begin(const CaseData& data, AlphaGroup* card, bool isRandom) {
    _parentCanvasGroup = card;
    _rarityList.clear();
    _caseData = &data;
    _isRandom = isRandom;
}

void ChanceScreen::WriteAmount(std::string_view key, int32_t amount) const {
    _amountLabel->SetText(Format("{0} {1}", Localization::GetTranslation(key), amount));
}

void ChanceScreen::OnEnable() {
    AbstractScreen::OnEnable();
    OnClick(_cnanceButton, &ChanceScreen::OpenInfo);
}

void ChanceScreen::OnDisable() {
    AbstractScreen::OnDisable();
    if (_parentCanvasGroup) _parentCanvasGroup->SetAlpha(1);
}

Task<> ChanceScreen::OpenInfo() {
    auto* table = co_await _uiManager->ShowUiElement<AllChanceScreen>(UiLayers::Popups);
    // The members are read after the wait, so the table gets the values of the latest Begin, even
    // if that ran while the table was loading.
    if (table && _caseData) table->Initialize(*_caseData, _rarityList, _isRandom);
}

REGISTER(SoloChanceScreen)
void SoloChanceScreen::Describe(Fields<SoloChanceScreen>& fields) { FIELDS(_pictures); }

void SoloChanceScreen::Initialize(const CaseData& data, RarityInfo rarity, AlphaGroup* card) {
    Begin(data, card, /*isRandom=*/false);
    const char* key = rarity == Epic        ? "Meta.IncludingWeapon.Epic"
                      : rarity == Rare      ? "Meta.IncludingWeapon.Rare"
                      : rarity == Legendary ? "Meta.IncludingWeapon.Legendary"
                                            : nullptr;
    if (!key) return;
    // The table gets this one group, and Begin's false flag makes it read the guaranteed pools.
    _rarityList.push_back(rarity);
    WriteAmount(key, CountGuaranteedCards(data, rarity, *_itemsManager));
    for (const auto& [pictured, picture] : _pictures) picture->SetActive(pictured == rarity);
}

namespace {

void WriteChance(Label& label, const CaseData& data, RarityInfo rarity) {
    // A weight is printed as a percentage with two decimals: 12.5 becomes 12.50%, and a rarity
    // without a pool becomes 0.00%.
    label.SetText(Format("{0:0.00}%", GetPoolChance(data, rarity)));
}

}  // namespace

REGISTER(RandomChanceScreen)
void RandomChanceScreen::Describe(Fields<RandomChanceScreen>& fields) {
    FIELDS(_commonAmountLabel, _rareAmountLabel, _epicAmountLabel);
}

void RandomChanceScreen::Summarize(const CaseData& data, AlphaGroup* card, std::initializer_list<RarityInfo> rarities) {
    Begin(data, card, /*isRandom=*/true);
    // The groups follow the order of the pools, not that of `rarities`. Pools of Rare with weight
    // 30, Common with 70 and Epic with 0 give Rare, then Common.
    for (const auto& pool : data.DropDatas)
        for (const RarityInfo rarity : rarities)
            if (IsRarity(pool->Id, rarity) && pool->Weight > 0) _rarityList.push_back(rarity);
    WriteAmount("Meta.IncludingCards", CountRandomCards(data));
    WriteChance(*_commonAmountLabel, data, Common);
    WriteChance(*_rareAmountLabel, data, Rare);
    WriteChance(*_epicAmountLabel, data, Epic);
}

REGISTER(MultiChanceScreen)
void MultiChanceScreen::Describe(Fields<MultiChanceScreen>& fields) { FIELDS(_epicElements); }

void MultiChanceScreen::Initialize(const CaseData& data, AlphaGroup* card) {
    Summarize(data, card, {Common, Rare, Epic});
    // If there are several epic pools, the last one decides, just as it does in GetPoolChance. So
    // the elements agree with the epic label: a last weight of 5 shows them beside 5.00%, and 0
    // hides them beside 0.00%.
    for (const auto& pool : data.DropDatas)
        if (IsRarity(pool->Id, Epic))
            for (const auto& element : _epicElements) element->SetActive(pool->Weight > 0);
}

REGISTER(LegendMultiChanceScreen)
void LegendMultiChanceScreen::Describe(Fields<LegendMultiChanceScreen>& fields) { FIELDS(_legendAmountLabel); }

void LegendMultiChanceScreen::Initialize(const CaseData& data, AlphaGroup* card) {
    // Legendary has to be in this list for its pools to get a group in the table. Summarize writes
    // the other three chances, so the fourth label is filled here.
    Summarize(data, card, {Common, Rare, Epic, Legendary});
    WriteChance(*_legendAmountLabel, data, Legendary);
}

}  // namespace game
