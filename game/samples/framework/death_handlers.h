#pragma once
// What happens when a unit of the framework dies, and when it is healed.
#include <string>
#include <vector>

#include "engine/space/math.h"
#include "game/figures/hit_effects/hit_vfx_handlers.h"

namespace engine {
class Animator;
class Collider;
}  // namespace engine

namespace game {

class AssetsManager;
class Destroyable;

// Switches parts of the unit off, and on again when it lives. A dead unit is released after a while, or at once when the
// handler is disabled.
class DeathAttributeHandler : public DeathHandler {
    REFLECTED(DeathAttributeHandler, DeathHandler)
    static void Describe(Fields<DeathAttributeHandler>& fields);

public:
    void Kill() override;
    void Resurrect() override;

protected:
    void OnDisable() override;

private:
    void SetParts(bool areOn);
    Task<> ReleaseLater(CancelToken untilResurrected);
    void ReleaseUnit();

    Ref<Animator> _animator;  // or none
    std::string _deathReactionParam;
    bool _releaseOnDeath = false;  // It counts only for a Unit.
    float _releaseTime = 0;        // seconds
    bool _isReleaseDue = false;
    CancelSource _resurrection;
    std::vector<Ref<AbstractHandler>> _abstractHandlers;
    std::vector<Ref<SceneObject>> _objectsToDisable;
    std::vector<Ref<Collider>> _colliders;
};

// Plays one of several effects.
class DeathVFXHandler : public DeathHandler {
    REFLECTED(DeathVFXHandler, DeathHandler)
    static void Describe(Fields<DeathVFXHandler>& fields);

public:
    void Kill() override { SpawnVFX().Forget(); }
    Task<> SpawnVFX();

private:
    void Construct(Needs needs) { needs(_assetsManager); }

    Ref<Transform> _spawnPoint;
    VFXContracts _vfxContracts;
    AssetsManager* _assetsManager = nullptr;
};

// Breaks it apart, away from whoever did it.
class DestroyableDeathHandler : public DeathHandler {
    REFLECTED(DestroyableDeathHandler, DeathHandler)
    static void Describe(Fields<DestroyableDeathHandler>& fields);

public:
    void Kill() override;

protected:
    void OnDisable() override { Revive(); }

private:
    vec3 GetOrigin() const;  // of the last attack

    Ref<Transform> _transform;
    Ref<Destroyable> _destroyable;
    float _forceStrength = 1;
};

// Lets an effect follow the unit for three seconds whenever it gets health back.
class HealingAttributeHandler : public AttributeHandler {
    REFLECTED(HealingAttributeHandler, AttributeHandler)
    static void Describe(Fields<HealingAttributeHandler>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override { HideEffect(); }

private:
    void Construct(Needs needs) { needs(_assetsManager); }
    Task<> HandleHealTaking(CancelToken untilDisabled);
    void HideEffect();

    AddressableInstantiateContract<VFXInstance> _healVFX;
    Ref<Transform> _pivotTransform;
    AssetsManager* _assetsManager = nullptr;
    Ref<VFXInstance> _vfxInstance;  // the newest effect, until it goes back to the pool
    Subscription _onEffectReleased;
};

}  // namespace game
