#pragma once
// The tab bar of the menu. One tab is active, and its screen is shown; those of features that the player hasn't reached
// yet are locked. Others open tabs through it: UiManager::GetUiElement<NewBotScreen>().
#include "game/tokens/tokens_config.h"
#include "game/ui/buttons/open_screen_button.h"

namespace engine {
class Label;
}

namespace game {

class ArenaManager;
class DailyOffersManager;
class EventsManager;
class ProgressToolTipView;
class TokensManager;
class TutorialManager;
struct ButtonUnlockEvent;

class NewBotScreen : public AbstractScreen {
    REFLECTED(NewBotScreen, AbstractScreen)
    static void Describe(Fields<NewBotScreen>& fields);

public:
    // Home, leagues, inventory, shop, wall.
    const std::vector<Ref<OpenScreenButton>>& Buttons() const { return _buttons; }

    // OpenMenu and OpenWall act like a click on their tab. OpenInventory and OpenShop leave the other tabs pressable
    // while their screen comes.
    void OpenMenu() { ButtonClick(*_menuButton); }
    void OpenInventory() { Open(*_inventoryButton, InitShopType::Base); }
    void OpenShop(InitShopType type);  // or shows what is missing
    bool CanOpenWall() const;
    bool OpenWall();  // whether it can
    void ForceShowTooltip();
    // For what must end when the menu is left.
    CancelToken UntilHidden() { return UntilDisabled(); }
    // Opens even a locked tab, for tools that show any screen. The game uses the operations above.
    void ForceOpen(OpenScreenButton& tab) { Open(tab, InitShopType::Base); }

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;
    virtual void TokensManagerOnTokenRegistered(const TokenRef& token, int amount);

private:
    static constexpr int WinsToUnlockShop = 4;
    static constexpr double WallReadyCheckInterval = 0.5;  // seconds

    void Construct(Needs needs) {
        needs(_dailyOffersManager, _tokensManager, _arenaManager, _tutorialManager, _eventsManager);
    }
    void ButtonClick(Button& button);
    void Open(OpenScreenButton& tab, InitShopType type);
    Task<> ShowClickedScreen();
    void OnScreenShown();
    void ActivateTab(OpenScreenButton& tab);
    static void ReleaseTab(OpenScreenButton& tab);

    void ButtonUnlock(const ButtonUnlockEvent& event);
    bool IsShopOpen() const;
    void ShowShopLock(bool isLocked);
    void OnHardCurrencyAdsOfferTimeReset();
    void SetTooltipText();
    bool IsWallLocked() const;

    std::vector<Ref<OpenScreenButton>> _buttons;
    Ref<OpenScreenButton> _shopButton, _inventoryButton, _menuButton, _wallButton;
    Ref<SceneObject> _marketLock, _leaguesLock, _wallLock;
    std::vector<Ref<SceneObject>> _freeHardWarnings;  // badges: a video would give gems now
    Ref<ProgressToolTipView> _tooltipLocked;
    Ref<Label> _winsLastText;
    std::vector<Ref<SceneObject>> _wallReadyWarnings;  // badges: a block can be claimed or afforded

    Ref<OpenScreenButton> _currentButton;
    Subscription _onScreenShown;  // held while the tabs wait for the screen of a clicked one
    int _switches = 0;
    double _wallReadyCheckTime = 0;  // unscaled time of the next look at the wall

    DailyOffersManager* _dailyOffersManager = nullptr;
    TokensManager* _tokensManager = nullptr;
    ArenaManager* _arenaManager = nullptr;
    TutorialManager* _tutorialManager = nullptr;
    EventsManager* _eventsManager = nullptr;
};

}  // namespace game
