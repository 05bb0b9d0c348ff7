/*
 * Shows the custom avatar, lets the player tap to replace it, and offers built-in avatars as
 * tiles. AvatarView asks the AvatarsManager for the sprite and asks again whenever OnImageChanged
 * is raised. ChangeableAvatarView adds a button with a pause between taps, and the tiles only
 * report their id, leaving the choice to their subscriber.
 */
#include "game/screens/profile/avatar_views.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/progression/opponent_profiles/icon_hub.h"
#include "game/screens/profile/avatars_manager.h"

namespace game {

// ---- AvatarView

REGISTER(AvatarView)
void AvatarView::Describe(Fields<AvatarView>& fields) { FIELDS(_playerAvatar); }

void AvatarView::Construct(Needs needs) {
    needs(_avatarsManager);
    // The manager has to be set before this call, which uses it.
    UpdateState().Forget();
}

void AvatarView::OnEnable() {
    UiElement::OnEnable();
    UpdateState().Forget();
    WhileEnabled(_avatarsManager->OnImageChanged.Subscribe([this] { UpdateState().Forget(); }));
}

Task<> AvatarView::UpdateState() {
    std::shared_ptr<Sprite> sprite = co_await _avatarsManager->GetImage();
    if (!sprite) co_return;
    _playerAvatar->SetSprite(sprite.get());
    // The old sprite is let go only after the image has the new one, so the image never points to
    // a freed sprite.
    _shownAvatar = std::move(sprite);
}

// ---- ChangeableAvatarView

REGISTER(ChangeableAvatarView)
void ChangeableAvatarView::Describe(Fields<ChangeableAvatarView>& fields) {
    FIELDS(_changeAvatarButton, _clickPauseDuration);
}

void ChangeableAvatarView::OnEnable() {
    WhileEnabled(_changeAvatarButton->OnPointerClick.Subscribe([this] { SelectAvatarButtonHandler(); }));
    AvatarView::OnEnable();
}

void ChangeableAvatarView::SelectAvatarButtonHandler() {
    // The exchange tests and sets the flag in one step: the first tap reads false and goes on, and
    // later ones read true until WaitClickPause clears it.
    if (std::exchange(_clickPaused, true)) return;
    _avatarsManager->SelectAvatar();
    WaitClickPause().Forget();
}

Task<> ChangeableAvatarView::WaitClickPause() {
    co_await Seconds(_clickPauseDuration.GetTotalSeconds());
    _clickPaused = false;
}

// ---- AvatarSelectItemView

REGISTER(AvatarSelectItemView)
void AvatarSelectItemView::Describe(Fields<AvatarSelectItemView>& fields) {
    FIELDS(_iconImage, _selectedImage, _selectedChecker, _selectButton);
}

void AvatarSelectItemView::OnEnable() {
    WhileEnabled(_selectButton->OnButtonClick.Subscribe([this](Button&) { OnAvatarSelected.Raise(_iconId); }));
}

// The id set here is what the tile reports and compares in SetSelected, so this must come before
// either.
void AvatarSelectItemView::SetIcon(const Legacy::AvatarEntry& avatarEntry) {
    _iconImage->SetSprite(avatarEntry.icon.Get());
    _iconId = avatarEntry.id;
}

void AvatarSelectItemView::SetSelected(int32_t selected) {
    _selectedImage->GetObject().SetActive(selected == _iconId);
    _selectedChecker->SetActive(selected == _iconId);
}

}  // namespace game
