// The steps that set up a player's saves, and those that look into them.
#include <algorithm>

#include "engine/base/format.h"
#include "engine/content/content.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/core/localization/localization.h"
#include "game/items/counters/item_amount_display.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/items/weapon_kind.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/shop/offers/offers_config.h"
#include "game/tasks/daily_offers_manager.h"
#include "game/tokens/token_attributes.h"
#include "game/tokens/tokens_manager.h"
#include "game/wall_meta/wall_manager.h"
#include "playtest/game/services.h"

namespace playtest {
namespace {

using namespace game;

constexpr const char* Placement = "finger_script";

// A step without a number means 1, and a fraction is cut off: 2.7 counts as 2.
int GetCount(const Step& step) { return step.numbers.empty() ? 1 : static_cast<int>(step.numbers[0]); }

// Callers use the item's data without checking it again, so they rely on an unknown name failing
// here.
Task<int32_t> GetItemId(FingerScript& script, Step step) {
    const ItemsManager* items = co_await GetService<ItemsManager>(script, step);
    const int32_t id = UID::FromName(step.name).Id();
    if (!items->GetItemData(id)) script.Fail(step, "there is no such item");
    co_return id;
}

// The tokens are looked up in the config rather than in a service, so this needs no waiting and
// can be called inside an expression.
UID GetTokenId(const FingerScript& script, const Step& step) {
    const UID token = UID::FromName(step.name);
    if (!Content::Load<TokensConfig>("configs/tokens").ContainToken(token)) script.Fail(step, "there is no such token");
    return token;
}

Task<> GivenItem(FingerScript& script, Step step) {
    const int32_t id = co_await GetItemId(script, step);
    InventoriesManager* inventories = co_await GetService<InventoriesManager>(script, step);
    // The amount is set, not added: giving 5 of an item twice leaves the player with 5.
    inventories->SetItemAmount(id, GetCount(step), Placement);
}

Task<> GivenWorn(FingerScript& script, Step step) {
    const int32_t id = co_await GetItemId(script, step);
    const ItemsManager* items = co_await GetService<ItemsManager>(script, step);
    const auto* type = items->GetItemData(id)->GetAttribute<StaticsTag, EquipmentTypeAttribute>();
    // Checked before the item is given, so a step that fails here leaves the inventory as it was.
    if (!type) script.Fail(step, "this item can't be worn");
    // The item is put into the inventory before it is equipped. The step's number is its amount,
    // as in "given item".
    co_await GivenItem(script, step);
    EquipmentsManager* equipments = co_await GetService<EquipmentsManager>(script, step);
    equipments->EquipItem(*type, id);
    // A weapon is equipped a second time under the type of the fake weapon, so that both places
    // hold the same one.
    if (IsWeapon(*items->GetItemData(id))) equipments->EquipItem(TypeOf<FakeWeaponAttribute>(), id);
}

// These wins belong to earlier days, so today's chests stop counting until the restart.
Task<> GivenWins(FingerScript& script, Step step) {
    ArenaManager* arenas = co_await GetService<ArenaManager>(script, step);
    // The chests are disposed of before the first win is counted, otherwise these wins would fill
    // them. This happens even when the number of wins is 0.
    for (const TaskPtr& chest : (co_await GetService<DailyOffersManager>(script, step))->Tasks()) chest->Dispose();
    for (int win = 0; win < GetCount(step); ++win) {
        arenas->IncreasePlaysAmount(true);
        // The wall may not exist, and then only the arena counts the win. Otherwise each win is
        // also a complete match for the wall, begun and finished.
        if (WallManager* wall = WallManager::Instance()) {
            wall->BeginMatch();
            wall->OnMatchFinished();
        }
    }
}

// The road counts as paid up to the player's cups, though he gets nothing of it.
void SkipRoad(Container& container) {
    InventoriesManager& inventories = container.Get<InventoriesManager>();
    CasesManager& cases = container.Get<CasesManager>();
    ArenaManager& arenas = container.Get<ArenaManager>();
    const std::string items = inventories.CapturePurchaseState();
    const size_t queued = cases.CaseIdToObtainQueue().size();
    arenas.TryGetArenaReward(arenas.CurrentTrophies());
    arenas.UpdateTrophies();
    inventories.RestorePurchaseState(items);
    // New cases stand at the back of the queue. If 2 were waiting and the road added 3, the last
    // three are removed and the first two stay.
    while (cases.CaseIdToObtainQueue().size() > queued)
        cases.RemoveCaseFromQueue(CaseRef(cases.CaseIdToObtainQueue().back()));
}

// The weapon cases and the offers that come only once count as seen.
void SkipWeaponPopups(Container& container) {
    TokensManager& tokens = container.Get<TokensManager>();
    for (const int32_t token : {Constants::GetShotgunTokenId, Constants::GetRocketTokenId}) tokens.RegisterToken(token);
    // Offers without this attribute have no token to mark them as done, and are left alone.
    for (const auto& offer : Content::Load<OffersConfig>("configs/offers").Datas())
        if (const auto* made = offer->GetAttribute<StaticsTag, CompleteTokenIdAttribute>())
            tokens.RegisterToken(made->TokenId());
}

// Arenas count from 1, as on the screen. The player gets the cups with which the arena begins, unless the step names
// a number, and nothing is due.
Task<> GivenArena(FingerScript& script, Step step) {
    ArenaManager* arenas = co_await GetService<ArenaManager>(script, step);
    InventoriesManager* inventories = co_await GetService<InventoriesManager>(script, step);
    if (GetCount(step) < 1) script.Fail(step, "there is no such arena");
    const int32_t index = GetCount(step) - 1;
    // "given arena 3" means index 2 and the first cup of that arena, while "given arena 3 500"
    // gives 500 cups instead.
    const int32_t cups = step.numbers.size() > 1 ? static_cast<int32_t>(step.numbers[1]) : arenas->GetFirstCup(index);
    inventories->SetItemAmount(Constants::TrophiesCurrencyId, cups, Placement);
    // The unlocking is repeated until the arena is reached, and it fails as soon as a try unlocks
    // nothing, for example with too few cups. A player who is already further on isn't taken back.
    while (arenas->SelectedLeagueIndex() < index)
        if (!arenas->TryUnlockArenas(cups)) script.Fail(step, "this arena can't be unlocked");
    // In the first arena a new player has no road to skip, and the weapon popups stay due.
    if (index == 0) co_return;
    SkipRoad(*Application::Current().container);
    SkipWeaponPopups(*Application::Current().container);
}

Task<> GivenToken(FingerScript& script, Step step) {
    TokensManager* tokens = co_await GetService<TokensManager>(script, step);
    tokens->RegisterToken(GetTokenId(script, step), GetCount(step));
}

Task<> GivenLanguage(FingerScript& script, Step step) {
    // The code must match one of the list exactly, and an unknown one fails before the language is
    // changed.
    if (std::ranges::count(Localization::LanguageCodes(), step.name) == 0)
        script.Fail(step, "there is no such language");
    Localization::SetLanguage(step.name);
    co_return;
}

Task<> ExpectItem(FingerScript& script, Step step) {
    const int32_t id = co_await GetItemId(script, step);
    const int32_t amount = (co_await GetService<InventoriesManager>(script, step))->GetItemAmount(id);
    // The amount must be exactly the number, so more than expected fails as well.
    if (amount != GetCount(step)) script.Fail(step, Format("the player has {0}", amount));
}

// The step's name finds the counter on the screen, and its text names the item.
Task<> ExpectCounter(FingerScript& script, Step step) {
    const InventoriesManager* inventories = co_await GetService<InventoriesManager>(script, step);
    const int32_t amount = inventories->GetItemAmount(UID::FromName(step.text).Id());
    const std::string text = GetShown(script, step).text;
    // The counter's own format is applied to the real amount, so a counter that shortens large
    // numbers can still be compared.
    if (text != GetComponentOf<ItemAmountDisplay>(script, step).FormatAmount(amount))
        script.Fail(step, Format("it shows {0}, and the player has {1}", text, amount));
}

Task<> ExpectToken(FingerScript& script, Step step) {
    const int amount = (co_await GetService<TokensManager>(script, step))->GetTokenAmount(GetTokenId(script, step));
    if (amount != GetCount(step)) script.Fail(step, Format("the player has {0}", amount));
}

// The signs tell what a step takes: n a name, # a number, ? a number that may be left out, t a
// text. GetCount supplies the 1 for a count that is left out.
const Verbs verbs{
    {"given item", "n?", GivenItem},   {"given wins", "#", GivenWins},         {"given arena", "#?", GivenArena},
    {"given token", "n?", GivenToken}, {"given language", "n", GivenLanguage}, {"given worn", "n?", GivenWorn},
    {"expect-item", "n#", ExpectItem}, {"expect-token", "n#", ExpectToken},    {"expect-counter", "nt", ExpectCounter},
};

}  // namespace
}  // namespace playtest
