#pragma once
#include "game/screens/leagues/league_display.h"
#include "game/services/assets/asset_contract.h"
#include "game/ui/framework/ui_element.h"

namespace game {

class AssetsManager;
class CasesManager;

// A member's row in a ranking of the league.
class RankingView : public UiElement {
    REFLECTED(RankingView, UiElement)
    static void Describe(Fields<RankingView>& fields);

public:
    using Contract = AddressableInstantiateContract<RankingView>;

    // Gets the next row for a list that has `rowCount` rows so far. A long list is spread over several frames. A row
    // that arrives after the token was cancelled goes back to the pool.
    static Task<RankingView*> GetNext(AssetsManager& assetsManager, Contract contract, size_t rowCount,
                                      CancelToken token);

    // Places count from 1. There must be a current league.
    void SetView(const LeagueMemberData& member, int32_t place);
    void SetCups(int32_t cups);
    void SetPlace(int32_t place);
    void SetPlayerLock(bool isPinned);

    RectTransform& GetRect() const { return static_cast<RectTransform&>(GetTransform()); }

protected:
    void OnDisable() override;

private:
    using Sprites = std::vector<Ref<Sprite>>;

    void Construct(Needs needs) { needs(_leaguesManager, _casesManager, _progressManager); }
    bool IsHighestLeague() const;
    void ShowMember(const LeagueMemberData& member, int32_t threshold);
    void ShowReward(const CaseReward* reward);

    Ref<Label> _playerNameText, _leagueCupsText, _playerPlaceText;
    Ref<RectTransform> _playerNameRectTransform;
    // These three images are shown only for the first three places, and each list has a sprite for each of them.
    Ref<Image> _placeImage, _placeParentImage, _gemsIcon;
    Sprites _placeSprites, _placeParentSprites, _gemsSprites;
    Ref<Image> _panelImage;
    Sprites _panelSprites;  // for other members, and for the player
    Ref<Image> _playerAvatar;
    Ref<SceneObject> _playerLock;              // It marks the row that is pinned below the list.
    std::vector<Ref<Label>> _playerInfoTexts;  // The first is shown before the threshold, the second from there on.
    Ref<SceneObject> _readyForNextLeagueIcon;
    Ref<Image> _rewardImage;
    Sprites _rewardSprites;  // the cases: common, uncommon, super, rare, epic

    const LeaguesManager* _leaguesManager = nullptr;
    const CasesManager* _casesManager = nullptr;
    const ProgressManager* _progressManager = nullptr;
};

// The preloader fills the pool with the rows of a whole league while the menu loads.
class UIPreloaderController : public Component {
    REFLECTED(UIPreloaderController, Component)
    static void Describe(Fields<UIPreloaderController>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_assetsManager); }
    Task<> PreloadRankingViews();

    RankingView::Contract _rankingPrefab;
    AssetsManager* _assetsManager = nullptr;
    bool _hasPreloaded = false;
};

}  // namespace game
