#pragma once
#include "engine/animation/clip_player.h"
#include "engine/tween/tween.h"
#include "engine/ui/groups.h"
#include "engine/ui/scroll_view.h"
#include "game/screens/leagues/ranking_view.h"

namespace game {

// The screen lists the whole league and lets the player's row travel from his old place to the new one. It is
// transparent until ShowResult is called, and its template's exit button hides it.
class LeagueChangePlaceScreen : public AbstractScreen {
    REFLECTED(LeagueChangePlaceScreen, AbstractScreen)
    static void Describe(Fields<LeagueChangePlaceScreen>& fields);

public:
    // The indices count from 0.
    void ShowResult(int32_t previousCups, int32_t currentIndex, int32_t previousIndex);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_leaguesManager, _assetsManager); }
    Task<> LeagueTimer(CancelToken token);

    Task<> GenerateRankingList(int32_t previousCups, int32_t currentIndex, int32_t previousIndex, CancelToken token);
    // Fills _playerData and _others. Returns false when the player isn't a member.
    bool ReadMembers();
    Task<> BuildRows(int32_t oldIndex, int32_t previousCups, CancelToken token);
    Task<> ClearSpawnedViews(CancelToken token);
    Task<RankingView*> AddRow(LeagueMemberData member, int32_t slot, CancelToken token);
    Task<> PlayAnimation(int32_t oldIndex, int32_t newIndex, int32_t previousCups, int32_t currentCups,
                         CancelToken token);
    Tween SlidePlayer(int32_t oldIndex, int32_t newIndex);
    Task<> RefreshAllViews(int32_t newIndex);

    // Slot 0 is at the top. The player's row passes through fractional slots.
    glm::vec2 GetSlotPosition(float slot) const;
    void SetSlot(RankingView& row, float slot) const;
    static void ResetRectTransform(RankingView& row);
    void CenterOnRect(const RectTransform& target) const;
    float ClampContentWorldY(float desiredY) const;

    Ref<Image> _leagueIcon, _leagueBackground;
    Ref<Label> _leagueTimerText, _leagueNameText, _leagueCupsText;
    Ref<RectTransform> _content, _viewport;
    Ref<ScrollView> _scrollRect;
    RankingView::Contract _rowPrefab;
    Ref<AlphaGroup> _canvasGroup;
    Ref<ClipPlayer> _animation;  // Its clip raises the alpha of _canvasGroup.
    Ref<SceneObject> _exitButton;

    float _rowHeight = 170;  // the distance between two slots
    float _elevateScale = 1.12f;
    // The durations are in seconds.
    float _cupsCountDuration = 0.6f, _elevateDuration = 0.2f, _moveDurationPerSlot = 0.08f, _settleDuration = 0.35f;

    LeaguesManager* _leaguesManager = nullptr;
    AssetsManager* _assetsManager = nullptr;

    LeagueMemberData _playerData;
    std::vector<LeagueMemberData> _others;      // the best first
    std::vector<Ref<RankingView>> _otherViews;  // in the order of _others
    Ref<RankingView> _playerView;
    std::vector<Ref<RankingView>> _spawnedViews;
    Tween _sequence;
    CancelSource _cancellationTokenSource;  // It is cancelled when the screen is disabled.
    CancelSource _showing;                  // It is cancelled only by the next ShowResult.
};

}  // namespace game
