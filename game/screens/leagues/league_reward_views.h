#pragma once
// The views of what a place in the league brings.
#include "game/screens/leagues/league_display.h"
#include "game/ui/framework/ui_element.h"

namespace game {

class CasesManager;
class ItemsManager;

// The view shows a case or an item with its amount, and ignores every other reward.
class MemberRewardView : public UiElement {
    REFLECTED(MemberRewardView, UiElement)
    static void Describe(Fields<MemberRewardView>& fields);

public:
    void SetInfo(const IReward* reward);

private:
    void Construct(Needs needs) { needs(_itemsManager, _casesManager); }
    void Show(const IAttributable* data, const std::string& amount);

    Ref<Label> _amountText;
    Ref<Image> _rewardIcon;

    const ItemsManager* _itemsManager = nullptr;
    const CasesManager* _casesManager = nullptr;
};

// A row of the reward table: one place or a range of places, and their rewards.
class LeagueRewardView : public Component {
    REFLECTED(LeagueRewardView, Component)
    static void Describe(Fields<LeagueRewardView>& fields);

public:
    void SetInfo(const LeagueRewardInterval& interval);

private:
    Ref<Label> _placesText;
    std::vector<Ref<MemberRewardView>> _memberRewardViews;
};

// The controller fills the reward table of the current league whenever it is enabled.
class InfoLeagueRewardController : public Component {
    REFLECTED(InfoLeagueRewardController, Component)
    static void Describe(Fields<InfoLeagueRewardController>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_leaguesManager); }

    std::vector<Ref<LeagueRewardView>> _leagueRewardView;  // one for each interval of places
    const LeaguesManager* _leaguesManager = nullptr;
};

// The panel shows a member with the rewards of his place.
class MemberPanelView : public UiElement {
    REFLECTED(MemberPanelView, UiElement)
    static void Describe(Fields<MemberPanelView>& fields);

public:
    void SetInfo(const LeagueMemberData& member, const ComplexReward* reward);

private:
    void Construct(Needs needs) { needs(_progressManager); }

    Ref<Image> _avatar;
    Ref<Label> _nameText, _cupsText;
    std::vector<Ref<MemberRewardView>> _memberRewardViews;

    const ProgressManager* _progressManager = nullptr;
};

}  // namespace game
