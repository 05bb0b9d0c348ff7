#pragma once
// These views show the player's own picture, and the built-in avatars among which he chooses.
#include "engine/base/date_time.h"
#include "engine/ui/image.h"
#include "game/ui/buttons/button.h"

namespace game {

class AvatarsManager;
namespace Legacy {
struct AvatarEntry;
}

// This view shows the custom avatar. While there is none, its image keeps what it shows.
class AvatarView : public UiElement {
    REFLECTED(AvatarView, UiElement)
    static void Describe(Fields<AvatarView>& fields);

public:
    Task<> UpdateState();

protected:
    void OnEnable() override;

    AvatarsManager* _avatarsManager = nullptr;

private:
    void Construct(Needs needs);

    Ref<Image> _playerAvatar;
    std::shared_ptr<Sprite> _shownAvatar;  // An image doesn't keep its sprite alive.
};

// This view also has a button that opens the gallery.
class ChangeableAvatarView : public AvatarView {
    REFLECTED(ChangeableAvatarView, AvatarView)
    static void Describe(Fields<ChangeableAvatarView>& fields);

protected:
    void OnStart() override { _clickPaused = false; }
    void OnEnable() override;

private:
    void SelectAvatarButtonHandler();
    Task<> WaitClickPause();

    Ref<Button> _changeAvatarButton;
    TimeSpan _clickPauseDuration;  // The button ignores taps for so long after one.
    bool _clickPaused = false;
};

// This tile offers one built-in avatar.
class AvatarSelectItemView : public Component {
    REFLECTED(AvatarSelectItemView, Component)
    static void Describe(Fields<AvatarSelectItemView>& fields);

public:
    Event<int32_t> OnAvatarSelected;  // It carries the avatar's id.

    void SetIcon(const Legacy::AvatarEntry& avatarEntry);
    // The tile is marked when this id is its own.
    void SetSelected(int32_t selected);

protected:
    void OnEnable() override;

private:
    Ref<Image> _iconImage, _selectedImage;
    Ref<SceneObject> _selectedChecker;
    Ref<Button> _selectButton;
    int32_t _iconId = 0;
};

}  // namespace game
