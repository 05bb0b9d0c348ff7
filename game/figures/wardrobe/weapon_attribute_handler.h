#pragma once
#include "game/figures/wardrobe/equipment_attribute_handler.h"

namespace game {

class AbstractDamageProvider;
class Device;
class DevicesFactory;
class EnemyProfileManager;
class FactoriesManager;

// Puts the weapon of a slot into the character's hand. When a weapon can't be made, the last one stays there.
class WeaponAttributeHandler : public EquipmentAttributeHandler {
    REFLECTED(WeaponAttributeHandler, EquipmentAttributeHandler)
    static void Describe(Fields<WeaponAttributeHandler>& fields);

public:
    void Activate() override;
    void Deactivate() override;

    Device* WeaponObject() const { return _weaponObject.Get(); }  // or none

protected:
    using EquipmentAttributeHandler::EquipmentAttributeHandler;

    void OnDisable() override;
    Task<> UpdateEquipment() override;

private:
    void Construct(Needs needs, FactoriesManager& factories);
    // Replaces the weapon, which is released.
    void Hold(Device* device);
    void ShowWeapon(bool isShown);
    // An opponent's weapon is as strong as the level to which he has brought it.
    void SetOpponentsCharacteristics(Device& device) const;

    const EnemyProfileManager* _enemyProfileManager = nullptr;
    DevicesFactory* _devicesFactory = nullptr;
    Ref<SceneObject> _weaponContainer;  // the hand
    Ref<Device> _weaponObject;
};

class MainWeaponHandler : public WeaponAttributeHandler {
    REFLECTED(MainWeaponHandler, WeaponAttributeHandler)
public:
    MainWeaponHandler();
};

// Serves a character that strikes with its weapon: the hits do the weapon's damage.
class MeleeWeaponHandler : public MainWeaponHandler {
    REFLECTED(MeleeWeaponHandler, MainWeaponHandler)
    static void Describe(Fields<MeleeWeaponHandler>& fields);

protected:
    Task<> UpdateEquipment() override;

private:
    std::vector<Ref<AbstractDamageProvider>> _damageProviders;
};

// Serves a character that may be shown with any of its weapons, whichever it fights with.
class FakeWeaponHandler : public WeaponAttributeHandler {
    REFLECTED(FakeWeaponHandler, WeaponAttributeHandler)
public:
    FakeWeaponHandler();
};

}  // namespace game
