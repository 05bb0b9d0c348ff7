#pragma once
#include "game/names.h"

namespace game {

class DataManager;
class InputManager;
class IReward;

// Flies the items of a reward from the control under the player's first finger to their counters. It does nothing
// without such a control or outside the menu.
void FlyRewardItems(const IReward* reward, DataManager& dataManager, const InputManager& inputManager);

}  // namespace game
