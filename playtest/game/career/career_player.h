#pragma once
// The player of a career follows the tutorials, fights as DuelPlayer does, and spends what he gets. He pays no money and
// watches no video for a reward.
//
// He asks the game's services what is worth doing, but changes the game only with his fingers. He remembers nothing
// between two calls, so he can go on after the game was killed at any moment.
#include <cstdint>
#include <vector>

#include "playtest/game/career/phone.h"

namespace playtest {

// A card that the player owns and that can be upgraded.
struct OwnedCard {
    int32_t id = 0;
    const Type* kind = nullptr;  // Cards of one kind compete for one slot.
    int32_t level = 0, maxLevel = 0;
    int32_t affordableLevels = 0;
    float reachablePower = 0;  // with those levels
    bool isWorn = false;
};

class CareerPlayer {
public:
    explicit CareerPlayer(Phone& phone) : _phone(phone) {}

    // Each of these throws with a list of the screen when he finds no way on.

    // Taps through all that the game shows, until he stands on the home screen or in a duel.
    void GoHome();
    // Takes what is due and spends what he can. It does nothing during a duel.
    void RunErrands();
    void LookAtLeague();
    // Presses Play, unless a duel is on already, and returns when the duel has begun.
    void EnterDuel();
    // Fights until the duel is booked.
    void Fight(uint64_t seed);

    std::vector<OwnedCard> ListCards();

private:
    bool IsInDuel();
    bool IsAtHome();
    bool HasPassed(std::string_view tutorial);
    bool HasSpareCoins();
    [[noreturn]] void GiveUp(const std::string& reason);

    // An errand begins on the home screen, may end anywhere, and returns whether it has achieved something.
    bool TakeLevelRewards();
    bool ClaimTasks();
    bool BuyCase();
    bool ImproveGear();
    bool BuildWall();

    bool ClaimShownTask();
    bool ImproveCard(const OwnedCard& card, bool shouldWear);
    bool ClaimBlocks();
    bool StartCheapestBlock();

    Phone& _phone;
};

}  // namespace playtest
