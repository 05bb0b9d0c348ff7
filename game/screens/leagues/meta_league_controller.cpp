/*
 * Runs the menu's side of the weekly league: it prepares the league's record, reports a change of
 * the player's place, and settles a week that is over. OnEnable leads to Initialize, at once or
 * after an arena has been selected, and the calls that compare places rely on the state it sets. A
 * finished week goes through the end screen, whose OnEndLeague event comes back to EndLeague for
 * payment and the next league. A week that runs out later in the visit only causes a reload of the
 * menu, so a fresh Initialize handles it.
 */
#include "game/screens/leagues/meta_league_controller.h"

#include <map>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/base/serializer.h"
#include "engine/tasks/waits.h"
#include "game/core/ids/constants.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/rewards/rewards_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/screens/leagues/league_change_place_screen.h"
#include "game/screens/leagues/leagues_screen.h"
#include "game/screens/leagues/leagues_up_screen.h"
#include "game/screens/shell/new_bot_screen.h"
#include "game/screens/shell/popups/popups_controller.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/framework/ui_manager.h"
#include "game/ui/loading/loading_manager.h"

namespace game {

namespace {

constexpr float MenuReloadSeconds = 1.5f;

// A null screen counts as not shown, so the wait loops below end at once when no screen could be
// opened.
bool IsShown(const UiElement* screen) { return screen && screen->IsActiveAndEnabled(); }

// It belongs to the game, because a controller ends with its visit of the menu.
class QuietVisits : public Object {
    REFLECTED(QuietVisits, Object)
public:
    int32_t count = 0;
};
REGISTER(QuietVisits)

}  // namespace

REGISTER(MetaLeagueController)

int32_t& MetaLeagueController::ShowPopupCounter() {
    // The caller gets a reference into the application's container, so a change made through it
    // outlasts this controller. The count is 0 when the object is first registered.
    return Application::Current().container->GetOrRegister<QuietVisits>().count;
}

void MetaLeagueController::Construct(Needs needs) {
    needs(_leaguesManager, _databaseManager, _arenaManager, _dataManager, _uiManager, _inventoriesManager,
          _analyticsManager, _tutorialManager, _rewardsManager, _loadingManager, _tokensManager);
}

void MetaLeagueController::OnEnable() {
    _dataManager->SetData(DataID, this);
    WhileEnabled(_leaguesManager->OnForceEndLeague.Subscribe([this] { ReloadMetaScene().Forget(); }));
    if (_arenaManager->SelectedLeagueIndex() != 0)
        Initialize();
    else
        _onArenaSelected = _arenaManager->OnArenaSelected.Subscribe([this] { TryInitialize(); });
}

void MetaLeagueController::OnDisable() {
    _onArenaSelected = {};
    _onEndLeague = {};
    _leaguesUpScreen = nullptr;
}

// The player may have been away to set the phone's date right.
void MetaLeagueController::OnAppFocus(bool hasFocus) {
    if (hasFocus) _leaguesManager->CorrectDates();
}

void MetaLeagueController::TryInitialize() {
    // The subscription ends first, because a second run of Initialize would replace
    // _previousPlayer in the middle of the visit.
    _onArenaSelected.Unsubscribe();
    Initialize();
}

// The manager has read the saved league at its start, and has no record when there was none that it could use.
void MetaLeagueController::Initialize() {
    _isLeagueEnd = false;
    if (const SaveLeagueData* record = _leaguesManager->SaveLeaguesData()) {
        // The copy is taken before the cups are recalculated, and stays the base for comparing
        // places during this visit.
        _previousPlayer = record->PreviousPlayerData;
        _leaguesManager->CalculateMembersCups();
        _isLeagueEnd = _leaguesManager->IsWeekOver();
    } else {
        // Nobody is carried over and no league was won, hence the empty list and false. The record
        // is dereferenced on the next line, so this call must leave one behind.
        _leaguesManager->GenerateNewLeague({}, false);
        _previousPlayer = _leaguesManager->SaveLeaguesData()->PreviousPlayerData;
    }
    if (!_tutorialManager->IsTutorialSequenceCompleted(Constants::LeaguesTutorialSequenceId)) _canStartTutorial = true;
    // Set last, because IsPlayerPlaceChanged waits for this flag and then reads the record and
    // _previousPlayer.
    _isInitialized = true;
}

// A league that was found over has its screen in this visit. Asking again could load the menu without end.
bool MetaLeagueController::TryEndWeek() {
    if (!_isInitialized || _isLeagueEnd || !_leaguesManager->IsWeekOver()) return false;
    // The reload is not started directly here: OnEnable has bound ReloadMetaScene to the manager's
    // OnForceEndLeague event.
    _leaguesManager->ForceEndLeague();
    return true;
}

// The next visit of the menu finds that the week is over.
Task<> MetaLeagueController::ReloadMetaScene() {
    // The first call sets the flag and goes on, and later calls find it set and return. Nothing
    // clears it, so one controller asks for one load at most.
    if (std::exchange(_isReloading, true)) co_return;
    // The ranking may ask while its screen is still being enabled, and the load may destroy the menu at once.
    co_await NextFrame(UntilDisabled());
    if (auto* screen = _uiManager->GetUiElement<LeaguesScreen>(); IsShown(screen)) {
        _uiManager->HideUiElement(screen);
        if (auto* tabs = _uiManager->GetUiElement<NewBotScreen>()) tabs->OpenMenu();
    }
    _arenaManager->ForgetLastDuel();
    _loadingManager->Load(_loadingManager->MetaLoadingData(), MenuReloadSeconds).Forget();
}

// ---- a change of place

Task<bool> MetaLeagueController::IsPlayerPlaceChanged() {
    // The first arena is answered before the wait below, since Initialize does not run there and
    // the caller would hang until the player leaves it. A week that is over has its own screen, so
    // a change of place is not reported as well.
    if (_arenaManager->SelectedLeagueIndex() == 0 || _isLeagueEnd) co_return false;
    if (!_isInitialized) co_await Until([this] { return _isInitialized; });
    co_return PlayerPlaceChangedAmount() != 0;
}

int32_t MetaLeagueController::PlayerPlaceChangedAmount() {
    // The index is stored as well as compared, because WaitLoadChancePlayerPlace shows it later.
    // The result has no direction: a move from index 7 to 4 gives 3, and so does one from 4 to 7.
    _currentPlayerIndex = _leaguesManager->SaveLeaguesData()->GetPlayerIndex();
    return std::abs(_currentPlayerIndex - _previousPlayer.Index);
}

Task<> MetaLeagueController::WaitLoadChancePlayerPlace() {
    // PlayerPlaceChangedAmount must have run before this, directly or through
    // IsPlayerPlaceChanged, or _currentPlayerIndex is still 0 or out of date.
    _changePlaceScreen = co_await _uiManager->ShowUiElement<LeagueChangePlaceScreen>(UiLayers::Popups);
    if (_changePlaceScreen)
        _changePlaceScreen->ShowResult(_previousPlayer.Cups, _currentPlayerIndex, _previousPlayer.Index);
    co_await NextFrame();
}

Task<> MetaLeagueController::WaitChancePlayerPlace() {
    while (IsShown(_changePlaceScreen.Get())) co_await NextFrame();
}

// ---- the end of the week

Task<> MetaLeagueController::SpawnLeagueEndScreen() {
    _leaguesUpScreen = co_await _uiManager->ShowUiElement<LeaguesUpScreen>(UiLayers::Popups);
    if (!_leaguesUpScreen) co_return;
    // The handler is bound before the screen is told to start, so its answer cannot be missed.
    _onEndLeague = _leaguesUpScreen->OnEndLeague.Subscribe(
        [this](bool isLeagueUp, int32_t playerPlace) { EndLeague(isLeagueUp, playerPlace); });

    const LeagueData& league = *_leaguesManager->GetCurrentLeagueData();
    // Reaching the threshold is enough: with 500 cups required, 500 moves the player up and 499
    // does not.
    const bool isLeagueUp = GetPlayerCups() >= league.LeagueCupsAmount;
    // The screen's own sequence is not awaited here. The caller uses WaitEndLeague to wait until
    // it has closed.
    _leaguesUpScreen->EndLeague(league, _leaguesManager->GetLeagueAfter(isLeagueUp), isLeagueUp).Forget();
    co_await NextFrame();
}

// OnDisable clears the reference, which also makes this condition false.
Task<> MetaLeagueController::WaitEndLeague() {
    while (IsShown(_leaguesUpScreen.Get())) co_await NextFrame();
}

void MetaLeagueController::EndLeague(bool isLeagueUp, int32_t playerPlace) {
    // The lambda captures the arguments by reference, so it must run before ProvideTogether
    // returns.
    _databaseManager->ProvideTogether([&] { PayAndBeginNextLeague(isLeagueUp, playerPlace); });
}

// The rewards are formulas of the current league, so they are paid before the next one begins.
void MetaLeagueController::PayAndBeginNextLeague(bool isLeagueUp, int32_t playerPlace) {
    if (playerPlace == 1) _tokensManager->RegisterToken(Constants::LeagueFirstPlaceTokenId);
    // A null pointer means that this place earns nothing, and the league still goes on to its end.
    if (const ComplexReward* reward = _leaguesManager->GetCurrentLeagueData()->GetLeagueReward(playerPlace))
        PayReward(*reward);
    if (auto* director = _dataManager->GetData<PopupsController>(PopupsController::DataID))
        director->WaitAndShowPopup(true, false);

    // The members are copied out while the old league is still in the record. The report also
    // reads the old league, so GenerateNewLeague has to stay last.
    const std::vector<LeagueMemberData> remainingMembers = ChooseRemainingMembers(isLeagueUp);
    if (isLeagueUp) _tokensManager->RegisterToken(Constants::LeagueUpTokenId);
    ReportLeagueEnd(isLeagueUp, playerPlace);
    _leaguesManager->GenerateNewLeague(remainingMembers, isLeagueUp);
}

int32_t MetaLeagueController::GetPlayerCups() const {
    return _inventoriesManager->GetItemAmount(Constants::TrophiesCurrencyId);
}

void MetaLeagueController::PayReward(const ComplexReward& reward) {
    auto* flyIns = _dataManager->GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID);
    for (const auto& part : reward.Rewards()) {
        // Only item rewards have something to fly in, and without the animation controller none
        // do. Either way the part is received below.
        if (const auto* item = Cast<ItemReward>(part.get()); item && flyIns)
            flyIns->Animate(item->ItemId(), item->Amount(), GetTransform());
        _rewardsManager->TryReceive(part, InventoryRewardSource()).Forget();
    }
}

