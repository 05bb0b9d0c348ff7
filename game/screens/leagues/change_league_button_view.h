#pragma once
#include "game/screens/leagues/league_display.h"

namespace game {

// The view shows the icon of the player's league on a button.
class ChangeLeagueButtonView : public Component {
    REFLECTED(ChangeLeagueButtonView, Component)
    static void Describe(Fields<ChangeLeagueButtonView>& fields);

public:
    // Before the first league this is the sprite that the first image already shows.
    Sprite* GetButtonIcon() const;

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_leaguesManager); }
    void OnLeagueStarted(const LeagueData& league);
    void Show(Sprite* icon);

    std::vector<Ref<Image>> _buttonIcons;
    LeaguesManager* _leaguesManager = nullptr;
};

}  // namespace game
