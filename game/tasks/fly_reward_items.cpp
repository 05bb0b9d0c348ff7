/*
 * Starts the reward animation at the pressed control, provided that both the animation controller
 * and the control are found.
 */
#include "game/tasks/fly_reward_items.h"

#include "game/items/counters/currency_animations_controller.h"
#include "game/services/scene_data/data_manager.h"
#include "game/services/touch/input_manager.h"

namespace game {

void FlyRewardItems(const IReward* reward, DataManager& dataManager, const InputManager& inputManager) {
    auto* flights = dataManager.GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID);
    Interactable* pressed = inputManager.GetCurrentInteractable(0);
    // The callback ignores its index, so every item starts from the same transform.
    if (flights && pressed) flights->AnimateReward(reward, [&](int32_t) { return &pressed->GetTransform(); });
}

}  // namespace game
