#pragma once
// Shows a screen and hides it again: the tabs of the menu.
#include "game/ui/buttons/button.h"
#include "game/ui/framework/ui_layers.h"

namespace game {

class ABTestManager;

enum class InitShopType : int32_t { Base, Gem, Money };  // where the shop opens

// Screens that are told where to open.
class IShopScreen {
public:
    virtual ~IShopScreen() = default;
    virtual void Initialize(InitShopType type) = 0;
};

class OpenScreenButton : public Button {
    REFLECTED(OpenScreenButton, Button)
    static void Describe(Fields<OpenScreenButton>& fields);

public:
    // Raised a frame after the screen was shown.
    Event<> OnScreenShown;

    const Type* GetScreenType() const;
    // Goes on by itself. A call while the screen is still on its way ends at once, and the earlier call shows it.
    Task<> ShowScreen(InitShopType type = InitShopType::Base);
    // A screen that is still on its way is hidden when it arrives, unless ShowScreen has been called again by then.
    void HideScreen();

private:
    void Construct(Needs needs) { needs.IfThere(_abTestManager); }

    const Type* _screenType = nullptr;
    UiLayers _screenOrder = UiLayers::Screens;
    bool _showsBehind = false;  // the screen lies behind all else in its layer, as a tab's screen does

    // The test of this class, an IBoolABTest, has some players get another screen.
    const Type* _boolABTestData = nullptr;
    const Type* _ABTestScreenType = nullptr;
    ABTestManager* _abTestManager = nullptr;

    Ref<UiElement> _screen;
    bool _isScreenWanted = false;  // ShowScreen was called later than HideScreen
};

// A plain button that names the two screens of a test. It opens neither: a handler beside it does.
class OpenABScreenButton : public Button {
    REFLECTED(OpenABScreenButton, Button)
    static void Describe(Fields<OpenABScreenButton>& fields);

    const Type* _screenType = nullptr;
    const Type* _ABTestScreenType = nullptr;
    UiLayers _screenOrder = UiLayers::Screens;
    const Type* _boolABTestData = nullptr;
};

}  // namespace game
