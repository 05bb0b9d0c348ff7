/*
 * Switches the tabs of the menu and keeps their locks and badges current. A click blocks all tabs
 * until the new screen has been shown or has failed, while Open swaps them and leaves the others
 * pressable. Both release _currentButton before they replace it, so OnEnable has to choose a first
 * tab before either is used. The shop's lock follows a token; those of the leagues and the wall
 * follow finished tutorials and unlock events. The wall's badges are polled, the shop's are
 * refreshed by events.
 */
#include "game/screens/shell/new_bot_screen.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/label.h"
#include "game/core/ids/constants.h"
#include "game/core/localization/localization.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/screens/roads/progress_tool_tip_view.h"
#include "game/screens/shell/menu_events.h"
#include "game/services/events/events_manager.h"
#include "game/tasks/daily_offers_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/wall_meta/wall_feature.h"
#include "game/wall_meta/wall_manager.h"

namespace game {

REGISTER(NewBotScreen)
void NewBotScreen::Describe(Fields<NewBotScreen>& fields) {
    FIELDS(_buttons, _shopButton, _inventoryButton, _menuButton, _wallButton, _marketLock, _leaguesLock, _wallLock);
    FIELDS(_freeHardWarnings, _tooltipLocked, _winsLastText, _wallReadyWarnings);
}

void NewBotScreen::OnEnable() {
    AbstractScreen::OnEnable();
    for (const auto& button : _buttons) {
        ReleaseTab(*button);
        WhileEnabled(button->OnButtonClick.Subscribe([this](Button& clicked) { ButtonClick(clicked); }));
    }
    // The list must not be empty. Open can't be used here, because at the first enabling there is
    // no current tab to release.
    ActivateTab(*_buttons.front());
    _currentButton->ShowScreen(InitShopType::Base).Forget();

    const auto refreshBadges = [this] { OnHardCurrencyAdsOfferTimeReset(); };
    WhileEnabled(_dailyOffersManager->OnHardCurrencyAdsOfferTimeReset.Subscribe(refreshBadges));
    WhileEnabled(_dailyOffersManager->OnHardCurrencyAdsOfferTimeStarted.Subscribe(refreshBadges));
    WhileEnabled(_tokensManager->OnTokenRegistered.Subscribe(
        [this](const TokenRef& token, int amount) { TokensManagerOnTokenRegistered(token, amount); }));
    ShowShopLock(!IsShopOpen());
    WhileEnabled(
        _eventsManager->Subscribe<ButtonUnlockEvent>([this](const ButtonUnlockEvent& event) { ButtonUnlock(event); }));
    // This class only takes the locks of the leagues and the wall away and never sets them, so
    // they have to be active from the start.
    if (_tutorialManager->IsTutorialSequenceCompleted(Constants::LeaguesTutorialSequenceId))
        _leaguesLock->SetActive(false);
    if (WallFeatureData::IsEnabled() &&
        _tutorialManager->IsTutorialSequenceCompleted(Constants::WallTutorialSequenceId))
        _wallLock->SetActive(false);
}

void NewBotScreen::OnDisable() {
    // Ends the wait first, so that a screen arriving late doesn't make tabs pressable in a hidden
    // bar.
    _onScreenShown = {};
    for (const auto& button : _buttons)
        if (button) ReleaseTab(*button);
    AbstractScreen::OnDisable();
}

// ---- switching

void NewBotScreen::ActivateTab(OpenScreenButton& tab) {
    _currentButton = &tab;
    // The active tab can't be pressed, so a second tap doesn't load its screen again.
    tab.SetIsInteractable(false);
    tab.SetState(ButtonState::Active);
}

void NewBotScreen::ReleaseTab(OpenScreenButton& tab) {
    tab.SetIsInteractable(true);
    tab.SetState(ButtonState::Passive);
    tab.HideScreen();
}

void NewBotScreen::Open(OpenScreenButton& tab, InitShopType type) {
    // This comes first because ActivateTab overwrites _currentButton, and the old screen would
    // stay open. When the tab is already current, its screen is hidden and shown again with the
    // new type.
    ReleaseTab(*_currentButton);
    ActivateTab(tab);
    tab.ShowScreen(type).Forget();
}

void NewBotScreen::ButtonClick(Button& button) {
    if (&button == _shopButton.Get() && !IsShopOpen()) return SetTooltipText();
    auto& tab = static_cast<OpenScreenButton&>(button);
    ReleaseTab(*_currentButton);
    // This must follow ReleaseTab, which has just made the old tab pressable.
    for (const auto& each : _buttons) each->SetIsInteractable(false);
    // Subscribed before the screen is asked for, so that one shown at once isn't missed.
    _onScreenShown = tab.OnScreenShown.Subscribe([this] { OnScreenShown(); });
    ActivateTab(tab);
    ShowClickedScreen().Forget();
}

// The tabs must come back to life even when the screen never comes.
Task<> NewBotScreen::ShowClickedScreen() {
    // The number tells a late end from the current one. If OpenWall switches while click 1 still
    // waits, the count becomes 2, and the end of the first leaves the tabs blocked for the second.
    const int change = ++_switches;
    try {
        co_await _currentButton->ShowScreen(InitShopType::Base);
    } catch (const std::exception&) {
        Log::Exception(GetObject().GetPath());
    }
    // If the event has already come, the subscription is empty and nothing is left to do.
    if (change == _switches && _onScreenShown) OnScreenShown();
}

void NewBotScreen::OnScreenShown() {
    _onScreenShown = {};
    for (const auto& button : _buttons)
        if (button != _currentButton) button->SetIsInteractable(true);
}

// ---- locks

void NewBotScreen::ButtonUnlock(const ButtonUnlockEvent& event) {
    // The other keys are ignored here, as the shop opens through its token.
    if (event.ButtonKey == ButtonsKey::Wall) _wallLock->SetActive(false);
    if (event.ButtonKey == ButtonsKey::Leagues) _leaguesLock->SetActive(false);
}

void NewBotScreen::TokensManagerOnTokenRegistered(const TokenRef& token, int) {
    if (token.Id() == Constants::MarketTutorialTokenId) ShowShopLock(false);
}

bool NewBotScreen::IsShopOpen() const { return _tokensManager->GetTokenAmount(Constants::MarketTutorialTokenId) > 0; }

void NewBotScreen::ShowShopLock(bool isLocked) {
    _marketLock->SetActive(isLocked);
    _tooltipLocked->SetActive(isLocked);
    for (const auto& badge : _freeHardWarnings)
        badge->SetActive(!isLocked && _dailyOffersManager->IsHardCurrencyAdsOfferAvailable());
}

void NewBotScreen::OnHardCurrencyAdsOfferTimeReset() {
    for (const auto& badge : _freeHardWarnings)
        badge->SetActive(_dailyOffersManager->IsHardCurrencyAdsOfferAvailable());
}

void NewBotScreen::OpenShop(InitShopType type) {
    if (IsShopOpen()) return Open(*_shopButton, type);
    ForceShowTooltip();
}
void NewBotScreen::ForceShowTooltip() {
    // The text is set before the tooltip gets its release, so the count is current when it reacts.
    SetTooltipText();
    _tooltipLocked->PointerUp();
}
void NewBotScreen::SetTooltipText() {
    // The wins of all arenas count, as they do for the unlock itself.
    const int missing = std::max(0, WinsToUnlockShop - _arenaManager->GetTotalGames(GameResult::Win));
    // With 1 win of the 4 needed the text begins with 3. With 6 wins it begins with 0, not -2.
    _winsLastText->SetText(std::to_string(missing) + " " + Localization::GetTranslation("Meta.WinsToUnlock"));
}

// ---- the wall

void NewBotScreen::OnUpdate() {
    AbstractScreen::OnUpdate();
    const double now = Clock::Current().GetUnscaledTime();
    if (_wallReadyWarnings.empty() || now < _wallReadyCheckTime) return;
    // After a look at 10.0 the next comes at 10.5 or in the first frame after it, so a badge can
    // lag by about half a second.
    _wallReadyCheckTime = now + WallReadyCheckInterval;
    WallManager* wall = WallManager::Instance();
    const bool isShown = wall && wall->IsUnlocked() && !IsWallLocked() && (wall->AnyReady() || wall->AnyAffordable());
    for (const auto& badge : _wallReadyWarnings)
        if (badge) badge->SetActive(isShown);
}

// A bar without a lock object counts as unlocked.
bool NewBotScreen::IsWallLocked() const { return _wallLock && _wallLock->IsActive(); }
bool NewBotScreen::CanOpenWall() const { return _wallButton && _wallButton->GetObject().IsActive() && !IsWallLocked(); }
bool NewBotScreen::OpenWall() {
    if (!CanOpenWall()) return false;
    // An open wall tab isn't loaded again. The result is true as soon as the switch has begun, not
    // when the screen has come.
    if (_currentButton != _wallButton) ButtonClick(*_wallButton);
    return true;
}

}  // namespace game
