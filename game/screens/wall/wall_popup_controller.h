#pragma once
// Shows the upgrade popup of one slot and fills it with what the player can do there. Its buttons give the commands.
#include <limits>

#include "engine/tween/tween.h"
#include "game/screens/wall/wall_popup_view.h"

namespace game {

class UiManager;
class WallCommands;
class WallManager;
class WallUiAssets;

class WallPopupController : public Component {
    REFLECTED(WallPopupController, Component)

public:
    Event<> OnBound;  // The popup is there, and waits to be filled.
    Event<> OnLeft;   // The player has closed it.

    void Initialize(WallCommands& commands, WallUiAssets& assets);
    // The popup may arrive some frames later.
    void ShowPopup(int column, int row);
    void HidePopup();
    // These two do nothing without a popup.
    void FillPopup();
    void UpdateJob();  // once a second: what changes while the slot's job runs

protected:
    void OnUpdate() override;

private:
    void Construct(Needs needs) { needs(_wallManager, _uiManager); }
    static Task<> RequestPopup(Ref<WallPopupController> controller, UiManager& ui);
    bool HasSlot() const { return _col >= 0; }
    bool IsRunning() const;
    void BindPopup(WallPopupView& popup);
    void UnbindPopup();
    void OnPopupContainerChanged();
    void PrepareInstantCost();
    void UseRow(const WallPopupView::Row& row);
    void FillOffer(int level);
    void FillJob();
    void FillCard(const WallPopupView::Card& card, int level, bool isGain) const;
    void ShowRunningJob();
    void ShowInstantCost();
    void ShowDuration(float fraction) const;

    WallManager* _wallManager = nullptr;
    UiManager* _uiManager = nullptr;
    Ref<WallCommands> _commands;
    Ref<WallUiAssets> _assets;

    int _col = -1, _row = 0;  // the slot; the column is -1 while no popup is wanted
    bool _popupRequested = false;
    Ref<WallPopupView> _popup;
    Subscriptions _unlisten;
    const WallPopupView::Row* _activeRow = nullptr;  // of the bound popup
    Ref<Label> _confirmLabel;
    Ref<RectTransform> _instantIcon;
    vec2 _instantLabelPosition{0};
    float _instantCostY = 0, _instantCostH = 0, _instantIconY = 0;
    Tween _detailTween;
    int32_t _presentationKey = std::numeric_limits<int32_t>::min();  // The details fade in when it changes.
};

}  // namespace game
