/*
 * Fetches, fills and preloads the rows of the league's ranking. A list calls GetNext for each row
 * and then SetView, which writes the member, place and reward into it. Rows come from a pool and
 * carry their old look with them, so each part that depends on the member is set or hidden again.
 * UIPreloaderController fills that pool ahead of time, so that opening a ranking has less to
 * create.
 */
#include "game/screens/leagues/ranking_view.h"

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/core/attributes/tags.h"
#include "game/core/localization/localization.h"
#include "game/items/item_attributes.h"
#include "game/progression/cases/cases_manager.h"
#include "game/services/assets/assets_manager.h"

namespace game {

namespace {

constexpr size_t RowsPerFrame = 10;
constexpr int32_t PlacesWithMedal = 3;
constexpr float PlayerNameY = 25;  // The player's name makes room for the caption below it.

void ShowForTopPlace(Image& image, const std::vector<Ref<Sprite>>& sprites, int32_t place) {
    // Place 1 takes sprite 0 and place 3 takes sprite 2. From place 4 on the image is hidden and
    // the list is not read.
    const bool isTopPlace = place >= 1 && place <= PlacesWithMedal;
    image.GetObject().SetActive(isTopPlace);
    if (isTopPlace) image.SetSprite(sprites.at(place - 1).Get());
}

}  // namespace

REGISTER(RankingView)
void RankingView::Describe(Fields<RankingView>& fields) {
    FIELDS(_playerNameText, _playerNameRectTransform, _leagueCupsText, _playerPlaceText, _placeImage, _placeSprites);
    FIELDS(_placeParentImage, _placeParentSprites, _gemsIcon, _gemsSprites, _panelImage, _panelSprites, _playerAvatar);
    FIELDS(_playerLock, _playerInfoTexts, _readyForNextLeagueIcon, _rewardImage, _rewardSprites);
}

Task<RankingView*> RankingView::GetNext(AssetsManager& assetsManager, Contract contract, size_t rowCount,
                                        CancelToken token) {
    // The count is of rows already in the list, so a list of 25 pauses before its 11th and 21st
    // row, and not before its first.
    if (rowCount > 0 && rowCount % RowsPerFrame == 0) co_await NextFrame(token);
    RankingView* const row = co_await assetsManager.GetAsset(std::move(contract));
    // The release must come before Check, which ends the call for a cancelled token and would
    // leave the row outside the pool.
    if (token.IsCancelled()) row->Release();
    token.Check();
    co_return row;
}

void RankingView::OnDisable() {
    // SetView does not touch this mark, so a pinned row would otherwise keep it when it is used
    // again for another member.
    SetPlayerLock(false);
    UiElement::OnDisable();
}

void RankingView::SetView(const LeagueMemberData& member, int32_t place) {
    ShowForTopPlace(*_placeImage, _placeSprites, place);
    ShowForTopPlace(*_placeParentImage, _placeParentSprites, place);
    ShowForTopPlace(*_gemsIcon, _gemsSprites, place);

    const LeagueData& league = *_leaguesManager->GetCurrentLeagueData();
    ShowMember(member, league.LeagueCupsAmount);
    // In the highest league there is no next one to be ready for, so the icon stays hidden there
    // whatever the cups.
    _readyForNextLeagueIcon->SetActive(member.Cups >= league.LeagueCupsAmount && !IsHighestLeague());
    SetCups(member.Cups);
    SetPlace(place);
    ShowReward(league.GetLeagueCaseReward(place));
}

void RankingView::SetCups(int32_t cups) { _leagueCupsText->SetText(std::to_string(cups)); }
void RankingView::SetPlace(int32_t place) { _playerPlaceText->SetText(std::to_string(place)); }
void RankingView::SetPlayerLock(bool isPinned) { _playerLock->SetActive(isPinned); }

bool RankingView::IsHighestLeague() const {
    // The highest league is recognized by the manager naming the current league as its own
    // successor. The pointers are compared, not the contents.
    return _leaguesManager->GetNextLeagueData() == _leaguesManager->GetCurrentLeagueData();
}

void RankingView::ShowMember(const LeagueMemberData& member, int32_t threshold) {
    const bool isPlayer = member.IsPlayer;
    _panelImage->SetSprite(_panelSprites.at(isPlayer ? 1 : 0).Get());
    ShowNameAndFace(member, *_progressManager, *_playerNameText, *_playerAvatar);
    _playerNameRectTransform->SetAnchoredPosition(
        {_playerNameRectTransform->GetAnchoredPosition().x, isPlayer ? PlayerNameY : 0});

    // Both captions are hidden first, since the row may have shown the player before. Only the
    // player's row turns one on again.
    for (const auto& caption : _playerInfoTexts) caption->GetObject().SetActive(false);
    if (!isPlayer) return;
    const bool isReady = member.Cups >= threshold;
    Label& caption = *_playerInfoTexts.at(isReady ? 1 : 0);
    caption.GetObject().SetActive(true);
    if (isReady) return;
    // With 320 cups and a threshold of 500 the caption begins with "320/500". The caption for a
    // reached threshold keeps its own text, which is why the method returns before this.
    caption.SetText(
        Format("{0}/{1} {2}", member.Cups, threshold,
               Localization::GetTranslation(IsHighestLeague() ? "Leagues.ToCupGoal" : "Leagues.ToNextLeague")));
}

void RankingView::ShowReward(const CaseReward* reward) {
    _rewardImage->GetObject().SetActive(reward != nullptr);
    if (!reward) return;
    const CaseData* const data = _casesManager->GetCaseData(reward->CaseId());
    const auto* rarity = data ? data->GetAttribute<StaticsTag, RarityAttribute>() : nullptr;
    const Type* const rarities[] = {&TypeOf<CommonRarityAttribute>(), &TypeOf<UncommonRarityAttribute>(),
                                    &TypeOf<SuperRarityAttribute>(), &TypeOf<RareRarityAttribute>(),
                                    &TypeOf<EpicRarityAttribute>()};
    // The position found here is the index into _rewardSprites, so both must keep the same order:
    // a super case is third and takes sprite 2. A missing case or rarity searches for null, which
    // is not in the array, and ends with no sprite.
    const auto found = std::ranges::find(rarities, rarity ? &rarity->GetType() : nullptr);
    _rewardImage->SetSprite(found == std::end(rarities) ? nullptr : _rewardSprites.at(found - rarities).Get());
}

// ---- UIPreloaderController

REGISTER(UIPreloaderController)
void UIPreloaderController::Describe(Fields<UIPreloaderController>& fields) { FIELDS(_rankingPrefab); }

void UIPreloaderController::OnEnable() {
    // The flag belongs to the component, so enabling it again does not repeat the preload.
    if (!std::exchange(_hasPreloaded, true)) PreloadRankingViews().Forget();
}

Task<> UIPreloaderController::PreloadRankingViews() {
    constexpr size_t RowCount = 100;
    // All rows are held until the last one has arrived. If each were released at once, the pool
    // could hand out the same row again and would not grow.
    std::vector<Ref<RankingView>> rows;
    while (rows.size() < RowCount) rows.emplace_back(co_await _assetsManager->GetAsset(_rankingPrefab, &GetObject()));
    for (const auto& row : rows) row->Release();
}

}  // namespace game
