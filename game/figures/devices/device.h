#pragma once
// What a unit holds and uses: a weapon, a grenade, a lamp. It is made from an item, whose values it has.
#include "game/core/scene_object_instance.h"

namespace game {

class Device : public AttributableSceneObjectInstance {
    REFLECTED(Device, AttributableSceneObjectInstance)
public:
    Event<Device&> OnOwnerChanged;

    // The unit that holds it, or none.
    virtual IAttributable* Owner() const = 0;
    virtual void Use() = 0;
    virtual void Refresh() = 0;  // reload it
    virtual void AlternativeUse() = 0;
    virtual void Activate(IAttributable& owner) = 0;
    virtual void Deactivate() = 0;
};

// This device can be held. Using it does nothing yet, because each kind does something else.
class UsableDevice : public Device {
    REFLECTED(UsableDevice, Device)
public:
    IAttributable* Owner() const override { return _ownerAttributable.Get(); }
    void Use() override {}
    void Refresh() override {}
    void AlternativeUse() override {}
    void Activate(IAttributable& owner) override { SetOwner(&owner); }
    void Deactivate() override { SetOwner(nullptr); }

private:
    void SetOwner(IAttributable* owner);
    Ref<IAttributable> _ownerAttributable;
};

// In VariablesTag of a unit: what it holds, or none.
class DeviceAttribute : public DistinctValueAttribute<DeviceAttribute, Ref<Device>> {
    REFLECTED(DeviceAttribute, Attribute)
};

}  // namespace game
