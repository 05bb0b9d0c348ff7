#pragma once
#include "engine/scene/component.h"
#include "game/combat/status_effect.h"

namespace game {

class FactoriesManager;
class SimpleDamageReceiver;
class StatusEffectsFactory;

// Lets the status effects of received attacks last on a unit. An effect that the unit has already is refreshed. What is
// left ends when the unit dies or the component is disabled.
class StatusEffectsController : public Component {
    REFLECTED(StatusEffectsController, Component)
    static void Describe(Fields<StatusEffectsController>& fields);

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    struct Running {
        int32_t id;
        std::shared_ptr<IStatusEffect> effect;
    };

    void Construct(FactoriesManager& factories);
    void Inflict(IAttributable& target, const StatusEffectParameters& parameters);
    void ReleaseAll();

    Ref<SimpleDamageReceiver> _damageReceiver;
    StatusEffectsFactory* _factory = nullptr;
    std::vector<Running> _running;
};

}  // namespace game
