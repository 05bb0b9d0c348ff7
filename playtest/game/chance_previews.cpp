// The screens of chances take the name of a case: ./play --screen "AllChanceScreen IronCase"
#include <stdexcept>

#include "game/progression/cases/cases_config.h"
#include "game/screens/cards/chances/chance_screens.h"
#include "game/screens/cards/chances/chance_table.h"
#include "playtest/game/screen_preview.h"

namespace playtest {
namespace {

using namespace game;
using enum RarityInfo;

// Throws rather than returning nothing, so the fillers below can use the result without a check.
const CaseData& FindCase(const std::string& name) {
    const auto* found = FindPreviewData(name).As<CaseData>();
    if (!found) throw std::invalid_argument("\"" + name + "\" is no case");
    return *found;
}

// Serves two screens of the table below, so both must derive from RandomChanceScreen for the
// unchecked cast to hold.
void FillRandom(UiElement& screen, const std::string& what) {
    static_cast<RandomChanceScreen&>(screen).Initialize(FindCase(what), nullptr);
}

// The summary is that of the case's first guaranteed pool.
void FillGuaranteed(UiElement& screen, const std::string& what) {
    const CaseData& data = FindCase(what);
    const Type* pool = data.GuaranteedDropDatas.empty() ? nullptr : data.GuaranteedDropDatas.front()->Id;
    // The highest rarity is asked first, and whatever is neither Legendary nor Epic counts as
    // Rare, even a pool of Common cards.
    const RarityInfo rarity = IsRarity(pool, Legendary) ? Legendary : IsRarity(pool, Epic) ? Epic : Rare;
    static_cast<SoloChanceScreen&>(screen).Initialize(data, rarity, nullptr);
}

void FillTable(UiElement& screen, const std::string& what) {
    const CaseData& data = FindCase(what);
    std::vector rarities{Common, Rare, Epic, Legendary};
    // A rarity that the case can't give gets no row: chances of 70, 30, 0 and 0 leave Common and
    // Rare, in this order.
    std::erase_if(rarities, [&](RarityInfo rarity) { return GetPoolChance(data, rarity) <= 0; });
    static_cast<AllChanceScreen&>(screen).Initialize(data, rarities, /*isRandom=*/true);
}

// Each type must stand beside a filler that casts to it or to a base of it, as nothing checks the
// pair when the screen is filled.
const ScreenFiller fillers[] = {{TypeOf<MultiChanceScreen>(), FillRandom},
                                {TypeOf<LegendMultiChanceScreen>(), FillRandom},
                                {TypeOf<SoloChanceScreen>(), FillGuaranteed},
                                {TypeOf<AllChanceScreen>(), FillTable}};

}  // namespace
}  // namespace playtest
