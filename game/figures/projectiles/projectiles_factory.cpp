#include "game/figures/projectiles/projectiles_factory.h"

#include <stdexcept>

#include "engine/base/register.h"
#include "game/combat/attack.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/figures/devices/device.h"

namespace game {

REGISTER(ProjectilesFactory)
void ProjectilesFactory::Describe(Fields<ProjectilesFactory>& fields) { FIELDS(_projectileContracts); }

// ---- what it needs

Projectile& ProjectilesBuilder::SetupCombatValues(Projectile& projectile, const IAttributable& device) {
    const auto* held = dynamic_cast<const Device*>(&device);
    const IAttributable* owner = held ? held->Owner() : nullptr;
    if (!owner) return projectile;
    const auto* target = owner->GetAttribute<VariablesTag, CombatTargetAttribute>();
    const auto* attacker = owner->GetAttribute<ParametersTag, AttackerAttribute>();
    if (!target || !attacker) throw std::runtime_error("who shoots has no CombatTargetAttribute or AttackerAttribute");
    projectile.SetValue<VariablesTag, CombatTargetAttribute>(target->Value());
    projectile.SetValue<VariablesTag, AttackerAttribute>(attacker->Value());
    return projectile;
}

Projectile& ProjectilesBuilder::SetupCharacteristicsValues(Projectile& projectile, const IAttributable& device) {
    for (const auto& attribute : device.GetAttributes<CharacteristicsTag>())
        projectile.AddAttribute(CharacteristicsTag::type, attribute->CopyInstance());
    return projectile;
}

Projectile& ProjectilesBuilder::SetupCharacteristics(Projectile& projectile, const Projectile& parent) {
    projectile.CopyAttributes(parent, {&EffectsTag::type});
    return projectile;
}

static void SetWay(Projectile& projectile, const vec3& target, const vec3& direction) {
    projectile.SetValue<VariablesTag, StartPositionAttribute>(projectile.GetTransform().GetPosition());
    projectile.SetValue<VariablesTag, EndPositionAttribute>(target);
    projectile.SetValue<VariablesTag, MoveDirectionAttribute>(direction);
}

Projectile& ProjectilesBuilder::SetupMovementValues(Projectile& projectile, const IAttributable& device,
                                                    const vec3& target) {
    const vec3 start = projectile.GetTransform().GetPosition();
    vec3 direction = target - start;
    const auto* attacker = projectile.GetAttribute<VariablesTag, AttackerAttribute>();
    if (attacker && attacker->Value()) {
        const vec3 center = attacker->Value()->CenterPosition();
        if (glm::dot(direction, start - center) < 0) direction = target - center;
    }
    SetWay(projectile, target, direction);
    if (const auto* speed = device.GetAttribute<CharacteristicsTag, MovementSpeedAttribute>())
        projectile.GetOrAddAttribute<CharacteristicsTag, MovementSpeedAttribute>().SetInstance(*speed);
    return projectile;
}

Projectile& ProjectilesBuilder::SetupMovementValues(Projectile& projectile, const vec3& target) {
    SetWay(projectile, target, target - projectile.GetTransform().GetPosition());
    return projectile;
}

// ---- how it comes

template <class SetUp>
Task<Projectile*> ProjectilesFactory::Launch(Contract contract, vec3 start, quat rotation, SetUp setUp) {
    GetAssets().EnqueueContract(contract);
    const Ref<Projectile> projectile = co_await GetAssets().GetAsset(contract);
    if (!projectile) co_return nullptr;
    projectile->ForgetLastFlight();
    projectile->GetTransform().SetPositionAndRotation(start, rotation);
    Prepare(*projectile, setUp);
    co_await StartOfFrame();
    co_return projectile.Get();
}

Task<Projectile*> ProjectilesFactory::SpawnProjectile(std::string id, Ref<IAttributable> device, vec3 start,
                                                      vec3 target, quat rotation) {
    const Contract* contract = _projectileContracts.Find(id);
    co_return contract ? co_await SpawnProjectile(*contract, device, start, target, rotation) : nullptr;
}

Task<Projectile*> ProjectilesFactory::SpawnProjectile(Contract contract, Ref<IAttributable> device, vec3 start,
                                                      vec3 target, quat rotation) {
    return Launch(std::move(contract), start, rotation, [device, target](Projectile& projectile) {
        if (!device) throw std::runtime_error("the device is gone that shoots");
        ProjectilesBuilder::SetupCombatValues(projectile, *device);
        ProjectilesBuilder::SetupCharacteristicsValues(projectile, *device);
        ProjectilesBuilder::SetupMovementValues(projectile, *device, target);
    });
}

Task<Projectile*> ProjectilesFactory::SpawnChildProjectile(std::string id, Projectile& parent, vec3 start, vec3 target,
                                                           quat rotation) {
    const Contract* contract = _projectileContracts.Find(id);
    co_return contract ? co_await SpawnChildProjectile(*contract, parent, start, target, rotation) : nullptr;
}

Task<Projectile*> ProjectilesFactory::SpawnChildProjectile(Contract contract, Projectile& parent, vec3 start,
                                                           vec3 target, quat rotation) {
    return Launch(std::move(contract), start, rotation,
                  [from = Ref<Projectile>(&parent), target](Projectile& projectile) {
                      if (from) ProjectilesBuilder::SetupCharacteristics(projectile, *from);
                      ProjectilesBuilder::SetupMovementValues(projectile, target);
                  });
}

}  // namespace game
