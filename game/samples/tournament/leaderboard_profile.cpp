/*
 * Writes a leaderboard entry into the labels and images of a row and colours it. Set can be called
 * again on the same row, since it overwrites all that it shows, along with the flag that IsPlayer
 * returns.
 */
#include "game/samples/tournament/leaderboard_profile.h"

#include "engine/base/register.h"
#include "game/progression/opponent_profiles/icon_hub.h"

namespace game::Legacy {

REGISTER(LeaderboardProfile)
void LeaderboardProfile::Describe(Fields<LeaderboardProfile>& fields) {
    FIELDS(_nameText, _cupsText, _numberText, _avatar, _background, _numberBackground);
    FIELDS(_defaultColor, _firstColor, _secondColor, _thirdColor, _playerColor);
}

void LeaderboardProfile::Set(const LeaderboardEntry& entry, int32_t number) {
    _nameText->SetText(entry.name);
    _cupsText->SetText(std::to_string(entry.cups));
    _avatar->SetSprite(IconHub::GetAvatar(entry.iconIndex));
    _numberText->SetText(std::to_string(number));
    // The player's colour goes before that of the rank, so a player in first place doesn't get the
    // first colour.
    SetColor(entry.isPlayer ? _playerColor : GetRankColor(number));
    _isPlayer = entry.isPlayer;
}

void LeaderboardProfile::SetColor(const Color& color) {
    _background->SetColor(color);
    _numberBackground->SetColor(color);
}

const Color& LeaderboardProfile::GetRankColor(int32_t number) const {
    switch (number) {
        case 1:
            return _firstColor;
        case 2:
            return _secondColor;
        case 3:
            return _thirdColor;
        // From rank 4 on, rows share one colour.
        default:
            return _defaultColor;
    }
}

}  // namespace game::Legacy
