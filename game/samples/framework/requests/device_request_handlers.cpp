/*
 * Carries out the requests that are put on a device. Shooting, striking and throwing each find a
 * target and then let the launcher spawn the projectile, and their request stays on the store
 * until CarryOut ends or the handler is disabled. The work spans several frames, so it matters
 * whether a value is read before or after a wait: the owner and his target can change in between.
 * The last two handlers do no such work and only change a scene object as a mark comes and goes.
 */
#include "game/samples/framework/requests/device_request_handlers.h"

#include "engine/base/clock.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/combat/combat_targets_provider.h"
#include "game/items/items_manager.h"
#include "game/services/factories/factories_manager.h"

namespace game {

REGISTER(ShootAttributeHandler)
REGISTER(ReloadAttributeHandler)
REGISTER(AttackAttributeHandler)
REGISTER(ThrowableSkillUseHandler)
REGISTER(AimAttributeHandler)
REGISTER(FlashlightShineAttributeHandler)

// ---- ShootAttributeHandler

Task<> ShootAttributeHandler::CarryOut() {
    const ICombatTarget* target = DeviceLauncher::GetOwnersTarget(*_attributable);
    // Without a target the shot ends before the magazine is touched, so it costs no round.
    if (!target) co_return;
    // The attack rate counts from here and not from the end of the spawn. With a rate of 0.5, a
    // shot at 10.0 whose spawn takes 0.2 seconds is over at 10.5, not at 10.7.
    const double shotTime = Clock::Current().GetTime();
    RequireAttribute<CharacteristicsTag, MagazineCapacityAttribute>(*_attributable)->DecreaseValue(1);
    // The token is taken before the wait, since one taken after it could belong to a later
    // enabling and wouldn't show that the device was put away.
    const CancelToken untilDisabled = UntilDisabled();
    co_await _launcher.Launch(_launcher.GetContract(*_attributable), _attributable, target->CenterPosition());

    // A device that was put away meanwhile has lost this request, and may have a new one by now.
    untilDisabled.Check();
    const double readyTime = shotTime + _attributable->GetValue<CharacteristicsTag, AttackRateAttribute>();
    while (Clock::Current().GetTime() < readyTime) co_await NextFrame(untilDisabled);
}

// ---- ReloadAttributeHandler

Task<> ReloadAttributeHandler::CarryOut() {
    // Disabling cuts this wait short, and OnDisable then does the filling in place of the line
    // below.
    co_await Seconds(_attributable->GetValue<CharacteristicsTag, ReloadTimeAttribute>(), UntilDisabled());
    FillMagazine();
}

// The magazine is filled here whether or not a reload is under way.
void ReloadAttributeHandler::OnDisable() {
    if (_attributable) FillMagazine();
    RemoveRequest();
}

void ReloadAttributeHandler::FillMagazine() {
    if (auto* magazine = _attributable->GetAttribute<CharacteristicsTag, MagazineCapacityAttribute>())
        magazine->SetValue(magazine->MaxValue());
}

// ---- AttackAttributeHandler

void AttackAttributeHandler::Describe(Fields<AttackAttributeHandler>& fields) { FIELDS(_attackDuration); }

Task<> AttackAttributeHandler::CarryOut() {
    co_await Seconds(_attackDuration);
    // GetOwnersTarget throws without an owner, so this check has to come before it.
    if (!DeviceLauncher::GetOwner(*_attributable)) co_return;  // The weapon was put away during the wind-up.
    if (const ICombatTarget* target = DeviceLauncher::GetOwnersTarget(*_attributable))
        co_await _launcher.Launch(_launcher.GetContract(*_attributable), _attributable, target->CenterPosition());
}

// ---- ThrowableSkillUseHandler

void ThrowableSkillUseHandler::Describe(Fields<ThrowableSkillUseHandler>& fields) { FIELDS(_targetsMask); }

Task<> ThrowableSkillUseHandler::CarryOut() {
    // A lookup that throws leaves the contract empty, so the next throw tries again. Launch takes
    // the contract by value, so the member is copied and kept.
    if (!_projectileContract) _projectileContract = _launcher.GetContract(*_attributable);
    ICombatTarget* target = nullptr;
    if (!GetTargetPosition(target)) co_return;
    _projectileInstance =
        co_await _launcher.Launch(_projectileContract, _attributable, target->GetTransform().GetPosition());
}

bool ThrowableSkillUseHandler::GetTargetPosition(ICombatTarget*& target) const {
    const vec3 center = DeviceLauncher::GetSpawnPoint(*_attributable).GetPosition();
    const float radius = _attributable->GetValue<CharacteristicsTag, AttackDistanceAttribute>();
    std::vector<ICombatTarget*> candidates = CombatTargetsProvider::GetTargets(center, radius, _targetsMask);
    target = nullptr;
    if (candidates.empty()) return false;

    const auto fought = std::ranges::find(candidates, DeviceLauncher::GetOwnersTarget(*_attributable));
    // With the fought target at distance 2 and another at 5, the one at 5 is chosen, but a fought
    // target that is alone stays. The comparison with the end is needed because the owner's target
    // may be out of reach, and erasing the end is undefined.
    if (candidates.size() >= 2 && fought != candidates.end()) candidates.erase(fought);
    target = CombatTargetsProvider::GetClosestTarget(candidates, center);
    return true;
}

// ---- AimAttributeHandler

void AimAttributeHandler::Describe(Fields<AimAttributeHandler>& fields) {
    FIELDS(_weaponTransform, _hipShootingPosition, _aimShootingPosition);
}

// The weapon jumps to its place in one step. The test lets all other attributes of the store pass
// without effect.
void AimAttributeHandler::HandleAttributeAdding(const Type& tag, Attribute& attribute) {
    if (IsEffect<AimEffectAttribute>(tag, attribute)) _weaponTransform->SetPosition(_aimShootingPosition);
}

void AimAttributeHandler::HandleAttributeRemoving(const Type& tag, Attribute& attribute) {
    if (IsEffect<AimEffectAttribute>(tag, attribute)) _weaponTransform->SetPosition(_hipShootingPosition);
}

// ---- FlashlightShineAttributeHandler

void FlashlightShineAttributeHandler::Describe(Fields<FlashlightShineAttributeHandler>& fields) {
    FIELDS(_lightObject);
}

void FlashlightShineAttributeHandler::HandleAttributeAdding(const Type& tag, Attribute& attribute) {
    if (IsEffect<ShineEffectAttribute>(tag, attribute)) _lightObject->SetActive(true);
}

void FlashlightShineAttributeHandler::HandleAttributeRemoving(const Type& tag, Attribute& attribute) {
    if (IsEffect<ShineEffectAttribute>(tag, attribute)) _lightObject->SetActive(false);
}

}  // namespace game
