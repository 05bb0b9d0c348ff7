/*
 * Plays the part of a person at the phone: reads from the game's services what is worth doing,
 * then does it by tapping. GoHome is the hub, since errands start from the home screen and may
 * leave him anywhere. RunErrands calls the errands one after another and repeats each while it
 * reports success, and EnterDuel and Fight take him through a duel from the Play button to its
 * result. An errand that can't go on returns false and is left for later, while a player who can't
 * reach home, a duel or its end gives up with an exception.
 */
#include "playtest/game/career/career_player.h"

#include "engine/base/format.h"
#include "engine/input/input.h"
#include "engine/scene/scenes.h"
#include "engine/ui/ui.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/duel/game_manager.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/items/prices/purchases_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/progression/upgrades/affordable_upgrades.h"
#include "game/progression/upgrades/upgrade_attributes.h"
#include "game/progression/upgrades/upgrade_formula_nodes.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/screens/cards/card_container.h"
#include "game/screens/shell/popups/popups_controller.h"
#include "game/services/scene_data/data_manager.h"
#include "game/shop/offers/offers_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/framework/ui_manager.h"
#include "game/ui/loading/loading_screen.h"
#include "game/wall_meta/wall_manager.h"
#include "playtest/game/duel_player.h"
#include "playtest/game/menu_ways.h"
#include "playtest/script/elements.h"

