#pragma once
// What the kinds of devices do when they are used: they ask the handlers of their own store and of their owner's by
// effect attributes, which these remove again.
#include "game/core/utilities/stop_watch.h"
#include "game/figures/devices/device.h"

namespace game {

class RangedWeaponDevice : public UsableDevice {
    REFLECTED(RangedWeaponDevice, UsableDevice)
public:
    // One shot; nothing with an empty magazine, and while it shoots or is reloaded.
    void Use() override;
    void Refresh() override;
    void Deactivate() override;
};

class MeleeWeaponDevice : public UsableDevice {
    REFLECTED(MeleeWeaponDevice, UsableDevice)
public:
    void Use() override;
    void Refresh() override;
    void Deactivate() override;
};

// Goes on and off.
class FlashlightDevice : public UsableDevice {
    REFLECTED(FlashlightDevice, UsableDevice)
public:
    void Use() override;
    void Deactivate() override;
};

class MapDevice : public UsableDevice {
    REFLECTED(MapDevice, UsableDevice)
};

// Thrown when the weapon that the owner held as he took it is reloaded: as soon as he has a target.
class GrenadeDevice : public UsableDevice {
    REFLECTED(GrenadeDevice, UsableDevice)
public:
    void Activate(IAttributable& owner) override;
    void Deactivate() override;

private:
    Task<> ThrowAtTarget(CancelToken reloaded);

    Subscriptions _weapon;
    CancelSource _cancellationSource;
};

// Thrown again and again, as often as its reload time allows and while the owner has a target.
class MolotovDevice : public UsableDevice {
    REFLECTED(MolotovDevice, UsableDevice)
protected:
    void OnUpdate() override;

private:
    StopWatch _stopWatch;
};

}  // namespace game
