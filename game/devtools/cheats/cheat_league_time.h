#pragma once
#include "engine/base/date_time.h"
#include "game/services/cheats/cheat_base.h"

namespace game {

class LeaguesManager;

struct CheatDate {
    static void Describe(Fields<CheatDate>& fields);

    void SetTime(int32_t newYear, int32_t newMonth, int32_t newDay, int32_t newHour) {
        *this = {newYear, newMonth, newDay, newHour};
    }
    DateTime Value() const { return {year, month, day, hour, 0, 0}; }  // It throws when there is no such date.

    int32_t year = 0, month = 0, day = 0, hour = 0;
};

// This cheat lets the leagues run on another date than the device's, until the game ends.
class CheatLeagueTime : public CheatBase {
    REFLECTED(CheatLeagueTime, CheatBase)
    static void Describe(Fields<CheatLeagueTime>& fields);

public:
    void Use();  // Hands the date to the leagues and loads the menu anew.

    bool IsDebugMode = false;
    game::CheatDate CheatDate;

private:
    void Construct(Needs needs) { needs(_leaguesManager, _container); }

    LeaguesManager* _leaguesManager = nullptr;
    Container* _container = nullptr;
};

}  // namespace game
