/*
 * Checks how instances made from contracts are pooled, revoked and prepared. A contract names an
 * asset or a source object; the assets manager turns it into an instance, Release() hands that
 * instance back, and a later request for the same contract takes it again. Revoking a contract
 * ends this cycle: waiting instances go, and those in use go once they are handed back. The
 * factory tests build on the same idea with spawned effects, a callback that prepares an instance,
 * and status effects that return to their factory.
 */
#include <gmock/gmock.h>

#include "engine/base/register.h"
#include "engine/scene/scenes.h"
#include "game/combat/combat_attributes.h"
#include "game/combat/status_effects_factory.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/uid_attribute.h"
#include "game/items/equipment/units_manager.h"
#include "game/items/items_manager.h"
#include "game/presentation/effects/vfx_factory.h"
#include "game/services/factories/factories_manager.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"
#include "tests/game/samples/framework/scene_test.h"

namespace game {

using testing::HasSubstr;

namespace {
class PileFactory : public AbstractFactoryConfig {
    REFLECTED(PileFactory, AbstractFactoryConfig)
public:
    Task<VFXInstance*> SpawnPile(SceneObject* parent, bool fails = false) {
        return Spawn(AddressableInstantiateContract<VFXInstance>("effects/sparks"), parent, [=](VFXInstance& pile) {
            // Thrown when the instance already exists, so the factory has to hand it back and not
            // leave it in the scene.
            if (fails) throw std::runtime_error("it falls over");
            // The second coordinate records whether the object is active during preparation. False
            // becomes 0, so the position (1, 0, 3) in the test proves that the callback runs
            // before activation.
            pile.GetTransform().SetPosition({1, pile.GetObject().IsActive(), 3});
        });
    }
};
REGISTER(PileFactory)

class Fountain : public Component {
    REFLECTED(Fountain, Component)
    static void Describe(Fields<Fountain>& fields) { FIELDS(_sparks); }

public:
    AddressableInstantiateContract<VFXInstance> _sparks;
};
REGISTER(Fountain)
}  // namespace

struct AssetsTest : GameWith<AssetsManager, ItemsManager, StatusEffectsManager, UnitsManager, FactoriesManager> {
    VFXInstance* Make(SceneObject* parent = nullptr) { return assets.GetAsset(sparks, parent).GetResult(); }
    size_t CountRoots() const { return application->scenes->GetActive().GetRoots().size(); }

