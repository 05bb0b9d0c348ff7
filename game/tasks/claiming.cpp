/*
 * Wraps a claim in a write batch of the database and shows the claimed items flying to their
 * counters. The two functions are independent of each other: the first is about what is saved, the
 * second only about what is seen.
 */
#include "game/tasks/claiming.h"

#include "engine/base/log.h"
#include "engine/base/scope_guard.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/items/rewards/rewards.h"
#include "game/services/saves/database_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/services/touch/input_manager.h"

namespace game {

void SaveAsOneClaim(DatabaseManager& databaseManager, const std::function<void()>& claim) {
    std::optional<DatabaseManager::WriteBatch> batch;
    try {
        if (!databaseManager.IsWriteBatchOpen()) batch.emplace(databaseManager.BeginWriteBatch());
    } catch (const std::exception&) {
        Log::Exception("while writing the saves before a claim");
    }
    // The batch is empty when another one is already open or when beginning one threw. The claim
    // runs in both cases.
    if (!batch) return claim();

    // Runs at every exit, also when the claim throws, and before `batch` is destroyed because it
    // is declared after it. An exception from the claim goes on to the caller, while one from
    // Commit is only logged.
    const ScopeGuard keepRecords([&] { batch->MoveToQueue(); });
    claim();
    try {
        batch->Commit();
    } catch (const std::exception&) {
        Log::Exception("while writing a claim");
    }
}

void FlyRewardItems(const IReward* reward, DataManager& dataManager, const InputManager& inputManager) {
    auto* animations = dataManager.GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID);
    Interactable* pressed = inputManager.GetCurrentInteractable(0);
    if (!animations || !pressed) return;
    const auto fly = [&](const IReward* part) {
        if (const auto* items = Cast<ItemReward>(part))
            animations->Animate(items->ItemId(), items->Amount(), pressed->GetTransform());
    };
    fly(reward);
    // Opens one level only: a complex reward inside another one has its items left out of the
    // animation.
    if (const auto* complex = Cast<ComplexReward>(reward))
        for (const auto& part : complex->Rewards()) fly(part.get());
}

}  // namespace game
