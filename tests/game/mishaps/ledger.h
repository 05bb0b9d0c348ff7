#pragma once
// The books of somebody who plays a career on a phone that dies. They hold what the game has promised the player, by its
// counts of duels, levels, tasks and so on, and all that he has got and paid.
//
// Whatever is on the phone's disk must be balanced at each moment. After a start the game must have what its saves had
// when the phone died, and no more: then each reward is there or still due, and no payment is without its goods.
#include <array>
#include <filesystem>
#include <map>
#include <set>
#include <string>

#include "playtest/game/career/phone.h"
#include "tests/game/mishaps/belongings.h"

namespace game {

class IReward;
class TasksManager;

class Ledger {
public:
    explicit Ledger(playtest::Phone& phone);

    // The game has moved a file into place, and with that the disk may have a new state of the game.
    void NoteFile(const std::filesystem::path& file);
    // The phone dies. It will wake up with what was saved last.
    void NoteDeath();
    // Nothing is under way, so every payment to the store must have its goods.
    void AuditStore();

    // A line for each mistake, or nothing.
    const std::string& GetMistakes() const { return _mistakes; }

private:
    struct Flow {
        int count = 0;
        int64_t amount = 0;
    };
    // The keys are the place in the game, such as "item_open_case", and the item.
    using Flows = std::map<std::pair<std::string, int32_t>, Flow>;
    // What a reward consists of.
    struct Parts {
        int items = 0, cases = 0;
        void Add(const IReward* reward);
    };
    struct Books {
        Flows got, paid;
        std::map<std::string, Parts> tasks;       // that were claimed
        std::map<std::string, Parts> milestones;  // that were claimed, by list
        std::set<int64_t> leagueEnds;
        Belongings belongings;
    };

    void NoteSaved();
    // The store has written its own books. They tell of a payment before the game does.
    void NoteCharges();
    void WakeUp();
    void Listen();
    std::array<TasksManager*, 2> GetTaskLists();
    void Check(const char* name, int64_t promised, int64_t received);
    void Audit();
    void AuditWall();
    void AuditUpgrades();
    int CountPromisedCases();
    void NoteLists();
    void Complain(const std::string& mistake);
    Flow Got(std::string_view place, int32_t item) const { return Find(_books.got, place, item); }
    static Parts Sum(const std::map<std::string, Parts>& rewards);
    static Flow Find(const Flows& flows, std::string_view place, int32_t item);

    playtest::Phone& _phone;
    Books _books, _saved;
    std::set<std::string> _charged;  // The store's transactions, by product and id. The store never forgets.
    std::optional<double> _unsavedSince;
    std::optional<int> _firstLevels;  // of the wall
    int _deaths = 0;
    std::string _mistakes;
    std::set<std::string> _complaints;
    Subscription _onStarted;
    Subscriptions _subscriptions;  // to the services of the current start
};

}  // namespace game