    AssetsManager& assets = Get<AssetsManager>();
    AddressableInstantiateContract<VFXInstance> sparks{"effects/sparks"};
};

TEST_F(AssetsTest, InstancesThatAreHandedBackAreUsedAgain) {
    SceneObject& wall = SceneObject::Create("Wall");
    VFXInstance *first = Make(), *second = Make();
    EXPECT_NE(first, second);
    first->Release();
    // The second release of first must not put it into the pool twice. Of the two that wait, the
    // one handed back earlier is used first, so Make(&wall) gives first.
    first->Release();
    second->Release();
    EXPECT_FALSE(first->GetObject().IsActive());
    EXPECT_EQ(Make(&wall), first);
    EXPECT_EQ(first->GetObject().GetParent(), &wall);
    EXPECT_TRUE(first->GetObject().IsActive());
    // Destroyed while it waits in the pool, so the next request has to pass over it and make a new
    // instance.
    second->GetObject().DestroyNow();
    VFXInstance* third = Make();
    EXPECT_NE(third, second);

    // Revoked: what waits goes at once, what is in use when it is handed back.
    third->Release();
    // A Ref turns false once its object is destroyed, so it can still be tested after the frame in
    // which that happens.
    const Ref<VFXInstance> waiting = third, used = first;
    assets.EnqueueContract(sparks);
    // Queuing the same contract twice must do no harm when the queue is revoked.
    assets.EnqueueContract(sparks);
    assets.RevokeQueuedContracts();
    application->Frame();
    EXPECT_FALSE(waiting);
    ASSERT_TRUE(used);
    used->Release();
    application->Frame();
    EXPECT_FALSE(used);
    EXPECT_TRUE(Make());
}

TEST_F(AssetsTest, RevokingFreesWhatNobodyElseHasLoaded) {
    const VFXInstance* original = assets.PreloadAsset(sparks).GetResult();
    ASSERT_TRUE(original);
    EXPECT_FALSE(original->GetObject().GetScene()) << "it is the template, not an instance";
    assets.RevokeAsset(sparks);
    EXPECT_FALSE(Content::IsLoaded("effects/sparks"));
    EXPECT_TRUE(Make());

    // This makes the test a second holder of the asset, so the revoke gives up the manager's hold
    // and the asset stays loaded.
    Content::Load<SceneObject>("effects/sparks");
    assets.RevokeAsset(sparks);
    EXPECT_TRUE(Content::IsLoaded("effects/sparks"));
}

TEST_F(AssetsTest, AMissingAssetFailsAnInstanceButNotAPreload) {
    ExpectError("Failed to load addressable asset: effects/nothing");
    const AddressableInstantiateContract<SceneObject> missing("effects/nothing");
    // A preload answers a missing asset with null and leaves the log empty, so the error found
    // below comes from GetAsset.
    EXPECT_EQ(assets.PreloadAsset(missing).GetResult(), nullptr);
    EXPECT_EQ(log, "");
    EXPECT_THROW(assets.GetAsset(missing).GetResult(), FormatError);
    EXPECT_THAT(log, HasSubstr("Failed to load addressable asset: effects/nothing"));
}

TEST_F(AssetsTest, CopiesOfAnObjectArePooledAndGoWithTheirContract) {
    SceneObject& source = SceneObject::Create("Source");
    // This contract yields components that go back with Release() and are then reused. The next
    // one yields bare objects, which the test doesn't hand back.
    const ObjectInstantiateContract<SceneObjectInstance> pooled(source.AddComponent<SceneObjectInstance>());
    const ObjectInstantiateContract<SceneObject> plain(source);
    SceneObjectInstance *first = assets.GetAsset(pooled).GetResult(), *second = assets.GetAsset(pooled).GetResult();
    first->Release();
    EXPECT_EQ(assets.GetAsset(pooled).GetResult(), first);
    first->Release();
    EXPECT_TRUE(assets.GetAsset(plain).GetResult());

    assets.EnqueueContract(pooled);
    assets.EnqueueContract(plain);
    assets.RevokeQueuedContracts();
    application->Frame();
    EXPECT_EQ(plain.ObjectsCount(), 0);
    // Of the two pooled copies, first was waiting and is gone, while second is in use and still
    // counts: 2 becomes 1 here, and 0 after its release.
    EXPECT_EQ(pooled.ObjectsCount(), 1);
    second->Release();
    application->Frame();
    EXPECT_EQ(pooled.ObjectsCount(), 0);
}

using ContainerTest = SceneTest;

TEST_F(ContainerTest, NothingIsMadeForOneThatGoesDuringTheLoad) {
    SceneObject& fountain = Place(R"({
        "components": [ { "type": "Fountain",
            "_sparks": { "_assetReference": "effects/sparks", "_assetContainer": "#Basin" } } ],
        "children": [ { "name": "Basin" } ] })");
    // With loads that take frames, the fountain is gone before the load ends, and so is its child
    // Basin, the container for the instance. The task then has to end as cancelled and not hang.
    application->content->framesForEachLoad = 2;
    const auto sparks = Get<AssetsManager>().GetAsset(fountain.GetComponent<Fountain>()->_sparks);
    fountain.Destroy();
    Pass(0.1);
    EXPECT_TRUE(sparks.IsDone());
    EXPECT_THROW(sparks.GetResult(), Cancelled);
}

