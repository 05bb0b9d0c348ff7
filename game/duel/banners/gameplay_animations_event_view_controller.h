#pragma once
// Plays the banners of a duel one after another, in the order in which their events came.
#include <deque>

#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/progression/gameplay_events/gameplay_events_manager.h"

namespace game {

class GameplayAnimationEventView;

class GameplayAnimationsEventViewController : public Component {
    REFLECTED(GameplayAnimationsEventViewController, Component)
    static void Describe(Fields<GameplayAnimationsEventViewController>& fields);

public:
    // Events of a type without a view are ignored.
    void GameplayEvent(GameplayEventType type, const DataRef& data);

protected:
    void OnEnable() override;

private:
    struct EventData {
        GameplayEventType EventType;
        DataRef Data;
    };

    void Construct(Needs needs) { needs(_gameplayEventsManager); }
    Task<> Play(CancelToken token);

    Map<GameplayEventType, Ref<GameplayAnimationEventView>> _gameplayEventViews;

    GameplayEventsManager* _gameplayEventsManager = nullptr;
    std::deque<EventData> _datas;
};

}  // namespace game
