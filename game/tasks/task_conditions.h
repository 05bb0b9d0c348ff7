#pragma once
// These conditions serve tasks and quests that ask for something that no token counts.
#include "game/core/conditions/condition.h"
#include "game/core/ids/uid.h"

namespace game {

class EventsManager;
class PlaytimeManager;
class UpgradeConfig;
class UpgradeManager;

// The player wins so many duels from now on.
class WinGamesCondition : public ValueCondition {
    REFLECTED(WinGamesCondition, ValueCondition)
protected:
    void Listen() override;

private:
    void Construct(Needs needs) { needs(_eventsManager); }

    EventsManager* _eventsManager = nullptr;
};

// The player spends so many minutes in the game from now on.
class PlayTimeCondition : public ValueCondition {
    REFLECTED(PlayTimeCondition, ValueCondition)
protected:
    void Listen() override;

private:
    void Construct(Needs needs) { needs(_playtimeManager); }

    const PlaytimeManager* _playtimeManager = nullptr;
};

// A card has been upgraded so many times.
class ReachUpgradeLevel : public ValueCondition {
    REFLECTED(ReachUpgradeLevel, ValueCondition)
    static void Describe(Fields<ReachUpgradeLevel>& fields);

protected:
    int ReadValue() const override;
    void Listen() override;

private:
    void Construct(Needs needs) { needs(_upgradeManager); }

    UIDRef<UpgradeConfig> _upgradeId;
    const UpgradeManager* _upgradeManager = nullptr;
};

}  // namespace game
