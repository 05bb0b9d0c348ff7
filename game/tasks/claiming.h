#pragma once
// These are the steps that the claims of tasks, milestones and daily chests have in common.
#include <functional>

#include "game/names.h"

namespace game {

class DatabaseManager;
class DataManager;
class InputManager;
class IReward;

// Runs a claim and writes all that it saves in one step, so that no save holds the reward without the mark that it was
// taken. Inside another write batch it only runs the claim. When writing fails, the records stay queued.
void SaveAsOneClaim(DatabaseManager& databaseManager, const std::function<void()>& claim);

// Flies the items of a reward from the control under the player's first finger to their counters. It does nothing
// without such a control or outside the menu.
void FlyRewardItems(const IReward* reward, DataManager& dataManager, const InputManager& inputManager);

}  // namespace game
