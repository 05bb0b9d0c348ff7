#pragma once
#include "engine/ui/scroll_view.h"
#include "game/screens/leagues/ranking_view.h"

namespace game {

// The controller lists the best members of the player's league whenever it is enabled, and counts down to the end of
// the week. What the list shows is saved as the standing that the player saw last.
class LeagueRankingController : public Component {
    REFLECTED(LeagueRankingController, Component)
    static void Describe(Fields<LeagueRankingController>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_assetsManager, _leaguesManager); }
    Task<> LeagueTimer(CancelToken token);
    void ForceEndLeague();

    Task<> GenerateRankingList(CancelToken token);
    Task<> ClearSpawnedViewsAsync(CancelToken token);
    Task<RankingView*> AddRow(LeagueMemberData member, int32_t place, CancelToken token);
    void Pin(RankingView& row) const;
    Task<> LayOutList(bool hasPinnedRow, CancelToken token);
    static void ResetRectTransform(RectTransform& row);
    void CenterOnItem(const RectTransform& target) const;

    Ref<ScrollView> _rankingScrollRect;  // Its content has a VerticalGroup.
    Ref<Image> _leagueIcon, _leagueBackground;
    Ref<Label> _leagueNameText, _leagueCupsText, _leagueTimerText;
    RankingView::Contract _rankingPrefab;
    Ref<RectTransform> _pinnedPlayerSlot;  // It holds the player's row when he isn't among the listed members.
    Ref<SceneObject> _loading;
    int32_t _memberCount = 50;  // how many members are listed

    AssetsManager* _assetsManager = nullptr;
    LeaguesManager* _leaguesManager = nullptr;

    std::vector<Ref<RankingView>> _spawnedViews;
    int32_t _playerPlace = 0;  // from 1; 0 when the player isn't a member
    CancelSource _build;       // A build goes on while the controller is disabled. Only the next build ends it.
};

}  // namespace game
