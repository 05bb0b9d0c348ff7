#pragma once
// A career is the life of a new player in the whole game, day by day (docs/career.md).
//
//     Career career(folder, seed);
//     career.GetPhone().shouldKill = [&] { return chance.Fraction() < 0.001; };  // if the game is to be killed
//     for (int day = 0; day < 30; ++day) std::cout << career.PlayDay().ToLine() << '\n';
#include <filesystem>

#include "playtest/game/career/career_player.h"
#include "playtest/game/career/career_record.h"
#include "playtest/game/career/phone.h"

namespace playtest {

class Career {
public:
    static constexpr int DuelsInDay = 8;

    // The game keeps its saves in the folder, which is empty at first.
    Career(const std::filesystem::path& saves, uint64_t seed);

    // Plays until the day's duels are fought to their end. It throws when the player is stuck.
    const CareerRecord::Day& PlayDay();

    // Starts the game again, and notes how long it takes until the menu takes input.
    void MeasureStart();

    Phone& GetPhone() { return _phone; }
    const CareerRecord& GetRecord() const { return _record; }

private:
    void Listen();
    void PlayRestOfDay();
    void PlayDuel();
    void NoteReward();
    void NoteFirst(std::optional<int>& moment) const;
    void NoteProgress();
    void NoteEvening();
    int CountBlockLevels();

    const uint64_t _seed;
    Phone _phone;
    CareerPlayer _player{_phone};
    CareerRecord _record;
    CareerRecord::Day _today;
    DateTime _morning;
    int _blockLevels = 0;
    Subscription _onStarted;
    Subscriptions _subscriptions;  // to the services of the current start
};

}  // namespace playtest
