/*
 * Fills the profile screen with the player's name, avatar and statistics, and writes his changes
 * back to the ProgressManager. OnCreate builds the avatar tiles once, while OnEnable refreshes the
 * statistics and the name each time the screen appears. A tile's click runs OnAvatarSelected,
 * which updates the picture, the marks and the stored id together. SetStats computes the win
 * ratio, and SetWinRatio turns it into the bar's fill, the effect's position and the text's place.
 */
#include "game/screens/profile/player_profile_screen.h"

#include <algorithm>

#include "engine/base/format.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/ui/text_input.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/progression/opponent_profiles/icon_hub.h"
#include "game/screens/profile/avatar_views.h"

namespace game {

static void SetLocalX(Transform& transform, float x) {
    glm::vec3 position = transform.GetLocalPosition();
    position.x = x;
    transform.SetLocalPosition(position);
}

REGISTER(PlayerProfileScreen)
void PlayerProfileScreen::Describe(Fields<PlayerProfileScreen>& fields) {
    FIELDS(_avatarImage, _nameInput, _combatPower, _trophies, _ratio, _wins, _loses, _ratioLoseFill, _ratioWinFill);
    FIELDS(_avatarChangeButton, _avatarChangeCloseButton, _avatarChoiceTemplate, _avatarSelectionWindow);
    FIELDS(_avatarsContentArea, _ratioPadding, _fillParticle, _particleScaleX);
    // The close handler can also be called by this name, apart from its button.
    fields.Call<&PlayerProfileScreen::OnAvatarChangeCloseButtonClicked>("CloseAvatars");
}

void PlayerProfileScreen::OnCreate() {
    AbstractScreen::OnCreate();
    for (const Legacy::AvatarEntry& avatar : Legacy::IconHub::GetAllAvatars()) {
        // The tile is created inactive and switched on at the end of the loop body, so it has its
        // icon, id and mark before it is enabled.
        SceneObject& tile =
            SceneObject::InstantiateInactive(_avatarChoiceTemplate->GetObject(), _avatarsContentArea.Get());
        auto* const choice = tile.GetComponent<AvatarSelectItemView>();
        choice->SetIcon(avatar);
        // The tiles are built only once, so this subscription has to outlast the screen being
        // disabled; WhileEnabled would lose it.
        WhileAlive(choice->OnAvatarSelected.Subscribe([this](int32_t avatarId) { OnAvatarSelected(avatarId); }));
        _avatarSelectItemViews.emplace_back(choice);
        choice->SetSelected(_progressManager->AvatarId());
        tile.SetActive(true);
    }
    OnAvatarSelected(_progressManager->AvatarId());
}

void PlayerProfileScreen::OnEnable() {
    AbstractScreen::OnEnable();
    SetStats();
    WhileEnabled(_nameInput->OnChanged.Subscribe([this](const std::string& text) { OnNameChanged(text); }));
    _nameInput->SetText(_progressManager->PlayerName());
    OnClick(_avatarChangeButton, &PlayerProfileScreen::OnAvatarChangeButtonClicked);
    OnClick(_avatarChangeCloseButton, &PlayerProfileScreen::OnAvatarChangeCloseButtonClicked);
}

// ---- The name and the avatar.

void PlayerProfileScreen::OnNameChanged(const std::string& text) { _progressManager->SetPlayerName(text); }

void PlayerProfileScreen::OnAvatarSelected(int32_t avatarId) {
    _avatarImage->SetSprite(Legacy::IconHub::GetAvatar(avatarId));
    // Every tile is told the id, which also unmarks the one chosen before.
    for (const auto& choice : _avatarSelectItemViews) choice->SetSelected(avatarId);
    _progressManager->SetAvatar(avatarId);
}

void PlayerProfileScreen::OnAvatarChangeButtonClicked() {
    // The effect is hidden while the selection window is open, and the close handler brings it
    // back.
    _fillParticle->SetActive(false);
    _avatarSelectionWindow->SetActive(true);
}

void PlayerProfileScreen::OnAvatarChangeCloseButtonClicked() {
    _fillParticle->SetActive(true);
    _avatarSelectionWindow->SetActive(false);
}

// ---- The statistics.

void PlayerProfileScreen::SetStats() {
    const int32_t wins = _arenaManager->GetTotalGames(GameResult::Win);
    const int32_t losses = _arenaManager->GetTotalGames(GameResult::Lose);
    // Widening before the addition keeps the sum of two large 32-bit counts from overflowing.
    const int64_t games = int64_t(wins) + losses;
    // Seven wins and three losses give 70. Without games the ratio is 0, which avoids dividing by
    // zero.
    const float ratio = games >= 1 ? float(wins) / float(games) * 100 : 0;
    _trophies->SetText(Format("{0}", _inventoriesManager->GetItemAmount(Constants::TrophiesCurrencyId)));
    _wins->SetText(Format("{0}", wins));
    _loses->SetText(Format("{0}", losses));
    SetWinRatio(RoundToInteger<int32_t>(ratio));

    // A player who has never played has lost nothing, so his bar is empty.
    _ratioWinFill->SetActive(games >= 1);
    // This must follow SetWinRatio, which fills the whole bar with losses for 0 percent.
    if (games < 1) _ratioLoseFill->SetFillAmount(0);
}

void PlayerProfileScreen::SetWinRatio(int32_t percent) {
    // The effect shrinks to nothing while the losses grow over the last part of the bar.
    constexpr float ShrinksFrom = 0.7f, ShrinksOver = 0.3f;

    // 70 percent leaves 0.3 for the losses; the clamp keeps a percentage outside 0 to 100 within
    // the bar.
    const float lost = std::clamp(float(100 - percent) / 100, 0.f, 1.f);
    _ratioLoseFill->SetFillAmount(lost);
    const Rect bar = _ratioLoseFill->GetRect().GetRect();
    // On a bar from -100 to 100 with 0.3 lost, the border is at -100 + 200 * 0.7 = 40.
    const float borderX = bar.min.x + bar.GetSize().x * (1 - lost);
    SetLocalX(_fillParticle->GetTransform(), borderX);
    // The scale is 1 up to 0.7 lost, 0.5 at 0.85 and 0 when everything is lost.
    _particleScaleX->GetTransform().SetLocalScale({1 - std::clamp((lost - ShrinksFrom) / ShrinksOver, 0.f, 1.f), 1, 1});
    // The text is set before it is placed, since PlaceRatioText measures its width.
    _ratio->SetText(Format("{0}%", percent));
    PlaceRatioText(borderX);
}

// The text stands inside the wins when it fits there, and otherwise right of the border.
void PlayerProfileScreen::PlaceRatioText(float borderX) {
    const float width = _ratio->GetPreferredSize().x;
    const float pivot = _ratio->GetRect().GetPivot().x;
    // With the bar starting at -100, a width of 50 and a padding of 10, a border at 40 leaves 140,
    // and 60 is enough. A border at -80 leaves only 20, so the text goes to the right.
    const bool fits = borderX - _ratioLoseFill->GetRect().GetRect().min.x >= width + _ratioPadding;
    // The pivot terms turn the wanted text edge into a pivot position. With a pivot of 0.5 and the
    // border at 40, x is 40 - 10 - 25 = 5, so the text ends at 30, one padding before the border.
    SetLocalX(_ratio->GetTransform(),
              fits ? borderX - _ratioPadding - width * (1 - pivot) : borderX + _ratioPadding + width * pivot);
}

}  // namespace game
