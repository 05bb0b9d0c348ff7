#pragma once
// These classes show an event of the GameplayEventsManager at once, such as the bubble of an emoji.
#include "engine/scene/component.h"
#include "game/progression/gameplay_events/gameplay_events_manager.h"

namespace game {

class BaseDataContainer;

// The view stays active after its show. Its data views decide how long something is seen.
class GameplayEventView : public Component {
    REFLECTED(GameplayEventView, Component)
    static void Describe(Fields<GameplayEventView>& fields);

public:
    GameplayEventType ViewType() const { return _viewType; }

    // `lastView` is the view that was played before, or none.
    void Play(GameplayEventView* lastView, const DataRef& data);
    void Stop();

private:
    std::vector<GameplayEventType> _stopedType;  // This view replaces the views of these types.
    GameplayEventType _viewType = GameplayEventType::EnemyAnimationEmoji;
    Ref<BaseDataContainer> _baseDataContainer;
    std::string _soundId;  // It may be empty.
};

// The controller remembers only the view that it played last, so views that share a place need a controller of their
// own.
class GameplayEventViewController : public Component {
    REFLECTED(GameplayEventViewController, Component)
    static void Describe(Fields<GameplayEventViewController>& fields);

public:
    // Events of a type without a view are ignored.
    void GameplayEvent(GameplayEventType type, const DataRef& data);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_gameplayEventsManager); }

    Map<GameplayEventType, Ref<GameplayEventView>> _gameplayEventViews;

    GameplayEventsManager* _gameplayEventsManager = nullptr;
    Ref<GameplayEventView> _lastType;
};

}  // namespace game
