/*
 * Reads what the league screens show from a league's attributes and writes it to the widgets they
 * pass in. CountDownToLeagueEnd holds its manager and label by reference between updates, so both
 * must last until it ends or its token is cancelled.
 */
#include "game/screens/leagues/league_display.h"

#include "engine/base/format.h"
#include "engine/tasks/waits.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/items/sprite_attributes.h"
#include "game/progression/levels/progress_manager.h"
#include "game/progression/opponent_profiles/icon_hub.h"

namespace game {

Sprite* GetLeagueIcon(const LeagueData& league) { return league.GetValue<StaticsTag, SpriteAttribute>().Get(); }

std::string GetLeagueName(const LeagueData& league) { return league.GetValue<StaticsTag, NameAttribute>(); }

float GetLeagueBonusPercent(const LeagueData& league) { return league.GetValue<StaticsTag, BonusPercentAttribute>(); }

void ShowNameAndFace(const LeagueMemberData& member, const ProgressManager& player, Label& name, Image& face) {
    // The name and avatar stored in the record serve only for the other members.
    name.SetText(member.IsPlayer ? player.PlayerName() : member.Nickname);
    face.SetSprite(Legacy::IconHub::GetAvatar(member.IsPlayer ? player.AvatarId() : member.MemberAvatar));
}

void ShowLeagueHeader(const LeagueData* league, Image& icon, Image& background, Label& name, Label& cups) {
    if (!league) return;
    icon.SetSprite(GetLeagueIcon(*league));
    background.SetSprite(league->GetValue<StaticsTag, BigIconAttribute>().Get());
    name.SetText(GetLeagueName(*league));
    cups.SetText(std::to_string(league->LeagueCupsAmount));
}

Task<> CountDownToLeagueEnd(const LeaguesManager& leaguesManager, Label& label, CancelToken token) {
    constexpr double SecondsBetweenUpdates = 60;
    const auto getTimeLeft = [&] {
        return leaguesManager.SaveLeaguesData()->LeagueEndDateTime - leaguesManager.GetNow();
    };
    // The time left is computed anew in each round, so late wake-ups don't add up.
    for (TimeSpan left; (left = getTimeLeft()) > TimeSpan();) {
        // One day, two hours and five minutes give "1d 02h 05m".
        label.SetText(Format("{0}d {1:D2}h {2:D2}m", left.GetDays(), left.GetHours(), left.GetMinutes()));
        co_await Seconds(SecondsBetweenUpdates, token);
    }
    // This is reached at once if the league has already ended.
    label.SetText("00d 00h 00m");
}

}  // namespace game
