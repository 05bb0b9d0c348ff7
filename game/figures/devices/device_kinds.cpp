/*
 * Turns the use of a held device into effect attributes on the device and, for weapons and the
 * flashlight, on its owner too. Weapons refuse to be used while their own shot, blow or reload
 * effect is present. The grenade and the molotov need no call of Use: one follows the reloads of a
 * weapon, the other a stopwatch. The Deactivate overrides clean up before they call UsableDevice,
 * because that clears the owner whose effects they must still reach.
 */
#include "game/figures/devices/device_kinds.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/combat/attack.h"
#include "game/combat/combat_attributes.h"
#include "game/figures/effects.h"

namespace game {
REGISTER(RangedWeaponDevice)
REGISTER(MeleeWeaponDevice)
REGISTER(FlashlightDevice)
REGISTER(MapDevice)
REGISTER(GrenadeDevice)
REGISTER(MolotovDevice)

static void Reload(Device& device) {
    device.RemoveAttribute<EffectsTag, ReloadRequiredAttribute>();
    device.AddAttribute<EffectsTag, ReloadEffectAttribute>();
    // The owner isn't tested here, so a device must be held when it is reloaded.
    device.Owner()->AddAttribute<EffectsTag, ReloadEffectAttribute>();
}

// ---- RangedWeaponDevice

void RangedWeaponDevice::Use() {
    if (HasAnyEffect<ShootEffectAttribute, ReloadEffectAttribute>(*this)) return;
    // This is asked twice. With one round left the first answer is no, the shot effect brings the
    // value to 0, and the second answer asks for a reload.
    const auto isEmpty = [this] { return GetValue<CharacteristicsTag, MagazineCapacityAttribute>() == 0; };
    if (isEmpty()) return;
    AddAttribute<EffectsTag, ShootEffectAttribute>();  // takes the shot out of the magazine
    Owner()->AddAttribute<EffectsTag, ShootEffectAttribute>();
    if (isEmpty()) AddAttribute<EffectsTag, ReloadRequiredAttribute>();
}

void RangedWeaponDevice::Refresh() { Reload(*this); }

void RangedWeaponDevice::Deactivate() {
    RemoveAttribute<EffectsTag, ReloadRequiredAttribute>();
    if (Owner()) {
        Owner()->RemoveAttribute<EffectsTag, ShootEffectAttribute>();
        Owner()->RemoveAttribute<EffectsTag, ReloadEffectAttribute>();
    }
    UsableDevice::Deactivate();
}

// ---- MeleeWeaponDevice

void MeleeWeaponDevice::Use() {
    if (HasAnyEffect<AttackEffectAttribute, ReloadEffectAttribute>(*this)) return;
    Owner()->AddAttribute<EffectsTag, AttackEffectAttribute>();
    AddAttribute<EffectsTag, AttackEffectAttribute>();
    // There is no magazine to count here, so each blow asks for a reload.
    AddAttribute<EffectsTag, ReloadRequiredAttribute>();
}

void MeleeWeaponDevice::Refresh() { Reload(*this); }

void MeleeWeaponDevice::Deactivate() {
    RemoveAttribute<EffectsTag, ReloadRequiredAttribute>();
    if (Owner()) Owner()->RemoveAttribute<EffectsTag, AttackEffectAttribute>();
    UsableDevice::Deactivate();
}

// ---- FlashlightDevice

void FlashlightDevice::Use() {
    // The device's own effect tells whether the lamp is on; the owner's effect only follows it.
    if (HasAnyEffect<ShineEffectAttribute>(*this)) {
        RemoveAttribute<EffectsTag, ShineEffectAttribute>();
        Owner()->RemoveAttribute<EffectsTag, ShineEffectAttribute>();
    } else {
        AddAttribute<EffectsTag, ShineEffectAttribute>();
        Owner()->AddAttribute<EffectsTag, ShineEffectAttribute>();
    }
}

void FlashlightDevice::Deactivate() {
    if (Owner()) Owner()->RemoveAttribute<EffectsTag, ShineEffectAttribute>();
    RemoveAttribute<EffectsTag, ShineEffectAttribute>();
    UsableDevice::Deactivate();
}

// ---- what is thrown

static bool HasTarget(const IAttributable* owner) {
    // No owner counts as no target, so the wait in ThrowAtTarget can ask this at any time.
    return owner && owner->GetValue<VariablesTag, CombatTargetAttribute>();
}

void GrenadeDevice::Activate(IAttributable& owner) {
    UsableDevice::Activate(owner);
    // The weapon is read once, so the grenade stays tied to it even if the owner's DeviceAttribute
    // changes later.
    const Ref<Device> weapon = owner.GetValue<VariablesTag, DeviceAttribute>();
    if (!weapon) return;
    _weapon.Add(weapon->OnAttributeAdded.Subscribe([this](const Type& tag, Attribute& attribute) {
        if (!IsEffect<ReloadEffectAttribute>(tag, attribute)) return;
        // Each reload gets a fresh source, since the one before may already be cancelled.
        _cancellationSource = CancelSource();
        ThrowAtTarget(_cancellationSource.GetToken()).Forget();
    }));
    _weapon.Add(weapon->OnAttributeRemoved.Subscribe([this](const Type& tag, Attribute& attribute) {
        if (IsEffect<ReloadEffectAttribute>(tag, attribute)) _cancellationSource.Cancel();
    }));
}

Task<> GrenadeDevice::ThrowAtTarget(CancelToken reloaded) {
    // The token ends this wait when the reload effect is removed or the grenade is deactivated.
    if (!HasTarget(Owner())) co_await Until([this] { return HasTarget(Owner()); }, reloaded);
    AddAttribute<EffectsTag, UseEffectAttribute>();
}

void GrenadeDevice::Deactivate() {
    _weapon.Unsubscribe();
    _cancellationSource.Cancel();
    UsableDevice::Deactivate();
}

void MolotovDevice::OnUpdate() {
    if (!Owner()) return;
    // Time runs on without a target. With a reload time of 5 seconds and a target that appears
    // after 8, the throw comes in that same update.
    _stopWatch.Tick(Clock::Current().GetDelta());
    if (!HasTarget(Owner()) || !_stopWatch.Check(GetValue<CharacteristicsTag, ReloadTimeAttribute>())) return;
    AddAttribute<EffectsTag, UseEffectAttribute>();
    _stopWatch.Reset();
}

}  // namespace game
