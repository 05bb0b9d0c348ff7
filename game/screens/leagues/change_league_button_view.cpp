/*
 * Puts the icon of the current league on a button's images when the view is enabled, and again
 * whenever a league starts.
 */
#include "game/screens/leagues/change_league_button_view.h"

#include "engine/base/register.h"

namespace game {

REGISTER(ChangeLeagueButtonView)
void ChangeLeagueButtonView::Describe(Fields<ChangeLeagueButtonView>& fields) { FIELDS(_buttonIcons); }

void ChangeLeagueButtonView::OnEnable() {
    Show(GetButtonIcon());
    WhileEnabled(
        _leaguesManager->OnLeagueStarted.Subscribe([this](const LeagueData& league) { OnLeagueStarted(league); }));
}

// Without a league, Show copies the first image's sprite to the others. The list must not be empty
// then, or at throws.
Sprite* ChangeLeagueButtonView::GetButtonIcon() const {
    const LeagueData* const league = _leaguesManager->GetCurrentLeagueData();
    return league ? GetLeagueIcon(*league) : _buttonIcons.at(0)->GetSprite();
}

void ChangeLeagueButtonView::OnLeagueStarted(const LeagueData& league) { Show(GetLeagueIcon(league)); }

void ChangeLeagueButtonView::Show(Sprite* icon) {
    for (const auto& image : _buttonIcons) image->SetSprite(icon);
}

}  // namespace game
