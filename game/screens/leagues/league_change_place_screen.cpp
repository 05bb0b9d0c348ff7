/*
 * Replays the player's change of place in his league. ShowResult stops an earlier showing, then
 * GenerateRankingList reads the members, builds their rows at the old places, and plays a tween
 * that counts the cups and moves the rows. Only after a move that was waited out is the new place
 * saved and the exit shown; if the player isn't a member, the exit appears without a move. _others
 * and _otherViews run in parallel, and GetOtherSlot turns their common index into a slot.
 */
#include "game/screens/leagues/league_change_place_screen.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/ui.h"
#include "engine/ui/ui_tweens.h"
#include "game/services/assets/assets_manager.h"

namespace game {

namespace {

constexpr float RowInset = 20;
// At 0.08 seconds per slot a move of two slots would take 0.16 seconds, which this raises to 0.2.
constexpr float ShortestSlideSeconds = 0.2f;
constexpr float SecondsBeforeExit = 1;

// The other members leave the player's slot free.
int32_t GetOtherSlot(int32_t otherIndex, int32_t playerIndex) {
    // With the player at 2, the others 0, 1, 2 and 3 get the slots 0, 1, 3 and 4.
    return otherIndex < playerIndex ? otherIndex : otherIndex + 1;
}

float GetWorldY(const RectTransform& rect, float localY) { return rect.ToWorld({0, localY, 0}).y; }
float GetWorldCenterY(const RectTransform& rect) { return GetWorldY(rect, rect.GetRect().GetCenter().y); }

}  // namespace

REGISTER(LeagueChangePlaceScreen)
void LeagueChangePlaceScreen::Describe(Fields<LeagueChangePlaceScreen>& fields) {
    FIELDS(_leagueIcon, _leagueBackground, _leagueTimerText, _leagueNameText, _leagueCupsText, _content, _viewport);
    FIELDS(_scrollRect, _rowPrefab, _canvasGroup, _animation, _exitButton, _rowHeight, _cupsCountDuration);
    FIELDS(_elevateScale, _elevateDuration, _moveDurationPerSlot, _settleDuration);
}

void LeagueChangePlaceScreen::OnEnable() {
    AbstractScreen::OnEnable();
    _exitButton->SetActive(false);
    _canvasGroup->SetAlpha(0);
    _cancellationTokenSource = CancelSource();
    LeagueTimer(_cancellationTokenSource.GetToken()).Forget();
    ShowLeagueHeader(_leaguesManager->GetCurrentLeagueData(), *_leagueIcon, *_leagueBackground, *_leagueNameText,
                     *_leagueCupsText);
}

void LeagueChangePlaceScreen::OnDisable() {
    _scrollRect->SetEnabled(false);
    _cancellationTokenSource.Cancel();
    AbstractScreen::OnDisable();
}

Task<> LeagueChangePlaceScreen::LeagueTimer(CancelToken token) {
    if (_leaguesManager->SaveLeaguesData()) co_await CountDownToLeagueEnd(*_leaguesManager, *_leagueTimerText, token);
}

void LeagueChangePlaceScreen::ShowResult(int32_t previousCups, int32_t currentIndex, int32_t previousIndex) {
    // An earlier showing may still be moving the rows. They must be at rest before they go back to the pool.
    std::exchange(_showing, CancelSource()).Cancel();
    // The token is cancelled before this, so that a PlayAnimation that waits for the tween finds
    // itself cancelled when the tween completes, and doesn't go on to save its result.
    std::exchange(_sequence, Tween()).Complete();

    Ui::Current().Update();
    GenerateRankingList(previousCups, currentIndex, previousIndex, _showing.GetToken()).Forget();
}

Task<> LeagueChangePlaceScreen::GenerateRankingList(int32_t previousCups, int32_t currentIndex, int32_t previousIndex,
                                                    CancelToken token) {
    co_await NextFrame(token);
    _animation->Play();
    try {
        if (ReadMembers()) {
            co_await BuildRows(previousIndex, previousCups, token);
            CenterOnRect(_playerView->GetRect());
            co_await PlayAnimation(previousIndex, currentIndex, previousCups, _playerData.Cups, token);
            // RefreshAllViews has shown the exit on this path, after its pause.
            co_return;
        }
        co_await ClearSpawnedViews(token);
    } catch (const std::exception&) {
        Log::Exception(GetObject().GetPath());
    }
    // There is nothing to watch, and the screen would block the menu for good without its exit.
    _exitButton->SetActive(true);
}

// ---- rows

bool LeagueChangePlaceScreen::ReadMembers() {
    SaveLeagueData* const record = _leaguesManager->SaveLeaguesData();
    if (!record) return false;
    const auto player = std::ranges::find_if(record->Members, &LeagueMemberData::IsPlayer);
    if (player == record->Members.end()) return false;
    _playerData = *player;
    _others = record->CopyRanking();
    std::erase_if(_others, [](const LeagueMemberData& member) { return member.IsPlayer; });
    return true;
}

Task<> LeagueChangePlaceScreen::BuildRows(int32_t oldIndex, int32_t previousCups, CancelToken token) {
    co_await ClearSpawnedViews(token);
    _content->SetAnchoredPosition({0, 0});
    _content->SetSize(Axis::Vertical, _rowHeight * static_cast<float>(_others.size() + 1));

    for (int32_t k = 0; k < std::ssize(_others); ++k)
        _otherViews.emplace_back(co_await AddRow(_others[k], GetOtherSlot(k, oldIndex), token));
    _playerView = co_await AddRow(_playerData, oldIndex, token);
    // The row was filled from _playerData, which has the present cups, but the count starts from
    // the old ones.
    _playerView->SetCups(previousCups);
}

Task<> LeagueChangePlaceScreen::ClearSpawnedViews(CancelToken token) {
    for (const auto& row : std::exchange(_spawnedViews, {}))
        if (row) row->Release();
    _otherViews.clear();
    _playerView = nullptr;
    co_await NextFrame(token);
}

// The member is taken by value, because a reference might not outlive the wait.
Task<RankingView*> LeagueChangePlaceScreen::AddRow(LeagueMemberData member, int32_t slot, CancelToken token) {
    RankingView* const row = co_await RankingView::GetNext(*_assetsManager, _rowPrefab, _spawnedViews.size(), token);
    // The row is recorded at once, so that the next ClearSpawnedViews releases it even if the
    // building is cut short.
    _spawnedViews.emplace_back(row);
    ResetRectTransform(*row);
    row->SetView(member, slot + 1);
    SetSlot(*row, static_cast<float>(slot));
    co_return row;
}

// ---- the move

Task<> LeagueChangePlaceScreen::PlayAnimation(int32_t oldIndex, int32_t newIndex, int32_t previousCups,
                                              int32_t currentCups, CancelToken token) {
    // The appended steps follow one another: count, lift, slide, settle. The player's row becomes
    // the last sibling before it slides past the others, and gets the index of its new slot at the
    // end.
    RectTransform& playerRect = _playerView->GetRect();
    TweenSequence sequence(*this);
    sequence
        .Append(Tween::Between(*this, previousCups, currentCups, _cupsCountDuration,
                               [this](int32_t cups) { _playerView->SetCups(cups); }))
        .Append(ScaleTo(playerRect, _elevateScale, _elevateDuration))
        .Call([this] { _playerView->GetObject().SetSiblingIndex(std::numeric_limits<int>::max()); })
        .Append(SlidePlayer(oldIndex, newIndex))
        .Append(ScaleTo(playerRect, 1, _settleDuration).With(Ease::OutBack));
    for (int32_t k = 0; k < std::ssize(_otherViews); ++k) {
        const int32_t slot = GetOtherSlot(k, newIndex);
        // Only the rows between the two places move, by one slot each. When the player goes from 5
        // to 2, the others 2, 3 and 4 go to the slots 3, 4 and 5, while 1 stays at 1 and 5 stays
        // at 6.
        if (slot == GetOtherSlot(k, oldIndex)) continue;
        const glm::vec2 position = GetSlotPosition(static_cast<float>(slot));
        sequence.Join(SlideTo(_otherViews[k]->GetRect(), position, _settleDuration).With(Ease::OutBack));
    }
    sequence.Call([this, newIndex] { _playerView->GetObject().SetSiblingIndex(newIndex); });
    // ShowResult needs the tween in a field to complete it. A cancelled wait has to leave the
    // method here, before anything is saved.
    _sequence = sequence;
    co_await _sequence.Wait(token);

    _leaguesManager->SaveLeaguesData()->PreviousPlayerData = {.Cups = currentCups, .Index = newIndex};
    _leaguesManager->ProvideCurrentLeagueToDatabase();
    _scrollRect->StopMovement();
    // Scrolling by hand starts only now, since until then CenterOnRect places the content.
    _scrollRect->SetEnabled(true);
    co_await RefreshAllViews(newIndex);
}

// The tween runs over a fractional slot, and each step moves the row, keeps it centred and rounds
// its place. From slot 12 to 2 it takes 0.8 seconds by default, and at slot 3.4 the label reads 4.
Tween LeagueChangePlaceScreen::SlidePlayer(int32_t oldIndex, int32_t newIndex) {
    const auto from = static_cast<float>(oldIndex), to = static_cast<float>(newIndex);
    const auto moveTo = [this](float slot) {
        SetSlot(*_playerView, slot);
        CenterOnRect(_playerView->GetRect());
        _playerView->SetPlace(RoundToInteger(slot) + 1);  // A label ignores the text that it has already.
    };
    const float seconds = std::max(ShortestSlideSeconds, _moveDurationPerSlot * std::abs(to - from));
    return Tween::Between(*this, from, to, seconds, moveTo).With(Ease::InOutQuad);
}

// The labels of the other rows still have their old places, because the move changed only their
// positions.
Task<> LeagueChangePlaceScreen::RefreshAllViews(int32_t newIndex) {
    for (int32_t k = 0; k < std::ssize(_otherViews); ++k)
        _otherViews[k]->SetView(_others[k], GetOtherSlot(k, newIndex) + 1);
    _playerView->SetView(_playerData, newIndex + 1);
    co_await Seconds(SecondsBeforeExit, _cancellationTokenSource.GetToken());
    _exitButton->SetActive(true);
}

// ---- layout

glm::vec2 LeagueChangePlaceScreen::GetSlotPosition(float slot) const { return {0, -_rowHeight * (0.5f + slot)}; }

// The half slot is there because a row is placed by its centre: with a height of 170, slot 0 lies
// at -85 and slot 2 at -425.
void LeagueChangePlaceScreen::SetSlot(RankingView& row, float slot) const {
    row.GetRect().SetAnchoredPosition(GetSlotPosition(slot));
}

// The anchors span the width and meet at the top edge, so the size delta makes a row 40 narrower
// than its parent but gives its full height. The centred pivot lets it grow evenly on all sides.
void LeagueChangePlaceScreen::ResetRectTransform(RankingView& row) {
    row.GetRect().SetAnchors({0, 1}, {1, 1}).SetPivot({0.5f, 0.5f}).SetSizeDelta({-2 * RowInset, RankingRowHeight});
}

void LeagueChangePlaceScreen::CenterOnRect(const RectTransform& target) const {
    glm::vec3 position = _content->GetPosition();
    position.y = ClampContentWorldY(position.y + GetWorldCenterY(*_viewport) - GetWorldCenterY(target));
    _content->SetPosition(position);
}

// Keeps the content from leaving a gap at either end. The two limits are the positions at which
// the bottom or the top edges meet. Content of 5100 in a viewport of 1000 puts atBottom 4100 above
// atTop, but content of 510 puts it 490 below, and std::clamp needs the smaller limit first.
float LeagueChangePlaceScreen::ClampContentWorldY(float desiredY) const {
    const Rect content = _content->GetRect(), viewport = _viewport->GetRect();
    const float y = _content->GetPosition().y;
    const float atBottom = y + GetWorldY(*_viewport, viewport.min.y) - GetWorldY(*_content, content.min.y);
    const float atTop = y + GetWorldY(*_viewport, viewport.max.y) - GetWorldY(*_content, content.max.y);
    return std::clamp(desiredY, std::min(atBottom, atTop), std::max(atBottom, atTop));
}

}  // namespace game
