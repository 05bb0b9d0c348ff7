/*
 * Runs a row of tab buttons of which one at a time is active and shows its screen. Button presses,
 * OpenShop and OpenWall lead to Switch, which releases the former tab, marks the new one and
 * starts the asynchronous Show. _currentButton holds the active tab, and _switches numbers the
 * changes so that an overtaken Show doesn't touch the buttons. Lock objects on the market, leagues
 * and wall tabs decide whether a press switches or is ignored, and OnEnable brings them up to date
 * before it opens the first tab.
 */
#include "game/screens/menu/new_bot_screen.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/label.h"
#include "game/core/constants.h"
#include "game/progression/arena_manager.h"
#include "game/screens/menu/progress_tool_tip_view.h"
#include "game/services/events/events.h"
#include "game/services/events/events_manager.h"
#include "game/services/localization/localization.h"
#include "game/tokens/tokens_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/walls/wall_feature.h"

namespace game {

REGISTER(NewBotScreen)
void NewBotScreen::Describe(Fields<NewBotScreen>& fields) {
    fields("_buttons", &NewBotScreen::_buttons)("_shopButton", &NewBotScreen::_shopButton);
    fields("_inventoryButton", &NewBotScreen::_inventoryButton)("_menuButton", &NewBotScreen::_menuButton);
    fields("_wallButton", &NewBotScreen::_wallButton)("_marketLock", &NewBotScreen::_marketLock);
    fields("_leaguesLock", &NewBotScreen::_leaguesLock)("_wallLock", &NewBotScreen::_wallLock);
    fields("_tooltipLocked", &NewBotScreen::_tooltipLocked)("_winsLastText", &NewBotScreen::_winsLastText);
}

void NewBotScreen::Construct(TokensManager& tokensManager, ArenaManager& arenaManager, TutorialManager& tutorialManager,
                             EventsManager& eventsManager) {
    _tokensManager = &tokensManager;
    _arenaManager = &arenaManager;
    _tutorialManager = &tutorialManager;
    _eventsManager = &eventsManager;
}

void NewBotScreen::OnEnable() {
    AbstractScreen::OnEnable();
    // Each tab starts passive and hidden, whatever state it was left in. This must precede the
    // Switch at the end, or it would hide the screen just opened.
    for (const auto& button : _buttons) {
        Release(*button);
        WhileEnabled(button->OnButtonClick.Subscribe([this](Button& clicked) { ButtonClick(clicked); }));
    }
    ShowShopLock();
    // The leagues and wall locks are only ever taken away in this class, so their locked state has
    // to come from the scene.
    if (_tutorialManager->IsTutorialSequenceCompleted(Constants::LeaguesTutorialSequenceId))
        _leaguesLock->SetActive(false);
    if (WallFeature::IsEnabled() && _tutorialManager->IsTutorialSequenceCompleted(Constants::WallTutorialSequenceId))
        _wallLock->SetActive(false);
    // Any newly registered token rechecks the shop, since its lock depends on a token amount.
    WhileEnabled(_tokensManager->OnTokenRegistered.Subscribe([this](const TokenRef&, int) { ShowShopLock(); }));
    WhileEnabled(_eventsManager->Subscribe<ButtonUnlockEvent>([this](const ButtonUnlockEvent& event) {
        if (event.ButtonKey == ButtonsKey::Wall) _wallLock->SetActive(false);
        if (event.ButtonKey == ButtonsKey::Leagues) _leaguesLock->SetActive(false);
    }));
    // The first entry is the default tab, so _buttons must not be empty.
    Switch(*_buttons.front(), InitShopType::Base);
}

void NewBotScreen::OnDisable() {
    // A Show still waiting for its screen now holds an old number, so it won't change the buttons
    // after the screen is disabled.
    ++_switches;
    for (const auto& button : _buttons)
        if (button) Release(*button);
    AbstractScreen::OnDisable();
}

void NewBotScreen::Release(OpenScreenButton& button) {
    button.SetIsInteractable(true);
    button.SetState(ButtonState::Passive);
    button.HideScreen();
}

// ---- switching

void NewBotScreen::ButtonClick(Button& button) {
    // IsLocked knows only the leagues and wall locks, so the shop is checked here. While it is
    // closed, a press just refreshes the tooltip's text.
    if (&button == _shopButton.Get() && !IsShopOpen()) return SetTooltipText();
    auto& tab = static_cast<OpenScreenButton&>(button);
    if (!IsLocked(tab)) Switch(tab, InitShopType::Base);
}

// A press on it only pops up why.
bool NewBotScreen::IsLocked(const OpenScreenButton& button) const {
    // A lock counts only while it is active and sits directly under the pressed button, so one
    // lock never blocks another tab.
    const auto hasLock = [&](const Ref<SceneObject>& lock) {
        return lock->IsActive() && lock->GetParent() == &button.GetObject();
    };
    return hasLock(_leaguesLock) || hasLock(_wallLock);
}

void NewBotScreen::Switch(OpenScreenButton& button, InitShopType type) {
    // A tab without a screen is refused before the current one is released, so the player keeps
    // what he sees.
    if (!button.HasScreen()) return;
    if (_currentButton) Release(*_currentButton);
    _currentButton = &button;
    button.SetState(ButtonState::Active);
    Show(type).Forget();
}

// No other tab can be pressed meanwhile; whatever comes of the screen, they come back to life.
Task<> NewBotScreen::Show(InitShopType type) {
    // If a first Show holds 1 and OpenShop starts another with 2 before it ends, the first finds 1
    // != 2 and leaves the buttons to the second.
    const int change = ++_switches;
    RefreshInteractable(true);
    try {
        co_await _currentButton->ShowScreen(type);
    } catch (...) {
        // The buttons are restored before the exception goes on, as a failed screen would
        // otherwise leave every tab dead.
        if (change == _switches) RefreshInteractable(false);
        throw;
    }
    if (change == _switches) RefreshInteractable(false);
}

void NewBotScreen::RefreshInteractable(bool isSwitching) {
    // After a switch the current tab alone stays off, so pressing it again can't reload its own
    // screen.
    for (const auto& button : _buttons) button->SetIsInteractable(!isSwitching && button != _currentButton);
}

// ---- shop and wall

bool NewBotScreen::IsShopOpen() const { return _tokensManager->GetTokenAmount(Constants::MarketTutorialTokenId) > 0; }

// The lock also stays when the player has the token but the shop's button has no screen to open.
void NewBotScreen::ShowShopLock() { _marketLock->SetActive(!IsShopOpen() || !_shopButton->HasScreen()); }

void NewBotScreen::OpenShop(InitShopType type) {
    if (IsShopOpen()) return Switch(*_shopButton, type);
    ForceShowTooltip();
}
void NewBotScreen::ForceShowTooltip() {
    SetTooltipText();
    _tooltipLocked->PointerUp();
}
void NewBotScreen::SetTooltipText() {
    if (!_shopButton->HasScreen()) return;  // then it says that the shop opens later
    // With a threshold of 3, one win leaves 2 to go, while five wins give -2, which is shown as 0.
    const int missing = std::max(0, WinsToUnlockShop - _arenaManager->GetTotalGames(GameResult::Win));
    _winsLastText->SetText(std::to_string(missing) + " " + Localization::GetTranslation("Meta.WinsToUnlock"));
}

bool NewBotScreen::CanOpenWall() const {
    return _wallButton && _wallButton->GetObject().IsActive() && (!_wallLock || !_wallLock->IsActive());
}
bool NewBotScreen::OpenWall() {
    if (!CanOpenWall()) return false;
    // When the wall is already the current tab it isn't loaded again, and the caller still gets
    // true.
    if (_currentButton != _wallButton) ButtonClick(*_wallButton);
    return true;
}

}  // namespace game
