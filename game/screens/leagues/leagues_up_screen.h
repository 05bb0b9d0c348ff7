#pragma once
#include "engine/animation/clip_player.h"
#include "engine/ui/groups.h"
#include "game/screens/leagues/league_reward_views.h"
#include "game/ui/buttons/button.h"

namespace game {

class CardContainer;
class LeagueMedalController;
class PreviewSpawner;

// The screen shows how a week has ended. The player turns a medal over, learns in which league he goes on, and sees the
// reward of his place. The screen pays nothing itself, and the last buttons of its template hide it.
class LeaguesUpScreen : public AbstractScreen {
    REFLECTED(LeaguesUpScreen, AbstractScreen)
    static void Describe(Fields<LeaguesUpScreen>& fields);

public:
    // The player has accepted the result: whether he moves up, and his place from 1. It is raised at most once for each
    // call of EndLeague.
    Event<bool, int32_t> OnEndLeague;

    // `next` is where the player goes on: higher, lower or in the same league. `result`: he has won enough cups to rise,
    // which takes him nowhere from the highest league.
    Task<> EndLeague(const LeagueData& current, const LeagueData& next, bool result);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_leaguesManager); }
    void ShowLeagues();
    void ShowRewards(const ComplexReward* reward);
    void ShowTopMembers();
    void SetCanFlip(bool canFlip);
    LeagueMedalController* FindMedal() const;

    Task<> FlipMedal();
    void RevealLeague();
    Task<> RevealPromotion(CancelToken token);
    Task<> RevealStay(CancelToken token);
    Task<> ShowResultStep(CancelToken token);
    void GenerateNewLeague();

    Ref<AlphaGroup> _basicCanvasGroup, _resultStepGroup, _tapToFlipGroup, _loseTextGroup;
    Ref<ClipPlayer> _startPanel;  // Its clip makes room for the result step.
    Ref<Button> _tapToFlipButton;
    Ref<Button> _nextStepButton;     // It leads a player who stays to _resultNoUpPanel, by its template.
    Ref<Button> _nextStepButtonEnd;  // It ends the week of a player who moves up.
    Ref<Button> _closeButton;        // It ends the week of a player who stays.
    Ref<SceneObject> _cardInfoUp, _cardInfoNoUp, _resultNoUpPanel;
    std::vector<Ref<CardContainer>> _rewardContainers;  // for a case, for any other item, for coins
    Ref<Label> _newLeagueText, _stayLeagueText, _leagueNameText, _loseTextPlayerCups, _loseTextTotalCups;
    Ref<Label> _placeValueText, _currentBonusValueText, _oldBonusValueText, _newBonusValueText;
    std::vector<Ref<MemberPanelView>> _memberPanels;
    Ref<PreviewSpawner> _previewSpawner;

    LeaguesManager* _leaguesManager = nullptr;

    Ref<LeagueMedalController> _leagueMedalController;
    const LeagueData* _currentLeagueData = nullptr;
    const LeagueData* _nextLeagueData = nullptr;
    int32_t _playerPlace = 0;
    bool _result = false;
    bool _awaitsAcceptance = false;
    CancelSource _cancellationTokenSource;
};

}  // namespace game
