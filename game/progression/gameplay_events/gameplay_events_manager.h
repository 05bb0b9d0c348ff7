#pragma once
#include <memory>
#include <vector>

#include "engine/scene/container.h"
#include "game/core/purchase_state.h"
#include "game/progression/gameplay_events/item_event_controller.h"

namespace game {

class DailyTasksManager;
class GameplayEventsConfig;
class ItemsManager;
class MainTasksManager;

// The data of an event is the ItemData of its emoji or look. For TaskComplete it is the task.
enum class GameplayEventType {
    EnemyAnimationEmoji,
    EnemyTextEmoji,
    PlayerAnimationEmoji,
    PlayerTextEmoji,
    TaskComplete,  // These three also come for progress that completes nothing yet.
    EmojiUnlock,
    CostomizationUnlock,
};

// The manager announces the moments that views show with a bubble or a banner: an emoji that a fighter sends, and the
// progress of a task or towards a look. It also starts the unlock conditions of the looks.
class GameplayEventsManager : public Object, public IInitializable, public IPurchaseState {
    REFLECTED(GameplayEventsManager, Object, IInitializable, IPurchaseState)
public:
    Event<GameplayEventType, const DataRef&> GameplayEvent{Failures::Logged};

    void Initialize() override;
    // A look is locked again when the purchase that unlocked it is taken back.
    std::string CapturePurchaseState() const override { return {}; }
    void RestorePurchaseState(std::string_view state) override;

    void PlayEmoji(GameplayEventType type, int32_t itemId);
    // Returns the emojis, followed by the other looks.
    std::vector<ItemData*> GetAllCustomizationItems() const;

private:
    void Construct(Needs needs);
    void Watch(const std::vector<Ref<ItemData>>& items, GameplayEventType type);

    const ItemsManager* _itemsManager = nullptr;
    DailyTasksManager* _dailyTasksManager = nullptr;
    MainTasksManager* _mainTasksManager = nullptr;
    const GameplayEventsConfig* _gameplayEventsConfig = nullptr;
    Container* _objectResolver = nullptr;

    std::vector<std::unique_ptr<ItemEventController>> _watchers;
    Subscriptions _subscriptions;
};

}  // namespace game
