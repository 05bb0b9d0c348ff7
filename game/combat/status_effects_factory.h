#pragma once
// Hands out status effects, ready to be activated on a unit, and takes them back for the next one.
#include "game/combat/status_effect.h"
#include "game/combat/status_effects_manager.h"
#include "game/services/factories/abstract_factory_config.h"

namespace game {

class StatusEffectsFactory : public AbstractFactoryConfig {
    REFLECTED(StatusEffectsFactory, AbstractFactoryConfig)
    static void Describe(Fields<StatusEffectsFactory>& fields);

public:
    std::shared_ptr<IStatusEffect> GetStatusEffect(const StatusEffectParameters& parameters) {
        return GetStatusEffect(parameters.StatusEffectId.Id(), parameters.Level);
    }
    // Returns none when there is no such effect. The level changes nothing.
    std::shared_ptr<IStatusEffect> GetStatusEffect(int32_t id, int level);
    void ReleaseStatusEffect(const std::shared_ptr<IStatusEffect>& effect);

private:
    void Construct(Needs needs) { needs(_statusEffectsManager, _container); }

    // What is copied for a new one.
    Map<UIDRef<StatusEffectsConfig>, std::shared_ptr<BasicStatusEffect>> _statusEffects;
    Map<int32_t, std::vector<std::shared_ptr<BasicStatusEffect>>> _pooledStatusEffects;  // the oldest first
    StatusEffectsManager* _statusEffectsManager = nullptr;
    Container* _container = nullptr;
};

}  // namespace game
