/*
 * Builds the ranking of the player's league row by row, with a countdown running beside it.
 * Enabling the component starts both tasks: the countdown is tied to the component being enabled,
 * while the build has a cancel source of its own. A build removes the old rows, adds the top
 * members, pins the player's row if it lies below them, lays the list out and then scrolls to the
 * player. The rows share _spawnedViews, which also numbers them.
 */
#include "game/screens/leagues/league_ranking_controller.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/layout_groups.h"
#include "engine/ui/ui.h"
#include "game/services/assets/assets_manager.h"

namespace game {

REGISTER(LeagueRankingController)
void LeagueRankingController::Describe(Fields<LeagueRankingController>& fields) {
    FIELDS(_rankingScrollRect, _leagueIcon, _leagueBackground, _leagueNameText, _leagueCupsText, _leagueTimerText);
    FIELDS(_rankingPrefab, _pinnedPlayerSlot, _loading, _memberCount);
}

void LeagueRankingController::OnEnable() {
    const LeagueData* const league = _leaguesManager->GetCurrentLeagueData();
    if (!league) return;
    LeagueTimer(UntilDisabled()).Forget();
    ShowLeagueHeader(league, *_leagueIcon, *_leagueBackground, *_leagueNameText, *_leagueCupsText);
    // The new source is in place before the old one is cancelled, so the token taken below belongs
    // to the new build. Two builds at once would mix their rows in _spawnedViews.
    std::exchange(_build, CancelSource()).Cancel();
    GenerateRankingList(_build.GetToken()).Forget();
}

Task<> LeagueRankingController::LeagueTimer(CancelToken token) {
    co_await CountDownToLeagueEnd(*_leaguesManager, *_leagueTimerText, token);
    ForceEndLeague();
}

void LeagueRankingController::ForceEndLeague() { _leaguesManager->ForceEndLeague(); }

Task<> LeagueRankingController::GenerateRankingList(CancelToken token) {
    _loading->SetActive(true);
    co_await ClearSpawnedViewsAsync(token);

    // Adding rows suspends this task many times, so it works on its own copy of the ranking. The
    // index is read with no wait in between and therefore fits the copy.
    const std::vector<LeagueMemberData> members = _leaguesManager->SaveLeaguesData()->CopyRanking();
    const int32_t playerIndex = _leaguesManager->SaveLeaguesData()->GetPlayerIndex();
    _playerPlace = playerIndex + 1;
    _leaguesManager->SaveLeaguesData()->PreviousPlayerData.Index = playerIndex;

    // With a limit of 50 and 30 members, 30 rows are listed.
    const int32_t topCount = std::min(_memberCount, static_cast<int32_t>(members.size()));
    Ref<RankingView> listedPlayer;
    for (int32_t i = 0; i < topCount; ++i) {
        RankingView* const row = co_await AddRow(members[i], i + 1, token);
        row->SetPlayerLock(false);
        ResetRectTransform(row->GetRect());
        if (i == playerIndex) listedPlayer = row;
    }
    // An index of 72 with 50 listed rows gives a pinned row with place 73. An index of 10 is
    // already in the list, and a negative one means there is no row to pin.
    const bool isPlayerPinned = playerIndex >= 0 && playerIndex >= topCount;
    if (isPlayerPinned) Pin(*co_await AddRow(members[playerIndex], _playerPlace, token));
    _leaguesManager->ProvideCurrentLeagueToDatabase();

    // Centering reads the positions of the rows, so it has to wait for the layout.
    co_await LayOutList(isPlayerPinned, token);
    if (listedPlayer) CenterOnItem(listedPlayer->GetRect());
}

Task<> LeagueRankingController::ClearSpawnedViewsAsync(CancelToken token) {
    // The list is emptied before the wait, so the next rows are numbered from 0 again. A row that
    // is already gone is skipped.
    for (const auto& row : std::exchange(_spawnedViews, {}))
        if (row) row->GetObject().Destroy();
    co_await NextFrame(token);
}

// The member is taken by value because the task suspends before it uses him. The number of rows so
// far is the index of the new one, so a pinned row follows the last listed one. The player's cups
// are saved here, which covers his row whether it is listed or pinned.
Task<RankingView*> LeagueRankingController::AddRow(LeagueMemberData member, int32_t place, CancelToken token) {
    RankingView* const row =
        co_await RankingView::GetNext(*_assetsManager, _rankingPrefab, _spawnedViews.size(), token);
    _spawnedViews.emplace_back(row);
    row->SetView(member, place);
    if (member.IsPlayer) _leaguesManager->SaveLeaguesData()->PreviousPlayerData.Cups = member.Cups;
    co_return row;
}

void LeagueRankingController::Pin(RankingView& row) const {
    // The row is stretched after it has moved, because it has to fill its new parent, the slot.
    row.GetObject().SetParent(&_pinnedPlayerSlot->GetObject(), Keep::Local);
    row.GetRect().Stretch();
    row.SetPlayerLock(true);
}

Task<> LeagueRankingController::LayOutList(bool hasPinnedRow, CancelToken token) {
    // The padding lets the last rows scroll out from behind the pinned one.
    RectTransform& content = *_rankingScrollRect->GetContent();
    auto& group = *content.GetObject().GetComponent<VerticalGroup>();
    glm::vec4 padding = group.GetPadding();
    // A slot 120.5 high gives a padding of 120. Without a pinned row the padding goes back to 0,
    // since the content may still have that of an earlier build.
    padding.y = hasPinnedRow ? std::trunc(_pinnedPlayerSlot->GetSize().y) : 0;
    group.SetPadding(padding);

    _loading->SetActive(false);
    for (int rebuilds = 0; rebuilds < 2; ++rebuilds) {
        Ui::Current().layout.Rebuild(content);
        co_await NextFrame(token);
    }
    Ui::Current().Update();
}

void LeagueRankingController::ResetRectTransform(RectTransform& row) {
    row.SetSizeDelta({row.GetSizeDelta().x, RankingRowHeight});
}

// Moves the content by the distance from the row to the middle of the viewport. Both points are
// converted to the space of the content's parent, in which the content moves. With the middle at
// -400 and the row at -1500, the content goes up by 1100.
void LeagueRankingController::CenterOnItem(const RectTransform& target) const {
    RectTransform& content = *_rankingScrollRect->GetContent();
    const RectTransform& viewport = _rankingScrollRect->GetViewport();
    const Transform& space = *content.GetParent();
    glm::vec2 offset =
        space.ToLocal(viewport.ToWorld({viewport.GetRect().GetCenter(), 0})) - space.ToLocal(target.GetPosition());
    if (!_rankingScrollRect->ScrollsHorizontally()) offset.x = 0;

    // The overhang is how far the content can scroll. Content 3000 high in a viewport of 800 may
    // stand between 0 and 2200, so rows near either end stay off the middle. For content shorter
    // than the viewport the overhang is 0, which keeps the limits of the clamp in order.
    const glm::vec2 overhang = glm::max(content.GetSize() - viewport.GetSize(), 0.f);
    // While the list was short, it began to spring back to its top.
    _rankingScrollRect->StopMovement();
    content.SetAnchoredPosition(
        glm::clamp(content.GetAnchoredPosition() + offset, glm::vec2(-overhang.x, 0), glm::vec2(0, overhang.y)));
}

}  // namespace game
