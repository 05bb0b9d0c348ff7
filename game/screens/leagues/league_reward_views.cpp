/*
 * Fills the views that show rewards, from a single icon with an amount up to the reward table and
 * a member's panel. The table and the panel both pass a ComplexReward to ShowRewards, which deals
 * its parts out to MemberRewardViews by position. Each of these finds the icon through the manager
 * for its kind of reward. Nothing here changes the league or pays a reward.
 */
#include "game/screens/leagues/league_reward_views.h"

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/core/utilities/labels.h"
#include "game/items/items_manager.h"
#include "game/progression/cases/cases_manager.h"

namespace game {

namespace {

struct PlaceLabel {
    std::string text;
    Color color = Color::White;
};

// Two or more numbers are read as a range of which the first two are the ends: {4, 10} gives
// "4th-10th" in white. A single place from 1 to 3 has its own text and colour. An empty list
// counts as place 0 and gets a label without text.
PlaceLabel GetPlaceLabel(const std::vector<int32_t>& places) {
    if (places.size() > 1) return {Format("{0}th-{1}th", places[0], places[1])};
    switch (places.empty() ? 0 : places[0]) {
        case 1:
            return {"1st", {1, 0.85f, 0, 1}};
        case 2:
            return {"2nd", {0.6f, 0.7f, 0.75f, 1}};
        case 3:
            return {"3rd", {1, 0.6f, 0, 1}};
        default:
            return {};
    }
}

// Each view takes the reward of its position, and is hidden when there is none.
void ShowRewards(const std::vector<Ref<MemberRewardView>>& views, const ComplexReward* reward) {
    // The loop runs over the views, so two rewards in three views hide the third, and rewards
    // beyond the last view aren't shown. A null reward hides all the views.
    for (size_t i = 0; i < views.size(); ++i) {
        const bool hasReward = reward && i < reward->Rewards().size();
        views[i]->SetActive(hasReward);
        if (hasReward) views[i]->SetInfo(reward->Rewards()[i].get());
    }
}

}  // namespace

REGISTER(MemberRewardView)
void MemberRewardView::Describe(Fields<MemberRewardView>& fields) { FIELDS(_amountText, _rewardIcon); }

void MemberRewardView::SetInfo(const IReward* reward) {
    if (const auto* cases = Cast<CaseReward>(reward)) {
        Show(_casesManager->GetCaseData(cases->CaseId()), std::to_string(cases->Amount()));
    } else if (const auto* items = Cast<ItemReward>(reward)) {
        // Amounts of coins are shortened, while other items show the full number.
        const bool isCoins = items->ItemId().Id() == Constants::SoftCurrencyId;
        Show(_itemsManager->GetItemData(items->ItemId()),
             isCoins ? ShortenToK(static_cast<float>(items->Amount())) : std::to_string(items->Amount()));
    }
}

void MemberRewardView::Show(const IAttributable* data, const std::string& amount) {
    // Without data the icon loses its sprite, so it doesn't keep the one of an earlier reward. The
    // amount is shown either way.
    _rewardIcon->SetSprite(data ? data->GetValue<StaticsTag, SpriteAttribute>().Get() : nullptr);
    _amountText->SetText("x" + amount);
}

REGISTER(LeagueRewardView)
void LeagueRewardView::Describe(Fields<LeagueRewardView>& fields) { FIELDS(_placesText, _memberRewardViews); }

void LeagueRewardView::SetInfo(const LeagueRewardInterval& interval) {
    const PlaceLabel label = GetPlaceLabel(interval.Places);
    _placesText->SetText(label.text);
    // The colour is set every time, so a row that was filled before doesn't keep its old one.
    _placesText->SetColor(label.color);
    ShowRewards(_memberRewardViews, interval.PlaceReward.get());
}

REGISTER(InfoLeagueRewardController)
void InfoLeagueRewardController::Describe(Fields<InfoLeagueRewardController>& fields) { FIELDS(_leagueRewardView); }

void InfoLeagueRewardController::OnEnable() {
    const LeagueData* const league = _leaguesManager->GetCurrentLeagueData();
    // Without a current league the table stays as it is.
    if (!league) return;
    // The table needs at least as many rows as the league has intervals, because at() throws
    // beyond the last row. Extra rows are left untouched.
    for (size_t i = 0; i < league->LeagueRewards.size(); ++i)
        _leagueRewardView.at(i)->SetInfo(league->LeagueRewards[i]);
}

REGISTER(MemberPanelView)
void MemberPanelView::Describe(Fields<MemberPanelView>& fields) {
    FIELDS(_avatar, _nameText, _cupsText, _memberRewardViews);
}

// The reward may be null, for a place that brings nothing: the name, the face and the cups are
// still shown, and the reward views are hidden.
void MemberPanelView::SetInfo(const LeagueMemberData& member, const ComplexReward* reward) {
    ShowNameAndFace(member, *_progressManager, *_nameText, *_avatar);
    _cupsText->SetText(ShortenToK(static_cast<float>(member.Cups)));
    ShowRewards(_memberRewardViews, reward);
}

}  // namespace game
