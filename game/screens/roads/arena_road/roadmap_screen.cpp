/*
 * Builds the road anew on each opening and moves two markers along it. SetRoadmap drives the flow
 * in a fixed order: load the sections, gather their nodes into a sorted list, let the layout
 * settle, place the markers, run the animation, request the rewards. The tween changes _animValue
 * and completes the nodes it passes, while Tick turns that number into marker heights each frame.
 * The counter _openings tells a flow that has waited whether the screen still belongs to it.
 */
#include "game/screens/roads/arena_road/roadmap_screen.h"

#include <algorithm>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/tasks/waits.h"
#include "engine/ui/ui.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/services/assets/assets_manager.h"

namespace game {

namespace {
constexpr int SectionsAhead = 5;
constexpr float StartBelowFirstNode = 1.2f;  // In units of the world.
constexpr float MoveSeconds = 0.3f;

// Moves the content up by this distance, but not beyond its ends.
void Scroll(ScrollView& scroll, float distance) {
    RectTransform& content = *scroll.GetContent();
    // The content can move only by the part that does not fit: with 3000 of content and 1000 of
    // viewport, a position of 1900 moved by 300 stops at 2000. Shorter content gives 0.
    const float hidden = std::max(0.f, content.GetSize().y - scroll.GetViewport().GetSize().y);
    const glm::vec2 position = content.GetAnchoredPosition();
    content.SetAnchoredPosition({position.x, std::clamp(position.y + distance, 0.f, hidden)});
}
}  // namespace

REGISTER(RoadmapScreen)
void RoadmapScreen::Describe(Fields<RoadmapScreen>& fields) {
    FIELDS(_roadmapView, _bestCupsPoint, _pointParent, _scrollRect, _exitButton, _canvasGroup, _currentCupsPoint);
    FIELDS(_currentTrophiesText, _levelProgress, _rewardsFillDuration);
}

void RoadmapScreen::OnEnable() {
    AbstractScreen::OnEnable();
    SetRoadmap().Forget();
    _isScreenOpen = true;
}

// The sections release themselves when they are disabled with the screen.
void RoadmapScreen::OnDisable() {
    AbstractScreen::OnDisable();
    // The keys refer to nodes inside the sections, so both lists are emptied together.
    _roadmapViews.clear();
    _keys.clear();
    _isScreenOpen = false;
}

void RoadmapScreen::OnLateUpdate() {
    if (_isScreenOpen) Tick();
}

// ---- opening

Task<> RoadmapScreen::SetRoadmap() {
    const int opening = ++_openings;
    const auto isStale = [this, opening] { return opening != _openings; };
    _run.Kill();
    // The guard acts on every way out, early returns included, so that the screen does not stay
    // invisible or locked. It still calls isStale at the end, which therefore has to be declared
    // before it.
    const ScopeGuard unlock([&] {
        if (isStale() || !_canvasGroup) return;
        _follow = false;
        _canvasGroup->SetAlpha(1);
        Road::Unlock(_scrollRect, _exitButton);
    });

    Log::Info(Format("[SupportDiagnostics] Roadmap reward flow started; lastTrophy={0}, arena={1}",
                     _arenaManager->LastTrophy(), _arenaManager->SelectedLeagueIndex()));
    _canvasGroup->SetAlpha(0);
    if (!co_await BuildSections()) co_return;
    BuildKeys();
    if (_currentCupsPoint) Road::MoveToEnd(_currentCupsPoint->GetObject());
    Road::MoveToEnd(_bestCupsPoint->GetObject());

    // The marker heights come from the nodes' positions, so the layout is rebuilt and given a
    // frame before the markers are placed.
    co_await NextFrame();
    Ui::Current().layout.Rebuild(static_cast<RectTransform&>(GetTransform()));
    co_await NextFrame();
    if (isStale()) co_return;
    MovePointAlongMultipleLevels(float(_arenaManager->LastTrophy()), false).Forget();
    Road::Lock(*_scrollRect, *_exitButton);

    co_await NextFrame();
    if (isStale()) co_return;
    ScrollToCenter(_scrollRect.Get(), _bestCupsPoint.Get());
    _canvasGroup->SetAlpha(1);
    co_await AnimateAllLevelsSmooth();
    if (isStale()) co_return;

    Road::Loosen(*_scrollRect);
    _follow = false;
    // The request uses the number that the marker ran to, not a newly read one, so it matches what
    // was shown.
    _arenaManager->TryGetArenaReward(_currentTrophies);
    Log::Info(
        Format("[SupportDiagnostics] Roadmap reward calculation dispatched; currentTrophies={0}", _currentTrophies));
}

Task<bool> RoadmapScreen::BuildSections() {
    const CancelToken closed = UntilDisabled();
    const int count = _arenaManager->SelectedLeagueIndex() + SectionsAhead;
    _currentTrophies = 0;
    _cupsAmount = _inventoriesManager->GetItemAmount(Constants::TrophiesCurrencyId);
    for (int level = 0, end = 0; level < count; ++level) {
        _assetsManager->EnqueueContract(_roadmapView);
        RoadmapView* view = co_await _assetsManager->GetAsset(_roadmapView);
        // OnDisable has already emptied the list, and a late section would end up among those of
        // the next opening.
        if (closed.IsCancelled()) {
            view->Release();
            co_return false;
        }
        Road::MoveToEnd(view->GetObject());
        // SetArena goes before SetTrophy, because it stores the parent for the point copies that
        // SetTrophy starts.
        view->SetArena(level, *_pointParent).Forget();
        const int start = end;
        // Each section starts where the one before it ended: if the first two levels need 100 and
        // 200 cups, they cover 0 to 100 and 100 to 300.
        end += _arenaManager->GetRequiredCupsPerLevel(level);
        // Taking the larger number keeps the marker from running backwards after losses.
        _currentTrophies = std::max(_arenaManager->LastTrophy(), _arenaManager->CurrentTrophies());
        view->SetTrophy(end, _arenaManager->LastTrophy(), start, _arenaManager->ArenaConfig().IntermediateABRewards,
                        level);
        _roadmapViews.emplace_back(view);
    }
    co_return true;
}

// The nodes must have got their cups from SetTrophy by now. GetBracket relies on the sorted order.
void RoadmapScreen::BuildKeys() {
    _keys.clear();
    for (const auto& section : _roadmapViews) {
        for (const auto& node : section->MiniRewardViews()) _keys.push_back({node->Trophies(), node});
        _keys.push_back({section->LastMiniRewardView().Trophies(), &section->LastMiniRewardView()});
    }
    std::ranges::sort(_keys, {}, &KeyPoint::Trophies);
}

// ---- the marker's run

Task<> RoadmapScreen::AnimateAllLevelsSmooth() {
    if (_arenaManager->LastTrophy() == _currentTrophies) co_return;
    _follow = true;
    // The last whole number of cups has to survive from step to step, and the lambda, which is not
    // mutable, can change it only through a pointer.
    const auto last = std::make_shared<int>(_arenaManager->LastTrophy());
    _animValue = float(*last);
    _run = Tween::To(*this, &RoadmapScreen::_animValue, float(_currentTrophies), _rewardsFillDuration)
               .With(Ease::Linear)
               .OnStep([this, last] {
                   const int cups = ToInteger(std::floor(_animValue));
                   if (cups != *last) CompleteNodes(std::exchange(*last, cups), cups);
               });
    co_await _run;
}

void RoadmapScreen::CompleteNodes(int after, int upTo) {
    // The lower bound is excluded and the upper one included, so a node completes once however
    // many cups a frame skips: a step from 98 to 103 passes a node at 100, and the next step from
    // 103 does not.
    const auto isPassed = [=](const MiniRewardView& node) {
        return after < node.Trophies() && node.Trophies() <= upTo;
    };
    for (const auto& section : _roadmapViews) {
        for (const auto& node : section->MiniRewardViews())
            if (isPassed(*node)) node->UpgradeLevel().Forget();
        if (isPassed(section->LastMiniRewardView())) section->UpgradeLevel().Forget();
    }
}

Task<> RoadmapScreen::MovePointAlongMultipleLevels(float to, bool isAnim) {
    if (isAnim) co_return co_await Tween::To(*this, &RoadmapScreen::_animValue, to, MoveSeconds).With(Ease::Linear);
    _animValue = to;
    UpdatePointPosition(to, *_bestCupsPoint);
    UpdateLossPoint();
}

// ---- each frame

void RoadmapScreen::Tick() {
    UpdatePointPosition(_animValue, *_bestCupsPoint);
    UpdateLossPoint();
    if (_follow) UpdateScrollFollow();
}

RoadmapScreen::Bracket RoadmapScreen::GetBracket(float value) const {
    if (_keys.empty()) return {};
    if (value <= float(_keys.front().Trophies)) return {_keys.front().View.Get()};
    if (value >= float(_keys.back().Trophies)) return {_keys.back().View.Get()};
    // The checks above ensure that a larger key exists and is not the first. The lower key is at
    // most the value and the upper one is above it, so the divisor is positive even when nodes
    // share their cups. Between 100 and 200, a value of 150 gives 0.5.
    const auto upper = std::ranges::find_if(_keys, [=](const KeyPoint& key) { return value < float(key.Trophies); });
    const auto lower = std::prev(upper);
    return {lower->View.Get(), upper->View.Get(),
            (value - float(lower->Trophies)) / float(upper->Trophies - lower->Trophies)};
}

void RoadmapScreen::UpdatePointPosition(float value, RectTransform& point) const {
    const auto [lower, upper, t] = GetBracket(value);
    if (!lower) return;
    const auto getHeight = [&](const MiniRewardView& node, float below = 0) {
        return point.GetParent()->ToLocal(node.ProgressPoint().GetPosition() - glm::vec3(0, below, 0)).y;
    };

    glm::vec3 position = point.GetLocalPosition();
    // Below the first node there is no pair to move between, so the way begins StartBelowFirstNode
    // under it: with that node at 50 cups, a value of 25 stands halfway.
    if (const float first = float(_keys.front().Trophies); value < first) {
        const float part = first == 0 ? 0 : std::clamp(value / first, 0.f, 1.f);
        position.y = std::lerp(getHeight(*lower, StartBelowFirstNode), getHeight(*lower), part);
    } else {
        position.y = upper ? std::lerp(getHeight(*lower), getHeight(*upper), t) : getHeight(*lower);
    }
    // The way through the world rounds differently wherever the list stands, which is no reason to draw anew.
    if (std::abs(position.y - point.GetLocalPosition().y) > 0.01f) point.SetLocalPosition(position);
}

// After lost duels this marker stays behind the other one.
void RoadmapScreen::UpdateLossPoint() {
    if (!_currentCupsPoint) return;
    // With 300 cups reached and 250 left, the other marker stands at 300 and this one at 250.
    const float cups = std::min(_animValue, float(_cupsAmount));
    UpdatePointPosition(cups, *_currentCupsPoint);
    _currentTrophiesText->SetText(std::to_string(ToInteger(std::floor(cups))));
}

void RoadmapScreen::UpdateScrollFollow() {
    // Each frame covers a share of the way that is still left, so the view trails the marker
    // instead of jumping to it.
    Scroll(*_scrollRect, Road::GetWayToCenter(*_scrollRect, *_bestCupsPoint) * Road::FollowShare);
    Legacy::AudioManager::Play(_levelProgress);
}

void RoadmapScreen::ScrollToCenter(ScrollView* scroll, const RectTransform* target) {
    if (!scroll || !target) return;
    Ui::Current().Update();
    Scroll(*scroll, Road::GetWayToCenter(*scroll, *target));
}

}  // namespace game
