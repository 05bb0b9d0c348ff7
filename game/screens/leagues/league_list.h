#pragma once
// The list of all leagues of the game.
#include "engine/ui/scroll_view.h"
#include "game/screens/leagues/league_display.h"
#include "game/services/assets/asset_contract.h"
#include "game/ui/framework/ui_element.h"

namespace game {

class AssetsManager;

// The entry shows one league with its drop bonus.
class LeagueView : public UiElement {
    REFLECTED(LeagueView, UiElement)
    static void Describe(Fields<LeagueView>& fields);

public:
    void SetView(const LeagueData& league);

private:
    void Construct(Needs needs) { needs(_progressManager); }

    Ref<Image> _leagueBackground, _leagueIcon;
    Ref<Label> _leagueCardBonus, _leagueNameText;
    Ref<Image> _playerAvatar;  // Only the entry of the player's league has one.

    const ProgressManager* _progressManager = nullptr;
};

// The controller lists the leagues whenever it is enabled, the highest first, and scrolls to the player's.
class LeagueLeaguesController : public Component {
    REFLECTED(LeagueLeaguesController, Component)
    static void Describe(Fields<LeagueLeaguesController>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_assetsManager, _leaguesManager); }
    Task<> GenerateLeaguesList(CancelToken token);
    void CenterOnItem(const RectTransform* target) const;

    AddressableInstantiateContract<LeagueView> _leaguePrefab, _currentLeaguePrefab;
    Ref<ScrollView> _leaguesScrollRect;

    AssetsManager* _assetsManager = nullptr;
    const LeaguesManager* _leaguesManager = nullptr;
    std::vector<Ref<LeagueView>> _entries;
};

}  // namespace game
