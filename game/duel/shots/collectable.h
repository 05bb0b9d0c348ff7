#pragma once
// Something useful that floats over the ground until the player runs into it. Collectables places it and says what it is
// worth; CollectablePool keeps it between its uses.
#include "engine/scene/component.h"
#include "engine/space/math.h"
#include "game/duel/collectable_type.h"
#include "game/names.h"

namespace engine {
class AlphaGroup;
class Label;
}  // namespace engine

namespace game {
class DataManager;
}

namespace game::Legacy {

class CollectablePool;
class Collectables;

class Collectable : public Component {
    REFLECTED(Collectable, Component)
    static void Describe(Fields<Collectable>& fields);

public:
    int32_t Value = 0;  // what the player got when he last collected it

    CollectableType Type() const { return _type; }
    // Whether it has been collected or parked.
    bool IsPickedUp() const { return _pickedUp; }
    void Init(const vec3& position, CollectablePool& pool, DataManager& dataManager);
    // False parks it far from the range. True does nothing: Init brings it back.
    void Activate(bool active);

protected:
    void OnTriggerEnter(Collider& other) override;

private:
    friend CollectablePool;

    void Animate(Task<> animation);
    Task<> Bob();
    Task<> Vanish();
    Task<> ShowValue();

    CollectableType _type = CollectableType::Bullet;
    float _size = 0.7f;
    Ref<Collider> _trigger;
    Ref<Transform> _uiView;  // holds the text that rises from the player's head
    Ref<Label> _text;
    Ref<Transform> _visualContainer;
    Ref<AlphaGroup> _canvasGroup;

    bool _pickedUp = false;
    vec3 _basePos{0};
    float _floatPhase = 0;  // keeps neighbours from floating in step
    Ref<CollectablePool> _pool;
    SequenceId _animRoutine = 0;
    Ref<Collectables> _collectables;
    DataManager* _dataManager = nullptr;
};

}  // namespace game::Legacy
