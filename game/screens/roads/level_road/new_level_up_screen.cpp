/*
 * Builds a column of level views, runs a marker from the last rewarded experience to the present
 * one, and then asks for the pending rewards. A position on the road is one number, whose whole
 * part picks the view and whose fraction is the way through it. MovePointAlongMultipleLevels
 * splits that number on each step of the run, while a second, endless tween keeps scrolling to the
 * view it has picked. _updateVersion goes up on opening and closing, and each flow compares it
 * after every wait.
 */
#include "game/screens/roads/level_road/new_level_up_screen.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/particles/particle_effect.h"
#include "engine/tasks/waits.h"
#include "engine/ui/ui.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/progression/opponent_profiles/icon_hub.h"
#include "game/services/assets/assets_manager.h"

namespace game {

namespace {
constexpr int LevelsFromCurrent = 10;
constexpr float SecondsForEachLevel = 2;
constexpr float LeastRun = 0.01f;  // In levels.
constexpr float BelowCenter = 10;

// Experience piles up beyond the last level, where the marker would otherwise cross the last view again and again. A
// whole level would put it at the lower end of that view.
float GetPart(int experience, int needed) {
    constexpr float FullBar = 0.999f;
    // With 150 of 100 points the part is 0.999, and a level that needs nothing gives 0 instead of
    // a division by zero.
    return needed == 0 ? 0 : std::min(float(experience) / float(needed), FullBar);
}

RectTransform* GetRect(const Ref<ProgressLevelView>& view) {
    return view ? &static_cast<RectTransform&>(view->GetTransform()) : nullptr;
}

void Scroll(ScrollView& scroll, float distance) {
    RectTransform& content = *scroll.GetContent();
    content.SetLocalPosition(content.GetLocalPosition() + glm::vec3(0, distance, 0));
}
}  // namespace

REGISTER(NewLevelUpScreen)
void NewLevelUpScreen::Describe(Fields<NewLevelUpScreen>& fields) {
    FIELDS(_levelView, _scrollPoint, _scrollRect, _exitButton, _barParticle, _avatar, _playerName, _infoParent);
    FIELDS(_levelProgress);
}

void NewLevelUpScreen::OnEnable() {
    AbstractScreen::OnEnable();
    UpdateState().Forget();
    _playerName->SetText(_progressManager->PlayerName());
    _avatar->SetSprite(Legacy::IconHub::GetAvatar(_progressManager->AvatarId()));
}

void NewLevelUpScreen::OnDisable() {
    AbstractScreen::OnDisable();
    // This makes every waiting flow stale, so their guards no longer act. The tweens and the lock
    // therefore have to be cleared here.
    ++_updateVersion;
    _scrollFollowTween.Kill();
    _run.Kill();
    _progressLevelViews.clear();
    _currentView = _nextView = nullptr;
    Road::Unlock(_scrollRect, _exitButton);
}

// ---- opening

Task<> NewLevelUpScreen::UpdateState() {
    const int version = ++_updateVersion;
    const auto isStale = [this, version] { return version != _updateVersion; };
    const ScopeGuard unlock([&] {
        if (isStale()) return;
        _scrollFollowTween.Kill();
        Road::Unlock(_scrollRect, _exitButton);
    });

    co_await BuildViews(version);
    if (isStale()) co_return;
    _infoParent->GetObject().SetSiblingIndex(-1);
    PlaceMarkers(GetPart(_progressManager->LastRewardedExp(), _progressManager->LastRewardedMaxExp()), false);
    if (_currentView) Ui::Current().layout.Rebuild(*GetRect(_currentView)->GetParentRect());
    co_await NextFrame();
    if (isStale()) co_return;

    Road::Lock(*_scrollRect, *_exitButton);
    ScrollToCenter(_scrollRect.Get(), GetRect(_currentView));
    co_await NextFrame();
    if (isStale()) co_return;
    co_await AnimateAllLevelsSmooth(version);
    if (isStale()) co_return;

    Road::Loosen(*_scrollRect);
    _scrollFollowTween.Kill();
    for (const auto& view : _progressLevelViews) view->StopParticle();
    co_await Seconds(1);
    if (isStale()) co_return;
    // The request comes last: a screen that closes during the run or the second after it returns
    // earlier, and the rewards stay unrequested by this flow.
    _progressManager->TryReceiveProgressRewards();
}

Task<> NewLevelUpScreen::BuildViews(int version) {
    // Views up to this index count as upgraded already, so the run plays the upgrade only for
    // those after it.
    const int rewarded = _lastLevelIndex = _progressManager->LastRewardedLevel();
    // At level 7 of at most 12, this gives 12 views and not 17.
    const int count = std::min(_progressManager->MaxLevel(), _progressManager->CurrentLevel() + LevelsFromCurrent);
    for (int i = 0; i < count; ++i) {
        _assetsManager->EnqueueContract(_levelView);
        ProgressLevelView* view = co_await _assetsManager->GetAsset(_levelView);
        if (version != _updateVersion) co_return view->Release();
        _progressLevelViews.emplace_back(view);
        view->SetLevel(i + 1, rewarded + 1, _infoParent).Forget();
        view->RewardBar().SetActive(i != 0);
        if (i == rewarded) _currentView = view;
        // When the rewarded level is the last one built, no next view is set, and PlaceMarkers
        // skips it.
        if (i == rewarded + 1) _nextView = view;
    }
    // Pooled views may come back in any order among their siblings. Moving each to the end in turn
    // restores the order of the list.
    for (const auto& view : _progressLevelViews) Road::MoveToEnd(view->GetObject());
}

// ---- the marker's run

Task<> NewLevelUpScreen::AnimateAllLevelsSmooth(int version) {
    const int rewarded = _progressManager->LastRewardedLevel(), current = _progressManager->CurrentLevel();
    const float part = GetPart(_progressManager->CurrentExp(), _progressManager->MaxExp());
    const float start =
        float(rewarded) + GetPart(_progressManager->LastRewardedExp(), _progressManager->LastRewardedMaxExp());
    // From level index 3 at half its experience to index 5 at a fifth, the run goes from 3.5 to
    // 5.2 and takes (5 - 3 + 1) * 2 = 6 seconds.
    const float end = float(current) + part;
    if (end - start <= LeastRun) co_return PlaceMarkers(part, false);

    _barParticle->Play();
    _run = Tween::Between(*this, start, end, float(current - rewarded + 1) * SecondsForEachLevel,
                          [this](float t) { MovePointAlongMultipleLevels(t); })
               .With(Ease::OutQuad)
               .Unscaled();
    MaintainSmoothScrollFollow();
    co_await _run;
    if (version == _updateVersion) _barParticle->Stop();
}

void NewLevelUpScreen::MovePointAlongMultipleLevels(float t) {
    if (_progressLevelViews.empty()) return;
    const int last = int(_progressLevelViews.size()) - 1;
    const int index = std::clamp(ToInteger(std::floor(t)), 0, last);
    // One step may cross several levels: from index 3 to 5, the views 4 and 5 are both upgraded.
    for (int i = _lastLevelIndex + 1; i <= index; ++i) _progressLevelViews[i]->UpgradeLevel().Forget();
    _lastLevelIndex = index;
    _currentView = _progressLevelViews[index];
    // On the last view, the next one is that same view.
    _nextView = _progressLevelViews[std::min(index + 1, last)];
    PlaceMarkers(t - std::floor(t), true);
}

void NewLevelUpScreen::PlaceMarkers(float t, bool withAnimation) {
    if (_nextView) _nextView->SetPointAlongRectY(t, withAnimation);
    SetPointAlongRectY(GetRect(_currentView), _scrollPoint.Get(), t);
}

void NewLevelUpScreen::SetPointAlongRectY(const RectTransform* element, RectTransform* point, float t) const {
    if (!element || !point) return;
    const float height = element->GetSize().y;
    // A part of 0 is the lower edge of the view, 0.5 its middle and 1 its upper edge: at a height
    // of 200, a part of 0.25 gives 50 below the middle. The view's anchored position is added
    // without conversion, so view and point have to be measured from the same origin.
    const float y = std::clamp(t, 0.f, 1.f) * height - height / 2 + element->GetAnchoredPosition().y;
    point->SetAnchoredPosition({point->GetAnchoredPosition().x, y});
    Legacy::AudioManager::Play(_levelProgress);
}

// ---- following the marker

void NewLevelUpScreen::ScrollToCenter(ScrollView* scroll, const Transform* target) {
    if (!scroll || !target) return;
    Ui::Current().Update();  // A new screen may not have its size yet.
    Scroll(*scroll, Road::GetWayToCenter(*scroll, *target) - BelowCenter);
}

void NewLevelUpScreen::MaintainSmoothScrollFollow() {
    constexpr float LoopSeconds = 999;
    _scrollFollowTween.Kill();
    // The tween's value is ignored, as it serves only to call the step again and again. It loops
    // until it is killed, so each way out of the flow has to do that.
    _scrollFollowTween = Tween::Between(*this, 0.f, 1.f, LoopSeconds, [this](float) { SmoothScrollStep(); })
                             .With(Ease::Linear)
                             .Loop()
                             .Unscaled();
}

void NewLevelUpScreen::SmoothScrollStep() {
    // The view under the marker is followed, not the marker itself, so the target changes only
    // when the run enters another level.
    if (_currentView)
        Scroll(*_scrollRect, Road::GetWayToCenter(*_scrollRect, _currentView->GetTransform()) * Road::FollowShare);
}

}  // namespace game
