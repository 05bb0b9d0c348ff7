/*
 * Turns the item of a slot into a device from the factory, keeps it in _weaponObject and publishes
 * it as the DeviceAttribute of the store. UpdateEquipment lets the base class settle the current
 * item, hides the old weapon, waits for the new one and swaps the two through Hold. The subclasses
 * differ in the slot they serve, and the melee one also passes the weapon on to its damage
 * providers.
 */
#include "game/figures/wardrobe/weapon_attribute_handler.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/combat/damage.h"
#include "game/combat/unit_attributes.h"
#include "game/core/attributes/numeric_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/figures/devices/devices_factory.h"
#include "game/items/equipment/equipment_attributes.h"
#include "game/items/items_config.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"
#include "game/services/factories/factories_manager.h"

namespace game {
REGISTER(WeaponAttributeHandler)
REGISTER(MainWeaponHandler)
REGISTER(MeleeWeaponHandler)
REGISTER(FakeWeaponHandler)

MainWeaponHandler::MainWeaponHandler() : WeaponAttributeHandler(TypeOf<MainWeaponAttribute>()) {}
FakeWeaponHandler::FakeWeaponHandler() : WeaponAttributeHandler(TypeOf<FakeWeaponAttribute>()) {}

void WeaponAttributeHandler::Describe(Fields<WeaponAttributeHandler>& fields) { FIELDS(_weaponContainer); }

void WeaponAttributeHandler::Construct(Needs needs, FactoriesManager& factories) {
    needs(_enemyProfileManager);
    _devicesFactory = &factories.GetFactory<DevicesFactory>();
}

void WeaponAttributeHandler::Activate() {
    EquipmentAttributeHandler::Activate();
    _weaponContainer->SetActive(true);
}
// This hides the container with whatever is in it. The override itself doesn't release the device,
// unlike OnDisable.
void WeaponAttributeHandler::Deactivate() {
    EquipmentAttributeHandler::Deactivate();
    _weaponContainer->SetActive(false);
}

void WeaponAttributeHandler::OnDisable() {
    EquipmentAttributeHandler::OnDisable();
    if (_weaponObject) Hold(nullptr);
}

Task<> WeaponAttributeHandler::UpdateEquipment() {
    co_await EquipmentAttributeHandler::UpdateEquipment();
    // The same item keeps its device. The test for the device matters after OnDisable, which has
    // released it: the same item must then be spawned again.
    if (_weaponObject && _currentItemData == _lastItemData) co_return;
    if (!_currentItemData) co_return Hold(nullptr);
    // The last weapon leaves the hand before the next one appears there, and comes back when that one can't be made.
    ShowWeapon(false);
    Ref<Device> device;
    try {
        device = co_await _devicesFactory->SpawnDevice(*_currentItemData, _weaponContainer.Get());
    } catch (const std::exception&) {
        // The old device was only hidden, not released, so it can come back before the caller gets
        // the exception.
        ShowWeapon(true);
        throw;
    }
    if (!device) co_return Hold(nullptr);  // The item is no weapon that a hand can hold.
    // The handler may have been disabled during the wait. OnDisable has then run without knowing
    // this device, so it goes straight back to the factory instead of into the hand.
    if (!IsActiveAndEnabled()) co_return _devicesFactory->ReleaseDevice(device.Get());
    Hold(device.Get());
    // Only a store with an EnemyTypeAttribute gets the opponent's values. For others the device
    // keeps those it came with.
    if (_attributable->ContainAttribute<ParametersTag, EnemyTypeAttribute>()) SetOpponentsCharacteristics(*device);
}

void WeaponAttributeHandler::ShowWeapon(bool isShown) {
    if (!_weaponObject) return;
    _attributable->SetValue<VariablesTag, DeviceAttribute>(isShown ? _weaponObject.Get() : nullptr);
    _weaponObject->GetObject().SetActive(isShown);
}

void WeaponAttributeHandler::Hold(Device* device) {
    // The attribute changes before the release, so that the store no longer names a device that
    // has gone back to the factory.
    _attributable->SetValue<VariablesTag, DeviceAttribute>(device);
    _devicesFactory->ReleaseDevice(_weaponObject.Get());
    _weaponObject = device;
}

void MeleeWeaponHandler::Describe(Fields<MeleeWeaponHandler>& fields) { FIELDS(_damageProviders); }

Task<> MeleeWeaponHandler::UpdateEquipment() {
    co_await MainWeaponHandler::UpdateEquipment();
    // This waits for the base update, so the providers get the new weapon, or none for an empty
    // hand. If the update throws, they keep their former source.
    for (const auto& provider : _damageProviders) provider->SetDamageSource(WeaponObject());
}

void WeaponAttributeHandler::SetOpponentsCharacteristics(Device& device) const {
    const FormulaContext context = _enemyProfileManager->GetItemContext(_currentItemData->Id());
    // The maximum goes first, so that the new value is not set against the old limit.
    const auto set = [](auto& characteristic, auto value) {
        characteristic.SetMaxValue(value);
        characteristic.SetValue(value);
    };
    // The item supplies the formulas, and the context supplies what they are worked out with. The
    // result goes to the device's characteristic of the same type, which may hold a float or a
    // whole number, so both casts are tried.
    for (const auto& attribute : _currentItemData->GetAttributes<CharacteristicsTag, FloatAttribute>()) {
        const float value = attribute->GetValueWithContext(context);
        Attribute* characteristic = device.GetAttribute(TypeOf<CharacteristicsTag>(), attribute->GetType());
        if (auto* number = Cast<FloatAttribute>(characteristic)) set(*number, value);
        if (auto* count = Cast<IntAttribute>(characteristic)) set(*count, ToInteger(value));
    }
}

}  // namespace game
