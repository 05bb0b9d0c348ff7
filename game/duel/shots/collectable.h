#pragma once
// Something useful that floats over the ground until the player runs into it. Collectables places it and says what it is
// worth.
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

class Collectable : public Component {
    REFLECTED(Collectable, Component)
    static void Describe(Fields<Collectable>& fields);

public:
    CollectableType Type() const { return _type; }
    void Init(const vec3& position);

protected:
    void OnUpdate() override;
    void OnTriggerEnter(Collider& other) override;

private:
    void Construct(DataManager& dataManager) { _dataManager = &dataManager; }
    Task<> Vanish(int32_t value);

    CollectableType _type = CollectableType::Bullet;
    Ref<Transform> _visualContainer;
    Ref<AlphaGroup> _canvasGroup;  // of the text that rises from the player's head
    Ref<Label> _text;
    DataManager* _dataManager = nullptr;
    vec3 _basePos{0};
    double _time = 0;
    bool _pickedUp = false;
};

}  // namespace game::Legacy
