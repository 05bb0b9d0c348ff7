#pragma once
// These handlers serve the store of a unit. Three of them pass a request on to the device that it holds.

#include "game/combat/combat_attributes.h"
#include "game/samples/framework/requests/request_handler.h"

namespace game {

class UseAttributeHandler : public RequestHandler<UseEffectAttribute> {
    REFLECTED(UseAttributeHandler, RequestHandler<UseEffectAttribute>)
protected:
    Task<> CarryOut() override;
};

class RefreshAttributeHandler : public RequestHandler<RefreshEffectAttribute> {
    REFLECTED(RefreshAttributeHandler, RequestHandler<RefreshEffectAttribute>)
protected:
    Task<> CarryOut() override;
};

class ExtraUseAttributeHandler : public RequestHandler<AlternativeUseEffectAttribute> {
    REFLECTED(ExtraUseAttributeHandler, RequestHandler<AlternativeUseEffectAttribute>)
protected:
    Task<> CarryOut() override;
};

// The unit strikes without a device: its hit volume is active for one frame.
class UnitAttackAttributeHandler : public RequestHandler<AttackEffectAttribute> {
    REFLECTED(UnitAttackAttributeHandler, RequestHandler<AttackEffectAttribute>)
    static void Describe(Fields<UnitAttackAttributeHandler>& fields);

protected:
    Task<> CarryOut() override;
    void OnDisable() override { RemoveRequest(); }

private:
    Ref<SceneObject> _hitbox;
};

}  // namespace game
