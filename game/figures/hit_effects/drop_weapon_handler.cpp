/*
 * Spawns a decorative copy of the unit's weapon when it dies, and pushes it away from the last
 * attacker with a random spin. The push is worked out after the spawn has finished, from the
 * positions at that time. Without loot, or without a rigid body on it, nothing is pushed.
 */
#include "game/figures/hit_effects/drop_weapon_handler.h"

#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/physics/rigidbody.h"
#include "game/combat/attack.h"
#include "game/core/attributes/tags.h"
#include "game/figures/loot/loot_factory.h"
#include "game/items/equipment/equipment_attributes.h"
#include "game/services/factories/factories_manager.h"

namespace game {

REGISTER(DropWeaponHandler)
void DropWeaponHandler::Describe(Fields<DropWeaponHandler>& fields) {
    FIELDS(_transform, _spawnPoint, _force, _torque);
}

void DropWeaponHandler::Construct(FactoriesManager& factories) { _lootFactory = &factories.GetFactory<LootFactory>(); }

// The player's fighter leaves his main slot empty, and holds the weapon of his next cartridge in the other one.
static int32_t GetWeaponId(const IAttributable& unit) {
    // An id of 0 means that the main slot is empty; only then is the other slot read.
    const int32_t main = unit.GetValue<EquipmentsTag, MainWeaponAttribute>();
    return main != 0 ? main : unit.GetValue<EquipmentsTag, FakeWeaponAttribute>().Id();
}

Task<> DropWeaponHandler::SpawnLoot() {
    constexpr float LeastSpin = 0.2f;  // of `_torque`
    const int32_t weaponId = GetWeaponId(*_attributable);
    const ItemInstance* loot =
        co_await _lootFactory->SpawnDecorativeLoot(weaponId, _spawnPoint->GetPosition(), _spawnPoint->GetRotation());
    auto* body = loot ? loot->GetComponent<Rigidbody>() : nullptr;
    if (!body) co_return;

    const auto attacker = GetLastAttacker(*_attributable);
    // Without an attacker, a point one unit along the world's forward axis takes his place, so the
    // push still has a direction.
    const vec3 from = attacker ? attacker->GetTransform().GetPosition() : GetTransform().GetPosition() + WorldForward;
    body->SetVelocity(body->GetVelocity() + Normalize(_transform->GetPosition() - from) * _force);
    vec3 spin;
    // With a `_torque` of 10, each axis gets 2 to 10 radians a second, which the conversion below
    // turns into about 115 to 573 degrees.
    for (int axis = 0; axis < 3; ++axis) spin[axis] = Random::Current().looks.Range(LeastSpin, 1.f) * _torque;
    body->SetAngularVelocity(body->GetAngularVelocity() + glm::degrees(spin));
}

}  // namespace game