TEST_F(AssetsTest, AThousandEffectsLeaveNoObjectBehind) {
    VFXFactory& effects = Get<FactoriesManager>().GetFactory<VFXFactory>();
    effects.PreloadVfx("Sparks");
    size_t most = 0;
    for (int i = 0; i < 1000; ++i) {
        const VFXInstance* effect = effects.SpawnVFX("Sparks", {i, 0, 0}, 2).GetResult();
        EXPECT_EQ(effect->GetTransform().GetPosition(), glm::vec3(i, 0, 0));
        EXPECT_EQ(effect->GetTransform().GetLocalScale(), glm::vec3(2));
        Pass(0.1);
        // By now 21 effects have been spawned over 2.1 seconds, so the pool has reached its
        // working size. The 979 that follow may add no root object.
        if (i == 20) most = CountRoots();
    }
    EXPECT_EQ(CountRoots(), most);
    EXPECT_LE(most, 10u);
    // An unknown effect name gives null, not an exception.
    EXPECT_EQ(effects.SpawnVFX("Fireworks", {}).GetResult(), nullptr);
}

TEST_F(AssetsTest, FactoriesPrepareInstancesBeforeTheyBegin) {
    PileFactory factory;
    // The factory is made by hand, so it gets what it needs through Inject(). The factories
    // manager doesn't know it, which is why GetFactory throws at the end.
    application->container->Inject(factory);
    const Task<VFXInstance*> spawned = factory.SpawnPile(nullptr), failed = factory.SpawnPile(nullptr, true);
    EXPECT_FALSE(spawned.IsDone());
    EXPECT_THROW(failed.GetResult(), std::runtime_error);
    application->Frame();
    VFXInstance* pile = spawned.GetResult();
    EXPECT_EQ(pile->GetTransform().GetPosition(), glm::vec3(1, 0, 3));
    EXPECT_EQ(pile->GetObject().GetParent(), nullptr);
    EXPECT_TRUE(pile->GetObject().IsActive());
    const Task<VFXInstance*> again = factory.SpawnPile(&pile->GetObject());
    application->Frame();
    EXPECT_EQ(application->scenes->GetActive().GetRoots().size(), 2u);  // the failed one was handed back and used
    EXPECT_THROW(Get<FactoriesManager>().GetFactory<PileFactory>(), std::runtime_error);
}

TEST_F(AssetsTest, StatusEffectsComeBackFresh) {
    const auto config =
        Authored<StatusEffectsConfig>(R"({ "entries": { "Slow": { "ParametersTag": { "DurationAttribute": 3 } } } })");
    const auto factory = Authored<StatusEffectsFactory>(R"({ "_statusEffects": { "Slow": {} } })");
    // The child container registers its own StatusEffectsManager, so the factory sees this test's
    // configuration and not that of the game.
    Container container(&*application->container);
    container.Register<StatusEffectsManager>().With(*config);
    container.Inject(*factory);

    const int slow = UID::Hash("Slow");
    EXPECT_EQ(factory->GetStatusEffect(UID::Hash("Fast"), 1), nullptr);
    const auto first = factory->GetStatusEffect(slow, 1), second = factory->GetStatusEffect(slow, 1);
    auto& values = dynamic_cast<IAttributable&>(*first);
    EXPECT_EQ((values.GetAttribute<ParametersTag, DurationAttribute>()->Value()), 3);
    values.GetAttribute<ParametersTag, DurationAttribute>()->SetValue(9);
    values.GetAttribute<DynamicsTag, StacksAmountAttribute>()->SetValue(5);
    factory->ReleaseStatusEffect(first);
    factory->ReleaseStatusEffect(second);
    // first comes back twice but may be lent only once: the three calls below give first, second
    // and then a different one.
    factory->ReleaseStatusEffect(first);
    EXPECT_EQ(factory->GetStatusEffect(slow, 1), first);
    EXPECT_EQ(factory->GetStatusEffect(slow, 1), second);
    EXPECT_NE(factory->GetStatusEffect(slow, 1), first);
    // values still refers to first, which has been lent again: the 9 is back to the configured 3,
    // and the 5 stacks are back to 0.
    EXPECT_EQ((values.GetAttribute<ParametersTag, DurationAttribute>()->Value()), 3);
    EXPECT_EQ((values.GetAttribute<DynamicsTag, StacksAmountAttribute>()->Value()), 0);
}

}  // namespace game
