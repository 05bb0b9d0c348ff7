#pragma once
// These handlers serve the store of a device: they fire it, reload it, strike with it and throw it.

#include "game/combat/combat_attributes.h"
#include "game/samples/framework/requests/device_launcher.h"
#include "game/samples/framework/requests/request_handler.h"

namespace game {

// The handler fires one round at the owner's target, and keeps the request until the attack rate allows the next one.
class ShootAttributeHandler : public RequestHandler<ShootEffectAttribute> {
    REFLECTED(ShootAttributeHandler, RequestHandler<ShootEffectAttribute>)
protected:
    Task<> CarryOut() override;
    void OnDisable() override { RemoveRequest(); }

private:
    void Construct(FactoriesManager& factories, ItemsManager& items) { _launcher = {factories, items}; }

    DeviceLauncher _launcher;
};

// The handler fills the magazine after the reload time, or at once when it is disabled. On a store without a magazine,
// such as a unit or a club, it only waits.
class ReloadAttributeHandler : public RequestHandler<ReloadEffectAttribute> {
    REFLECTED(ReloadAttributeHandler, RequestHandler<ReloadEffectAttribute>)
protected:
    Task<> CarryOut() override;
    void OnDisable() override;

private:
    void FillMagazine();
};

// The handler launches a melee device's projectile at whoever is the owner's target after the wind-up.
class AttackAttributeHandler : public RequestHandler<AttackEffectAttribute> {
    REFLECTED(AttackAttributeHandler, RequestHandler<AttackEffectAttribute>)
    static void Describe(Fields<AttackAttributeHandler>& fields);

protected:
    Task<> CarryOut() override;
    void OnDisable() override { RemoveRequest(); }

private:
    void Construct(FactoriesManager& factories, ItemsManager& items) { _launcher = {factories, items}; }

    float _attackDuration = 0;  // seconds of wind-up
    DeviceLauncher _launcher;
};

// The handler throws a skill's projectile at the feet of the nearest target within the attack distance. It passes over
// the target that the owner is fighting whenever there is another one.
class ThrowableSkillUseHandler : public RequestHandler<UseEffectAttribute> {
    REFLECTED(ThrowableSkillUseHandler, RequestHandler<UseEffectAttribute>)
    static void Describe(Fields<ThrowableSkillUseHandler>& fields);

public:
    // Returns whether there is a candidate, and sets `target` to the chosen one or to none.
    bool GetTargetPosition(ICombatTarget*& target) const;

protected:
    Task<> CarryOut() override;
    // The next activation would otherwise take a throw that is under way for a new request.
    void OnDisable() override { RemoveRequest(); }

private:
    void Construct(FactoriesManager& factories, ItemsManager& items) { _launcher = {factories, items}; }

    uint32_t _targetsMask = 0;
    DeviceLauncher _launcher;
    ProjectilesFactory::Contract _projectileContract;  // It is looked up at the first throw.
    Ref<Projectile> _projectileInstance;               // the last one thrown
};

// ---- These two follow a mark for as long as it is present, on a device or on a unit.

class AimAttributeHandler : public AttributeHandler {
    REFLECTED(AimAttributeHandler, AttributeHandler)
    static void Describe(Fields<AimAttributeHandler>& fields);

protected:
    void HandleAttributeAdding(const Type& tag, Attribute& attribute) override;
    void HandleAttributeRemoving(const Type& tag, Attribute& attribute) override;

private:
    Ref<Transform> _weaponTransform;
    vec3 _hipShootingPosition{0}, _aimShootingPosition{0};  // in the world
};

class FlashlightShineAttributeHandler : public AttributeHandler {
    REFLECTED(FlashlightShineAttributeHandler, AttributeHandler)
    static void Describe(Fields<FlashlightShineAttributeHandler>& fields);

protected:
    void HandleAttributeAdding(const Type& tag, Attribute& attribute) override;
    void HandleAttributeRemoving(const Type& tag, Attribute& attribute) override;

private:
    Ref<SceneObject> _lightObject;
};

}  // namespace game
