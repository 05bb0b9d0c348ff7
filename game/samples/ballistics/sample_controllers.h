#pragma once
// These controllers fire projectiles at fresh targets in an endless cycle. Each is the device of its projectiles, so
// its own characteristics replace theirs.
#include <vector>

#include "game/figures/projectiles/projectile.h"
#include "game/services/assets/asset_contract.h"

namespace game {

class AssetsManager;
class FactoriesManager;
class ProjectilesFactory;
class Unit;

struct ProjectileSample {
    AddressableInstantiateContract<Projectile> ProjectileContract;
    Ref<Transform> ProjectilePoint;   // where the projectiles start
    Ref<Transform> DestroyablePoint;  // where the target stands
    int32_t ProjectilesCount = 0;     // in one cycle
};

struct DestroyableSample : ProjectileSample {
    AddressableInstantiateContract<SceneObjectInstance> DestroyableContract;
    Ref<Transform> ShootPoint;  // where the projectiles aim

    static void Describe(Fields<DestroyableSample>& fields);
};

// The projectiles aim at the unit's centre.
struct RagdollSample : ProjectileSample {
    AddressableInstantiateContract<Unit> UnitContract;

    static void Describe(Fields<RagdollSample>& fields);
};

class AbstractSampleController : public AttributableSceneObjectInstance {
    REFLECTED(AbstractSampleController, AttributableSceneObjectInstance)
protected:
    void OnEnable() override { InitiateSample(++_loopVersion).Forget(); }

    virtual void StartSamples(CancelToken token) = 0;
    virtual void RevokeContracts() = 0;
    // Fires the sample's projectiles and waits for the token. It then releases them, also after a failure.
    Task<> Fire(ProjectileSample sample, std::function<vec3()> getAim, CancelToken token);

    AssetsManager* _assetsManager = nullptr;

private:
    void Construct(Needs needs, FactoriesManager& factories);
    Task<> InitiateSample(int version);

    ProjectilesFactory* _projectilesFactory = nullptr;
    int _loopVersion = 0;  // A loop ends after its cycle when the component has been enabled again.
};

class SampleDestroyablesController : public AbstractSampleController {
    REFLECTED(SampleDestroyablesController, AbstractSampleController)
    static void Describe(Fields<SampleDestroyablesController>& fields);

protected:
    void StartSamples(CancelToken token) override;
    void RevokeContracts() override;

private:
    Task<> InitializeSample(DestroyableSample sample, CancelToken token);

    std::vector<DestroyableSample> _samples;
};

class SampleRagdollsController : public AbstractSampleController {
    REFLECTED(SampleRagdollsController, AbstractSampleController)
    static void Describe(Fields<SampleRagdollsController>& fields);

protected:
    void StartSamples(CancelToken token) override;
    void RevokeContracts() override;

private:
    Task<> InitializeSample(RagdollSample sample, CancelToken token);

    std::vector<RagdollSample> _samples;
};

}  // namespace game
