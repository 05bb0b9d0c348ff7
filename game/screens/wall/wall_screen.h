#pragma once
// The tab on which the player builds his wall. Its template holds only a frame and two labels: a WallScreenView builds
// the rest in code while the screen is shown.
#include "game/ui/framework/ui_element.h"

namespace engine {
class Label;
class RectTransform;
}  // namespace engine

namespace game {

class TopLevelScreen;
class WallScreenView;

class WallScreen : public AbstractScreen {
    REFLECTED(WallScreen, AbstractScreen)
    static void Describe(Fields<WallScreen>& fields);

public:
    // What the view needs of the template. The pointers may be null.
    RectTransform& SafeArea() const { return *_safeArea; }
    RectTransform* Board() const { return _board.Get(); }
    Label* BuiltCount() const { return _builtCount.Get(); }
    const std::string& BuiltCountFormat() const { return _builtCountFormat; }
    Label* Hint() const { return _hint.Get(); }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void TryOpen();
    void ShowTopBar();

    Ref<RectTransform> _safeArea;  // The view fits it into the device's safe area.
    Ref<RectTransform> _board;     // The view builds into it, and creates one when it is unset.
    Ref<Label> _builtCount, _hint;
    std::string _builtCountFormat;  // takes the built slots and all slots; "{0}/{1}" when it is empty

    Ref<WallScreenView> _view;
    Ref<TopLevelScreen> _topLevelScreen;
};

}  // namespace game
