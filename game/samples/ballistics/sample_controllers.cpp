/*
 * Runs the firing range in cycles of eight seconds. OnEnable starts InitiateSample, which lets the
 * derived class start one detached task per sample through StartSamples. Each task fetches and
 * places its target, then hands over to Fire, which shoots and holds the projectiles until the
 * cycle's token is cancelled. The loop then has the derived class revoke its contracts before it
 * begins again.
 */
#include "game/samples/ballistics/sample_controllers.h"

#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "game/combat/attack.h"
#include "game/core/attributes/tags.h"
#include "game/figures/projectiles/projectiles_factory.h"
#include "game/samples/framework/unit.h"
#include "game/services/factories/factories_manager.h"

namespace game {
REGISTER(AbstractSampleController)
REGISTER(SampleDestroyablesController)
REGISTER(SampleRagdollsController)

void AbstractSampleController::Construct(Needs needs, FactoriesManager& factories) {
    needs(_assetsManager);
    _projectilesFactory = &factories.GetFactory<ProjectilesFactory>();
}

Task<> AbstractSampleController::InitiateSample(int version) {
    constexpr double CycleSeconds = 8;
    // The version tells loops apart. If the component is disabled and enabled again during the
    // wait, _loopVersion goes from 1 to 2, and the loop that holds 1 stops here instead of firing
    // beside the new one.
    while (GetObject().IsActive() && version == _loopVersion) {
        CancelSource cycle;
        StartSamples(cycle.GetToken());
        co_await Seconds(CycleSeconds);
        // The order matters: cancelling ends the waits in Fire, the next frame leaves time for the
        // releases, and only then are the contracts revoked. The second wait keeps a frame between
        // that and the next cycle's requests.
        cycle.Cancel();
        co_await NextFrame();
        RevokeContracts();
        co_await NextFrame();
    }
}

// A broken prop, and all of a scene that ends, may be gone before the cycle is over.
static void ReleaseIfThere(SceneObjectInstance* instance) {
    if (instance) instance->Release();
}

Task<> AbstractSampleController::Fire(ProjectileSample sample, std::function<vec3()> getAim, CancelToken token) {
    constexpr double SecondsBetweenShots = 0.15;
    std::vector<Ref<Projectile>> projectiles;
    // The guard is declared after the vector, so it is destroyed first and still finds the
    // projectiles. It captures by reference and thus covers those added later, even if a spawn
    // fails halfway.
    const ScopeGuard release([&] {
        for (const auto& projectile : projectiles) ReleaseIfThere(projectile.Get());
    });
    for (int32_t i = 0; i < sample.ProjectilesCount; ++i) {
        // getAim is called anew for every shot, so a moving aim is followed.
        projectiles.emplace_back(co_await _projectilesFactory->SpawnProjectile(
            sample.ProjectileContract, this, sample.ProjectilePoint->GetPosition(), getAim(), NoRotation));
        co_await Seconds(SecondsBetweenShots);
    }
    // The condition is never true, so only the token ends this wait. The shots before it don't
    // look at the token and have to fit into the cycle: 10 take at least 1.5 seconds.
    co_await Until([] { return false; }, token);
}

// ---- props

void DestroyableSample::Describe(Fields<DestroyableSample>& fields) {
    FIELDS(ProjectileContract, DestroyableContract, ProjectilePoint, DestroyablePoint, ShootPoint, ProjectilesCount);
}

void SampleDestroyablesController::Describe(Fields<SampleDestroyablesController>& fields) { FIELDS(_samples); }

void SampleDestroyablesController::StartSamples(CancelToken token) {
    for (const DestroyableSample& sample : _samples) InitializeSample(sample, token).Forget();
}

// The sample is taken by value because the task outlives the loop in StartSamples that passes it.
Task<> SampleDestroyablesController::InitializeSample(DestroyableSample sample, CancelToken token) {
    const Ref<SceneObjectInstance> prop = co_await _assetsManager->GetAsset(sample.DestroyableContract);
    // This guard runs after Fire has ended, so the projectiles are released before their target.
    const ScopeGuard release([&] { ReleaseIfThere(prop.Get()); });
    prop->GetTransform().SetPosition(sample.DestroyablePoint->GetPosition());
    co_await Fire(sample, [aim = sample.ShootPoint] { return aim->GetPosition(); }, token);
}

void SampleDestroyablesController::RevokeContracts() {
    for (const DestroyableSample& sample : _samples) {
        _assetsManager->RevokeAsset(sample.DestroyableContract);
        _assetsManager->RevokeAsset(sample.ProjectileContract);
    }
}

// ---- units

void RagdollSample::Describe(Fields<RagdollSample>& fields) {
    FIELDS(ProjectileContract, UnitContract, ProjectilePoint, DestroyablePoint, ProjectilesCount);
}

void SampleRagdollsController::Describe(Fields<SampleRagdollsController>& fields) { FIELDS(_samples); }

void SampleRagdollsController::StartSamples(CancelToken token) {
    for (const RagdollSample& sample : _samples) InitializeSample(sample, token).Forget();
}

Task<> SampleRagdollsController::InitializeSample(RagdollSample sample, CancelToken token) {
    const Ref<Unit> unit = co_await _assetsManager->GetAsset(sample.UnitContract);
    const ScopeGuard release([&] { ReleaseIfThere(unit.Get()); });
    const Transform& place = *sample.DestroyablePoint;
    unit->GetTransform().SetPositionAndRotation(place.GetPosition(), place.GetRotation());
    // The centre is read once, after the unit has been placed. All shots go to that point, even
    // when the unit has fallen or is gone.
    const vec3 center = unit->GetValue<ParametersTag, AttackerAttribute>()->CenterPosition();
    co_await Fire(sample, [center] { return center; }, token);
}

void SampleRagdollsController::RevokeContracts() {
    for (const RagdollSample& sample : _samples) {
        _assetsManager->RevokeAsset(sample.UnitContract);
        _assetsManager->RevokeAsset(sample.ProjectileContract);
    }
}

}  // namespace game
