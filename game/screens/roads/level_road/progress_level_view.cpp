/*
 * Draws one level of the road as reached or not yet reached, and plays the change from one to the
 * other. SetLevel first puts everything in its resting state, then waits a second and hands the
 * captions to another parent, noting where each came from. OnDisable uses those notes to bring
 * them home. UpgradeLevel plays the completion over that resting state.
 */
#include "game/screens/roads/level_road/progress_level_view.h"

#include <algorithm>

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/particles/particle_effect.h"
#include "engine/tasks/waits.h"
#include "game/core/localization/localization.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/screens/roads/level_road/level_reward_view.h"

namespace game {

REGISTER(ProgressLevelView)
void ProgressLevelView::Describe(Fields<ProgressLevelView>& fields) {
    FIELDS(_levelIcon, _activeSprite, _passiveSprite, _activeBar, _passiveBar, _barImage, _levelValue);
    FIELDS(_levelInfoValues, _levelInfoes, _upgradeFVX, _barFVX, _completeIcons, _bar, _parent, _upgradeGroups);
    FIELDS(_infoParent, _rewardBar, _levelUp, _levelReward, _rewardViews);
}

// Captions that stayed with the screen would be seen there beside those of the next opening.
void ProgressLevelView::OnDisable() {
    // The list is emptied before the loop, so a second disabling finds nothing left to move. The
    // local position is written after the reparenting because it is relative to the home.
    for (const auto& [info, home, place] : std::exchange(_movedInfoes, {})) {
        if (!info || !home) continue;
        info->GetObject().SetParent(home.Get());
        info->SetLocalPosition(place);
    }
    UiElement::OnDisable();
}

Task<> ProgressLevelView::SetLevel(int level, int currentLevel, Ref<Transform> parent) {
    for (const UpgradeGroup& group : _upgradeGroups) group.Reset();
    const bool isReached = currentLevel >= level;
    SetPointAlongRectY(isReached ? 1 : 0, false);
    ShowSprites(isReached);
    Road::SetActive(_completeIcons, isReached);
    _levelValue->SetText(std::to_string(level));
    for (const auto& label : _levelInfoValues)
        label->SetText(Format(Localization::GetTranslation("Road.RewardForLevel"), level));
    for (const auto& view : _rewardViews) view->SetLevel(level);

    co_await Seconds(1, UntilDisabled());
    if (!parent) co_return;
    for (const auto& info : _levelInfoes) {
        // Home and place are noted before SetParent changes them. Keep::World leaves the caption
        // where it stands on the screen.
        _movedInfoes.push_back({info, info->GetObject().GetParent(), info->GetLocalPosition()});
        info->GetObject().SetParent(&parent->GetObject(), Keep::World);
    }
}

void ProgressLevelView::ShowSprites(bool isReached) {
    _levelIcon->SetSprite((isReached ? _activeSprite : _passiveSprite).Get());
    _barImage->SetSprite((isReached ? _activeBar : _passiveBar).Get());
}

void ProgressLevelView::SetPointAlongRectY(float t, bool withAnimation) {
    constexpr float Inset = 5;
    // An effect that already plays is left alone, so repeated calls during a run do not restart
    // it.
    if (withAnimation && !_barFVX->IsPlaying()) _barFVX->Play();
    if (!_parent || !_bar) return;
    // With a track 200 high, top is 95: t = 0 gives -95, 0.5 gives 0 and 1 gives 95. Values
    // outside 0 to 1 stop at the ends.
    const float top = _parent->GetSize().y / 2 - Inset;
    _bar->SetAnchoredPosition({_bar->GetAnchoredPosition().x, std::lerp(-top, top, std::clamp(t, 0.f, 1.f))});
}

void ProgressLevelView::StopParticle() { _barFVX->Stop(); }

Task<> ProgressLevelView::UpgradeLevel() {
    const CancelToken released = UntilDisabled();
    StopParticle();
    _upgradeFVX->Play();
    Legacy::AudioManager::Play(_levelUp);
    ShowSprites(true);
    // The groups play in list order, each followed by its own delay. With delays of 0.3 and 0.5
    // they start at 0 and 0.3 seconds, and the task ends at 0.8.
    for (const UpgradeGroup& group : _upgradeGroups) {
        group.Play();
        Legacy::AudioManager::Play(_levelReward);
        co_await Seconds(group.Dalay, released);
    }
}

}  // namespace game
