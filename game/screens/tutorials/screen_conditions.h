#pragma once
// Conditions on what is on the screen. Steps of tutorials wait for them with a TutorialStepConditionAnchor.
#include "engine/scene/scene_object.h"
#include "game/core/conditions/condition.h"

namespace game {

class DataManager;
class UiManager;

// No event tells when such a condition comes true, so it looks once a frame until then.
class WatchedCondition : public Condition {
    REFLECTED(WatchedCondition, Condition)

protected:
    void Listen() override { Watch().Forget(); }

private:
    Task<> Watch();
};

// The player stands on the home screen, nothing covers it or is about to, and no finger is down. A tutorial may be
// requested at any moment, also while a case opens, so each one waits for this before it points at anything.
class MenuAtRestCondition : public WatchedCondition {
    REFLECTED(MenuAtRestCondition, WatchedCondition)

public:
    bool IsSatisfying() const override;

private:
    void Construct(Needs needs) { needs(_uiManager, _dataManager); }

    UiManager* _uiManager = nullptr;
    DataManager* _dataManager = nullptr;
};

// An object, such as a loading indicator, is switched off.
class ObjectInactiveCondition : public WatchedCondition {
    REFLECTED(ObjectInactiveCondition, WatchedCondition)
    static void Describe(Fields<ObjectInactiveCondition>& fields);

public:
    bool IsSatisfying() const override { return !_object || !_object->IsActiveSelf(); }

private:
    Ref<SceneObject> _object;
};

}  // namespace game
