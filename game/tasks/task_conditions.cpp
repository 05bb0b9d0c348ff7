/*
 * Feeds three value conditions from game events. Two add one for each event they hear, and the
 * third reads its value from the upgrade manager.
 */
#include "game/tasks/task_conditions.h"

#include "engine/base/register.h"
#include "game/progression/arenas/arena_events.h"
#include "game/progression/playtime_manager.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/services/events/events_manager.h"

namespace game {

REGISTER(WinGamesCondition)
REGISTER(PlayTimeCondition)
REGISTER(ReachUpgradeLevel)

void WinGamesCondition::Listen() {
    Keep(_eventsManager->Subscribe<GameWonEvent>([this] { Count(1); }));
}

void PlayTimeCondition::Listen() {
    // The amount passed by the event is ignored: each raise counts as one.
    Keep(_playtimeManager->OnTimeSpend.Subscribe([this](float) { Count(1); }));
}

void ReachUpgradeLevel::Describe(Fields<ReachUpgradeLevel>& fields) {
    fields("_upgradeId", &ReachUpgradeLevel::_upgradeId);
}

// The level is read rather than counted, so earlier upgrades count too.
int ReachUpgradeLevel::ReadValue() const { return _upgradeManager->GetUpgradeLevel(_upgradeId); }

void ReachUpgradeLevel::Listen() {
    Keep(_upgradeManager->OnUpgraded.Subscribe([this](const UIDRef<UpgradeConfig>& upgrade) {
        // Upgrades of other cards can't change this value.
        if (upgrade == _upgradeId) Check();
    }));
}

}  // namespace game
