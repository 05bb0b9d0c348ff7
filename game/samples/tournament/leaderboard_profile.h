#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/samples/tournament/tournament_core.h"

namespace game::Legacy {

// A row of the older tournament's board.
class LeaderboardProfile : public Component {
    REFLECTED(LeaderboardProfile, Component)
    static void Describe(Fields<LeaderboardProfile>& fields);

public:
    // The number is the entry's rank, from 1.
    void Set(const LeaderboardEntry& entry, int32_t number);
    void SetColor(const Color& color);
    bool IsPlayer() const { return _isPlayer; }

private:
    const Color& GetRankColor(int32_t number) const;

    Ref<Label> _nameText, _cupsText, _numberText;
    Ref<Image> _avatar, _background, _numberBackground;
    Color _defaultColor, _firstColor, _secondColor, _thirdColor, _playerColor;

    bool _isPlayer = false;
};

}  // namespace game::Legacy
