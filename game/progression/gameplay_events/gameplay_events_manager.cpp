/*
 * Gathers changes of tasks, changes of unlock conditions and emojis played by callers into the
 * single GameplayEvent. Initialize subscribes to both task managers and has Watch create one
 * ItemEventController for each configured item. The controllers stay in _watchers, where
 * RestorePurchaseState reaches them again after a purchase is taken back.
 */
#include "game/progression/gameplay_events/gameplay_events_manager.h"

#include "engine/base/register.h"
#include "game/items/items_manager.h"
#include "game/progression/gameplay_events/gameplay_events_config.h"
#include "game/tasks/tasks_manager.h"

namespace game {

REGISTER(GameplayEventsManager)

void GameplayEventsManager::Construct(Needs needs) {
    needs(_itemsManager, _dailyTasksManager, _mainTasksManager, _gameplayEventsConfig, _objectResolver);
}

void GameplayEventsManager::Initialize() {
    // Daily and main tasks share this handler, so listeners get the same event type for both.
    const auto announceTask = [this](const TaskPtr& task) {
        GameplayEvent.Raise(GameplayEventType::TaskComplete, task);
    };
    _subscriptions.Add(_dailyTasksManager->OnTaskChanged.Subscribe(announceTask));
    _subscriptions.Add(_mainTasksManager->OnTaskChanged.Subscribe(announceTask));
    Watch(_gameplayEventsConfig->EmojiUnlockItems(), GameplayEventType::EmojiUnlock);
    Watch(_gameplayEventsConfig->CostomizayionUnlockItems(), GameplayEventType::CostomizationUnlock);
}

void GameplayEventsManager::Watch(const std::vector<Ref<ItemData>>& items, GameplayEventType type) {
    for (const Ref<ItemData>& item : items) {
        // Each controller's own handler captures its address, so it lives behind a unique_ptr and
        // doesn't move when the vector grows.
        auto& watcher = *_watchers.emplace_back(std::make_unique<ItemEventController>(*item, *_objectResolver));
        _subscriptions.Add(
            watcher.Condition.Subscribe([this, type](const DataRef& data) { GameplayEvent.Raise(type, data); }));
    }
}

void GameplayEventsManager::RestorePurchaseState(std::string_view) {
    for (const auto& watcher : _watchers) watcher->Reconsider();
}

void GameplayEventsManager::PlayEmoji(GameplayEventType type, int32_t itemId) {
    GameplayEvent.Raise(type, _itemsManager->GetItemData(itemId));
}

// Nothing is merged: an item that stands in both lists is returned twice.
std::vector<ItemData*> GameplayEventsManager::GetAllCustomizationItems() const {
    std::vector<ItemData*> items;
    for (const Ref<ItemData>& item : _gameplayEventsConfig->EmojiUnlockItems()) items.push_back(item.Get());
    for (const Ref<ItemData>& item : _gameplayEventsConfig->CostomizayionUnlockItems()) items.push_back(item.Get());
    return items;
}

}  // namespace game
