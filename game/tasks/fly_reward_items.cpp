#include "game/tasks/fly_reward_items.h"

#include "game/items/counters/currency_animations_controller.h"
#include "game/items/rewards/rewards.h"
#include "game/services/scene_data/data_manager.h"
#include "game/services/touch/input_manager.h"

namespace game {

void FlyRewardItems(const IReward* reward, DataManager& dataManager, const InputManager& inputManager) {
    auto* animations = dataManager.GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID);
    Interactable* pressed = inputManager.GetCurrentInteractable(0);
    if (!animations || !pressed) return;
    const auto fly = [&](const IReward* part) {
        if (const auto* items = Cast<ItemReward>(part))
            animations->Animate(items->ItemId(), items->Amount(), pressed->GetTransform());
    };
    fly(reward);
    if (const auto* complex = Cast<ComplexReward>(reward))
        for (const auto& part : complex->Rewards()) fly(part.get());
}

}  // namespace game