namespace playtest {

using namespace game;

namespace {

constexpr double LongestWayHome = 300, LongestDuel = 1200, LongestSearch = 30;  // seconds
constexpr double LookSeconds = 0.5, UpgradeSeconds = 3;
// He keeps so many coins for what he wears and for his wall. The rest goes into wooden cases and spare cards.
constexpr int32_t KeptCoins = 3000;
constexpr int MostRepeats = 12;  // of one errand between two duels

// Column first, then row, as the taps on the wall need it: column 2 and row 1 give WallSlot_2_1.
std::string GetSlotName(int column, int row) { return Format("WallSlot_{0}_{1}", column, row); }

}  // namespace

// ---- finding his way

bool CareerPlayer::IsInDuel() {
    // A duel is on from the moment the loading screen is gone until Victory or Defeat appears. So
    // the result screen no longer counts, and GoHome may tap it away.
    return _phone.Get<DataManager>().GetData<Legacy::GameManager>(Legacy::GameManager::Id) &&
           !_phone.Get<UiManager>().ContainsUiElement<LoadingScreen>() &&
           !_phone.GetApplication().scenes->FindObject("Victory") &&
           !_phone.GetApplication().scenes->FindObject("Defeat");
}

bool CareerPlayer::IsAtHome() {
    // The director can be missing, and then he isn't at home. It isn't enough that Play can be
    // pressed: the popups have to be at rest, and FindPointedAt must find nothing that he is to
    // tap first.
    const auto* director = _phone.Get<DataManager>().GetData<PopupsController>(PopupsController::DataID);
    return director && director->IsIdle() && FindPressable(Ui::Current(), {"Safe/Play"}) &&
           !FindPointedAt(Ui::Current());
}

bool CareerPlayer::HasPassed(std::string_view tutorial) {
    return _phone.Get<TutorialManager>().IsTutorialSequenceCompleted(tutorial);
}

bool CareerPlayer::HasSpareCoins() {
    // Exactly 3000 coins aren't spare, 3001 are. The price plays no part here, so one purchase may
    // take him below the sum he keeps.
    return _phone.Get<InventoriesManager>().GetItemAmount(Constants::SoftCurrencyId) > KeptCoins;
}

// Lists the screen at the moment of failure, because the exception is all that is left of it.
// PlayDay catches only Phone::Killed, so this error goes through to its caller.
void CareerPlayer::GiveUp(const std::string& reason) {
    std::string text = reason + ". On the screen, from front to back:";
    for (const ShownElement& element : Ui::Current().ListShown())
        text +=
            Format("\n  {0} \"{1}\"{2}", element.path, element.text, element.pressable ? "" : " (can't be pressed)");
    throw std::runtime_error(text);
}

void CareerPlayer::GoHome() {
    // He looks twice, because a tutorial begins a moment after the menu has come to rest.
    bool wasAtHome = false;
    // Also ends when a duel begins, so callers who need the home screen have to ask IsInDuel
    // afterwards.
    for (const double end = _phone.GetTime() + LongestWayHome; !IsInDuel();) {
        if (_phone.GetTime() > end) GiveUp("The player finds no way home");
        const bool isAtHome = IsAtHome();
        // The exchange stands on the left so that each look is remembered. He returns only after
        // two looks in a row at the home screen: with home, popup, home, home he returns at the
        // fourth.
        if (std::exchange(wasAtHome, isAtHome) && isAtHome) return;
        // At home he looks for no further way and only lets time pass, which puts LookSeconds
        // between the two looks. He also waits when no way is found, as the screen may still be
        // changing.
        const auto pixel = isAtHome ? std::nullopt : FindWayHome(Ui::Current(), _phone.Get<UiManager>());
        pixel ? _phone.Tap(*pixel) : _phone.Pass(LookSeconds);
    }
}

// ---- duels

void CareerPlayer::EnterDuel() {
    constexpr int MostTries = 5;
    // Five full tries are made, and he gives up when a sixth would begin.
    for (int tries = 0; !IsInDuel(); ++tries) {
        if (tries == MostTries) GiveUp("Play begins no duel");
        GoHome();
        // GoHome may have ended in a duel, so this is asked again before Play is pressed. The
        // result of the wait isn't needed, because the loop's condition asks the same.
        if (!IsInDuel() && _phone.TryTap("Safe/Play")) _phone.WaitUntil([this] { return IsInDuel(); }, LongestSearch);
    }
}

void CareerPlayer::Fight(uint64_t seed) {
    bool isBooked = false;
    // Subscribed before the first move, so that the booking can't be missed. The handler writes to
    // a local variable and ends with this method.
    const auto onPlayed = _phone.Get<ArenaManager>().OnMatchPlayed.Subscribe([&](bool) { isBooked = true; });
    DuelPlayer fighter(_phone.GetApplication(), seed);
    const double end = _phone.GetTime() + LongestDuel;
    while (!isBooked) {
        if (_phone.GetTime() > end) GiveUp("The duel doesn't end");
        fighter.Play();
        _phone.Frame();
    }
    // The fingers are lifted before the wait, so that no touch of the fight is still held when the
    // result appears.
    fighter.Lift();
    if (!_phone.WaitUntil([this] { return !IsInDuel(); }, LongestSearch)) GiveUp("The duel shows no result");
}

// ---- errands

void CareerPlayer::RunErrands() {
    // If this ends in a duel, the condition of the inner loop skips all the errands.
    GoHome();
    // Tasks are claimed first, so that the errands after them can already spend what they brought.
    for (const auto errand : {&CareerPlayer::ClaimTasks, &CareerPlayer::BuyCase, &CareerPlayer::ImproveGear,
                              &CareerPlayer::BuildWall, &CareerPlayer::TakeLevelRewards}) {
        bool goesOn = true;
        // An errand that succeeds twice is tried a third time and ends with false. The limit stops
        // one that reports success again and again.
        for (int repeats = 0; goesOn && repeats < MostRepeats && !IsInDuel(); ++repeats) {
            goesOn = (this->*errand)();
            // The next errand counts on the home screen. Asking first saves the two looks of
            // GoHome when he is there already.
            if (!IsAtHome()) GoHome();
        }
    }
}

void CareerPlayer::LookAtLeague() {
    if (!IsInDuel() && HasPassed(Constants::LeaguesTutorialSequenceId) && _phone.TryTap("ButtonsPanel/Leagues"))
        _phone.Pass(LookSeconds);
    GoHome();
}

bool CareerPlayer::TakeLevelRewards() {
    const ProgressManager& progress = _phone.Get<ProgressManager>();
    // Asks the service afresh at each call, so the same test serves to decide on the tap and to
    // wait for its effect.
    const auto isPaid = [&] { return progress.LastRewardedLevel() >= progress.CurrentLevel(); };
    return !isPaid() && _phone.TryTap("Top level/Level") && _phone.WaitUntil(isPaid, UpgradeSeconds);
}

bool CareerPlayer::ClaimTasks() {
    // The badge is checked first, so that he doesn't open the tasks when nothing is due.
    if (FindActive("Home/Safe/Tasks/Badge").empty() || !_phone.TryTap("Home/Safe/Tasks")) return false;
    bool hasClaimed = false;
    while (ClaimShownTask()) hasClaimed = true;
    // Whatever the open tab offers has been claimed by now, so only tabs that still show a badge
    // are opened. The names are strings and not literals, so that the path can be added to them.
    for (const std::string tab : {"Daily tab", "Main tab"})
        if (!FindActive(tab + "/Badge").empty() && _phone.TryTap(tab))
            while (ClaimShownTask()) hasClaimed = true;
    return hasClaimed;
}

bool CareerPlayer::ClaimShownTask() {
    // Other objects may be called Ready too, so a mark counts only if its parent is a Milestone.
    const auto tasks = FindActive("State/Claim"), milestones = FindActive("Ready");
    const auto milestone = std::ranges::find_if(
        milestones, [](const SceneObject* mark) { return mark->GetParent()->GetName().starts_with("Milestone"); });
    if (tasks.empty() && milestone == milestones.end()) return false;
    // Tasks go before milestones. The Ref lets the wait below notice that the claim has destroyed
    // the object, which a plain pointer couldn't tell.
    const Ref<const SceneObject> sign(tasks.empty() ? *milestone : tasks.front());
    // A task's sign is itself tapped, but a milestone is taken with the Take object beside its
    // mark.
    if (!_phone.TryTap(tasks.empty() ? *sign->GetParent()->FindBelow("Take") : *sign)) return false;
    // Success means that the sign has gone. A tap without effect gives false after UpgradeSeconds,
    // which ends the loops in ClaimTasks.
    return _phone.WaitUntil([&] { return !sign || !sign->IsActive(); }, UpgradeSeconds);
}

// Keys go first. Gems go into rare cases, and spare coins into wooden ones. When these have no card left that he can use,
// he saves for epic cases.
bool CareerPlayer::BuyCase() {
    // The offer's name is hashed to ask whether it is worth buying, and the button is what he taps
    // in the shop. An offer for a key and one without may share a button.
    struct Choice {
        const char* offer;
        const char* button;
    };
    if (!HasPassed(Constants::MarketTutorialSequenceId)) return false;
    // The order is the priority, as the first offer that passes both tests below is taken. The
    // wooden case is added last and so comes after all others.
    std::vector<Choice> choices{{"LegendaryCaseForKey", "Cards/Legendary/Buy"},
                                {"GoldenCaseForKey", "Cards/Golden/Buy"},
                                {"IronCaseForKey", "Cards/Iron/Buy"},
                                {"IronCaseOffer", "Cards/Iron/Buy"},
                                {"GoldenCaseOffer", "Cards/Golden/Buy"}};
    if (HasSpareCoins()) choices.push_back({"WoodenCaseOffer", "Cases/Wooden/Buy"});
    const auto choice = std::ranges::find_if(choices, [this](const Choice& one) {
        const OffersManager& offers = _phone.Get<OffersManager>();
        const OfferData* offer = offers.GetOfferData(UID::Hash(one.offer));
        return offers.HasUsefulCards(*offer) && _phone.Get<PurchasesManager>().CanPurchase(offer->Price()).GetResult();
    });
    if (choice == choices.end() || !_phone.TryTap("ButtonsPanel/Shop")) return false;
    // The shop needs a moment to show its buttons, so the tap has to wait for this one.
    if (!_phone.WaitUntil([&] { return !FindActive(choice->button).empty(); }, UpgradeSeconds)) return false;
    if (!_phone.TryTap(*FindActive(choice->button).front())) return false;
    // Not every purchase has to ask for confirmation, so a missing button is no failure. The
    // errand reports that Buy was tapped, and MostRepeats bounds how often that can happen.
    if (const auto pixel = FindPressable(Ui::Current(), {"Confirm"})) _phone.Tap(*pixel);
    return true;
}

// ---- gear

std::vector<OwnedCard> CareerPlayer::ListCards() {
    const UpgradeManager& upgrades = _phone.Get<UpgradeManager>();
    std::vector<OwnedCard> cards;
    for (const auto& item : _phone.Get<InventoriesManager>().GetItems()) {
        const ItemData* data = _phone.Get<ItemsManager>().GetItemData(item->Id());
        const auto* key = data ? data->GetAttribute<StaticsTag, UpgradeKeyAttribute>() : nullptr;
        const auto* kind = data ? data->GetAttribute<StaticsTag, EquipmentTypeAttribute>() : nullptr;
        const auto* power = data ? data->GetAttribute<CharacteristicsTag, PowerAttribute>() : nullptr;
        // Only items with an upgrade key, a kind and a power are cards that he can compare.
        if (!key || !kind || !power) continue;
        const int32_t level = upgrades.GetUpgradeLevel(key->Value());
        // Each card is counted by itself, so two cards may reckon with the same coins. After one
        // of them is upgraded, the list has to be made again.
        const int32_t more = AffordableUpgrades::Count(*data, upgrades, _phone.Get<PurchasesManager>(), {}).Levels;
        // The reachable power is that of the level after all affordable upgrades: level 2 with 3
        // more is reckoned at 5.
        cards.push_back(
            {.id = item->Id(),
             .kind = &kind->GetType(),
             .level = level,
             .maxLevel = upgrades.GetMaxUpgradeLevel(key->Value()),
             .affordableLevels = more,
             .reachablePower = power->GetValueWithContext(FormulaContext().Set<SelfUpgradeLevel>(level + more)),
             .isWorn = _phone.Get<EquipmentsManager>().CheckEquipped(item->Id())});
    }
    return cards;
}

// Of each kind he wears and upgrades the card that can become the strongest. Spare coins go into the other cards.
bool CareerPlayer::ImproveGear() {
    if (!HasPassed(Constants::UpgradeTutorialSequenceId)) return false;
    std::vector<OwnedCard> cards = ListCards();
    // The strongest come first. At equal power the worn card wins, so he doesn't swap equal cards
    // back and forth, and the id settles the rest.
    std::ranges::sort(cards, std::greater(),
                      [](const OwnedCard& card) { return std::tuple(card.reachablePower, card.isWorn, card.id); });
    for (const OwnedCard& card : cards) {
        // The list is sorted, so the first card of a kind is its best. If he wears one that can
        // reach 50 and owns another that can reach 60, the second is upgraded and put on.
        const bool isBest = std::ranges::find(cards, card.kind, &OwnedCard::kind)->id == card.id;
        if (isBest && (!card.isWorn || card.affordableLevels > 0)) return ImproveCard(card, !card.isWorn);
    }
    // Here each best card is worn and has no affordable level, so what is found is one of the
    // others, the strongest first.
    const auto spare = std::ranges::find_if(cards, [](const OwnedCard& card) { return card.affordableLevels > 0; });
    return spare != cards.end() && HasSpareCoins() && ImproveCard(*spare, false);
}

bool CareerPlayer::ImproveCard(const OwnedCard& card, bool shouldWear) {
    const SceneObject* tile = nullptr;
    // Called again and again until the inventory shows the card, so the pointer is cleared each
    // time and can't stay from an earlier look.
    const auto findTile = [&] {
        tile = nullptr;
        for (const CardContainer* one : _phone.GetApplication().scenes->FindComponents<CardContainer>())
            if (const auto* item = one->LastData().As<Item>(); !tile && item && item->Id() == card.id)
                tile = one->GetObject().FindBelow("Press");
        return tile != nullptr;
    };
    if (!_phone.TryTap("ButtonsPanel/Inventory") || !_phone.WaitUntil(findTile, UpgradeSeconds)) return false;
    if (!_phone.TryTap(*tile)) return false;
    if (card.affordableLevels > 0) {
        // One affordable level and several are bought with different buttons.
        if (!_phone.TryTap(card.affordableLevels > 1 ? "All levels/Buy" : "Upgrade/Buy")) return false;
        // The upgrade gets time to play out before Equip is looked for.
        _phone.Pass(UpgradeSeconds);
    }
    return !shouldWear || _phone.TryTap("Buttons/Equip");
}

// ---- the wall

bool CareerPlayer::BuildWall() {
    WallManager& wall = _phone.Get<WallManager>();
    if (!HasPassed(Constants::WallTutorialSequenceId) || !(wall.AnyReady() || wall.AnyAffordable())) return false;
    if (!_phone.TryTap("ButtonsPanel/Wall")) return false;
    _phone.Pass(LookSeconds);
    // Kept in a variable, because claiming and starting are both to be tried. In one expression
    // with ||, a successful claim would skip the start.
    const bool hasClaimed = ClaimBlocks();
    return StartCheapestBlock() || hasClaimed;
}

bool CareerPlayer::ClaimBlocks() {
    WallManager& wall = _phone.Get<WallManager>();
    // The taps themselves prove nothing, so success is read from the number of jobs, which falls
    // when a block is claimed.
    const int jobs = wall.JobCount();
    for (int column = 0; column < wall.Layout().ColumnCount(); ++column)
        for (int row = 0; row < WallLayout::Rows; ++row)
            if (wall.SlotJobState(column, row) == WallJobState::Ready) _phone.TryTap(GetSlotName(column, row));
    return wall.JobCount() < jobs;
}

bool CareerPlayer::StartCheapestBlock() {
    WallManager& wall = _phone.Get<WallManager>();
    const int jobs = wall.JobCount();
    std::string cheapest;
    // Starts above every price, so the first block that can be upgraded is taken. Among equal
    // prices the earlier slot stays: of 30, 20 and 20 bricks the second wins.
    int leastBricks = std::numeric_limits<int>::max();
    for (int column = 0; column < wall.Layout().ColumnCount(); ++column)
        for (int row = 0; row < WallLayout::Rows; ++row)
            if (wall.CanUpgrade(column, row) && wall.CostBricks(column, row) < leastBricks) {
                leastBricks = wall.CostBricks(column, row);
                cheapest = GetSlotName(column, row);
            }
    // An empty name means that no block can be upgraded. Otherwise it counts as done only when the
    // wall has one more job than before.
    return !cheapest.empty() && _phone.TryTap(cheapest) && _phone.TryTap("Window/Confirm") && wall.JobCount() > jobs;
}

}  // namespace playtest
