/*
 * Turns incoming gameplay events into a queue of banners. The subscription made in OnEnable only
 * appends to _datas, while the Play loop, started right after it, takes events from the front and
 * awaits each view before it looks at the next. The queue is therefore the only link between the
 * two, and events that come during a banner wait there.
 */
#include "game/duel/banners/gameplay_animations_event_view_controller.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/core/attributes/tags.h"
#include "game/core/conditions/condition_attributes.h"
#include "game/duel/banners/gameplay_animation_event_view.h"
#include "game/items/items_config.h"
#include "game/tasks/task.h"

namespace game {

namespace {

// The condition of a task or of a look, if it counts something.
std::shared_ptr<ValueCondition> FindCondition(const DataRef& data) {
    if (const auto* task = data.As<Tasks::Task>()) return Cast<ValueCondition>(task->CompleteCondition());
    const auto* item = data.As<ItemData>();
    const auto* attribute = item ? item->GetAttribute<StaticsTag, ConditionAttribute>() : nullptr;
    return attribute ? Cast<ValueCondition>(attribute->Value()) : nullptr;
}

}  // namespace

REGISTER(GameplayAnimationsEventViewController)
void GameplayAnimationsEventViewController::Describe(Fields<GameplayAnimationsEventViewController>& fields) {
    FIELDS(_gameplayEventViews);
}

void GameplayAnimationsEventViewController::OnEnable() {
    WhileEnabled(_gameplayEventsManager->GameplayEvent.Subscribe(
        [this](GameplayEventType type, const DataRef& data) { GameplayEvent(type, data); }));
    Play(UntilDisabled()).Forget();
}

void GameplayAnimationsEventViewController::GameplayEvent(GameplayEventType type, const DataRef& data) {
    // Types without a view are turned away here, so the lookup by type in Play finds an entry for
    // each queued event.
    if (_gameplayEventViews.Contains(type)) _datas.push_back({type, data});
}

Task<> GameplayAnimationsEventViewController::Play(CancelToken token) {
    for (;;) {
        co_await Until([this] { return !_datas.empty(); }, token);
        // A copy, because pop_front destroys the element, and the event must last through the wait
        // below.
        const EventData event = _datas.front();
        _datas.pop_front();
        // An event whose data leads to no value condition is dropped without a banner.
        if (const auto condition = FindCondition(event.Data))
            co_await _gameplayEventViews[event.EventType]->Play(event.Data, condition);
    }
}

}  // namespace game
