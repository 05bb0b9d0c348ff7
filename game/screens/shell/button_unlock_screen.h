#pragma once
// Celebrates a part of the menu that has opened, and lets its picture fly there.
#include "engine/base/map.h"
#include "game/screens/shell/menu_events.h"
#include "game/ui/buttons/button.h"

namespace engine {
class ClipPlayer;
class Image;
class Sprite;
}  // namespace engine

namespace game {

class EventsManager;

struct UnlockInfo {
    Ref<Sprite> Icon;
    std::string Name;  // the key of its text

    static void Describe(Fields<UnlockInfo>& fields);
};

class ButtonUnlockScreen : public AbstractScreen {
    REFLECTED(ButtonUnlockScreen, AbstractScreen)
    static void Describe(Fields<ButtonUnlockScreen>& fields);

public:
    void ShowScreen(ButtonsKey key);
    void CloseButtonClick();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_eventsManager); }
    Sprite* GetIcon(const UnlockInfo& info) const;
    Task<> RebuildName();
    Task<> Close();
    SceneObject* FindTarget() const;

    Ref<ClipPlayer> _animation;  // loops until the icon flies
    Map<ButtonsKey, UnlockInfo> _openInfos;
    Ref<Image> _openButtonIcon;
    Ref<Label> _openButtonName;
    Ref<Button> _closeButton;
    Ref<RectTransform> _flyIcon;
    std::vector<Ref<SceneObject>> _hideObjects;  // while it flies
    Ref<SceneObject> _stopIconVFX;               // where it lands
    Ref<RectTransform> _openTextParent;          // lays out the name

    EventsManager* _eventsManager = nullptr;
    ButtonsKey _buttonKey = ButtonsKey::Shop;
    bool _isClosing = false;
};

}  // namespace game