// Of the members who share the player's fate, the quarter with the fewest cups comes along.
std::vector<LeagueMemberData> MetaLeagueController::ChooseRemainingMembers(bool isLeagueUp) const {
    const int32_t threshold = _leaguesManager->GetCurrentLeagueData()->LeagueCupsAmount;
    // A multimap sorts by cups and keeps members with equal cups as separate entries. Its pointers
    // lead into the saved record, so the chosen members are copied before the method returns.
    std::multimap<int32_t, const LeagueMemberData*> byCups;
    for (const LeagueMemberData& member : _leaguesManager->SaveLeaguesData()->Members)
        if (!member.IsPlayer && (member.Cups >= threshold) == isLeagueUp) byCups.emplace(member.Cups, &member);

    std::vector<LeagueMemberData> members;
    for (const auto& [cups, member] : byCups) members.push_back(*member);
    // The division rounds down: of 9 matching members the 2 with the fewest cups stay, and of 3 or
    // fewer none do.
    members.resize(members.size() / 4);
    return members;
}

void MetaLeagueController::ReportLeagueEnd(bool isLeagueUp, int32_t playerPlace) const {
    const LeagueData& league = *_leaguesManager->GetCurrentLeagueData();
    _analyticsManager->SendCustomEvent(
        "League Ended",
        {{"league name", league.Id().Name()},
         {"required cups", league.LeagueCupsAmount},
         {"player cups", GetPlayerCups()},
         {"player place", playerPlace},
         {"increased league", isLeagueUp},
         {"wins count per day", ToJson(_leaguesManager->SaveLeaguesData()->WinPerDaysCounter)}},
        "custom");
}

}  // namespace game
