#pragma once
// The anchors and step actions that know screens of the menu.
#include "game/screens/shell/menu_events.h"
#include "game/tutorial/tutorial_step_actions.h"

namespace game {

class BlackMarketScreen;
class ButtonUnlockScreen;
class DataManager;
class GoldShopPanel;

// The step shows the popup that unlocks a part of the menu, and is done when that has closed.
class TutorialStepWaitingAnchor : public TutorialStepAnchor {
    REFLECTED(TutorialStepWaitingAnchor, TutorialStepAnchor)
    static void Describe(Fields<TutorialStepWaitingAnchor>& fields);

public:
    void Activate() override;
    bool IsSeenByPlayer() const override;

private:
    void Construct(Needs needs) { needs(_uiManager); }
    Task<> ShowUnlock(CancelToken token);

    ButtonsKey _buttonKey = ButtonsKey::Shop;
    UiManager* _uiManager = nullptr;
    Ref<ButtonUnlockScreen> _buttonUnlockScreen;
};

// The step is done when the popup director allows tutorials.
class TutorialStepWaitingPopups : public TutorialStepAnchor {
    REFLECTED(TutorialStepWaitingPopups, TutorialStepAnchor)

public:
    void Activate() override;
    bool IsSeenByPlayer() const override { return false; }

private:
    static constexpr float PopupWaitWarningDelay = 10;  // seconds

    void Construct(Needs needs) { needs(_dataManager); }
    Task<> WaitForPopups(CancelToken token);

    DataManager* _dataManager = nullptr;
};

// The step is done when the player picks a reward at the black market.
class TutorialStepBlackMarketAnchor : public TutorialStepAnchor {
    REFLECTED(TutorialStepBlackMarketAnchor, TutorialStepAnchor)
    static void Describe(Fields<TutorialStepBlackMarketAnchor>& fields);

public:
    void Activate() override;
    void Deactivate() override;

private:
    Ref<BlackMarketScreen> _blackMarketScreen;
    Subscription _onRewardSelected;
};

// The panel shows its offers anew when the step ends.
class TutorialShopPanelUpdate : public TutorialStepAction {
    REFLECTED(TutorialShopPanelUpdate, TutorialStepAction)
    static void Describe(Fields<TutorialShopPanelUpdate>& fields);

public:
    void Activate() override {}
    void Deactivate() override;

private:
    Ref<GoldShopPanel> _goldShopPanel;
};

}  // namespace game
