/*
 * Tests dropped loot from its spawning to its collection or disappearance. The factory makes an
 * item instance with a separate model; giving it a receiver, or moving the collector near it,
 * starts a flight that ends in a grant and a return to the pool. Trade loot flies along an arc,
 * and decorative loot shrinks away when nobody takes it. Several tests use pieces again from the
 * pool to see that nothing remains from their last use.
 */
#include "engine/physics/rigidbody.h"
#include "game/core/ids/constants.h"
#include "game/figures/loot/item_instance_controllers.h"
#include "game/figures/loot/loot_factory.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/rewards/rewards.h"
#include "tests/game/samples/framework/scene_test.h"

namespace game {
namespace {

constexpr int32_t Coins = Constants::SoftCurrencyId;

struct LootTest : SceneTest {
    // Runs frames for as long as the spawn takes, so one that never finishes hangs the test.
    ItemInstance& Await(Task<ItemInstance*> spawn) {
        while (!spawn.IsDone()) application->Frame(0.02);
        return *spawn.GetResult();
    }
    static const SceneObject& GetModel(const ItemInstance& loot) {
        return loot.GetValue<VariablesTag, SceneObjectInstanceAttribute>()->GetObject();
    }
    void SendToCollector(ItemInstance& loot) {
        loot.SetValue<VariablesTag, ItemsReceiverAttribute>(collector.GetComponent<IItemsReceiver>());
    }
    int32_t CountCollected() const { return collector.GetComponent<IItemsContainer>()->GetItemAmount(Coins); }

    LootFactory& factory = Get<FactoriesManager>().GetFactory<LootFactory>();
    // The top of the ground lies at y = -1 + 0.5 = -0.5, so loot spawned at the origin falls a
    // little before it rests.
    SceneObject& ground =
        Place(R"({ "components": [ { "type": "BoxCollider", "center": [0, -1, 0], "size": [99, 1, 99] } ] })");
    SceneObject& collector = Place(R"({ "layer": 8, "position": [10, 0, 0], "components": [
        { "type": "SphereCollider" }, { "type": "MonoItemsContainer" },
        { "type": "ItemsReceiver", "_itemsContainer": "#", "_itemsFilter": { "type": "EmptyItemsFilter" },
          "ParametersTag": { "TransformAttribute": "#" } } ] })");
};

TEST_F(LootTest, AnItemLiesWhereItIsPutWithItsOwnModelOrInABag) {
    SceneObject& shelf = SceneObject::Create("Shelf");
    shelf.GetTransform().SetPosition({0, 0, 9});
    // The position is in world space: the shelf at z = 9 doesn't shift it.
    const ItemInstance& coin = Await(factory.SpawnLoot(Coins, 3, {1, 0, 2}, Euler(0, 90, 0), &shelf));
    EXPECT_EQ(coin.GetObject().GetParent(), &shelf);
    EXPECT_TRUE(IsNear(GetModel(coin).GetTransform().GetPosition(), {1, 0, 2}, 0.02f));
    EXPECT_TRUE(IsNear(GetModel(coin).GetTransform().GetForward(), WorldRight));
    EXPECT_EQ(GetModel(coin).GetName(), "Coin");

    const ItemInstance& cups = Await(factory.SpawnDecorativeLoot(Constants::TrophiesCurrencyId, {}, NoRotation));
    EXPECT_EQ(cups.GetObject().GetParent(), nullptr);
    EXPECT_EQ(GetModel(cups).GetName(), "Bag");
    EXPECT_EQ((cups.GetValue<VariablesTag, ItemAttribute>()), Constants::TrophiesCurrencyId);
    EXPECT_THROW(Await(factory.SpawnDecorativeLoot(12345, {}, NoRotation)), std::invalid_argument);
}

TEST_F(LootTest, LootFliesToWhoComesNearAndIsGrantedAndReleasedOnce) {
    for (const int32_t total : {5, 10}) {  // The second piece comes from the pool.
        // Moved out of reach first, or the reused piece would fly off before it is seen to rest.
        collector.GetTransform().SetPosition({10, 0, 0});
        ItemInstance& loot = Await(factory.SpawnLoot(Coins, 5, vec3(0), NoRotation));
        const SceneObject& model = GetModel(loot);
        int releases = 0;
        const Subscription counting = loot.OnReleased.Subscribe([&](IAssetInstance&) { ++releases; });
        Pass(1);
        EXPECT_TRUE(IsNear(loot.GetTransform().GetPosition(), {0, -0.28f, 0}, 0.05f)) << "it falls and waits";

        collector.GetTransform().SetPosition({3, 0, 0});
        Pass(1);
        // The loot has already been collected; asking again for the reward and the release must
        // change neither count. The long wait lets a late repetition show itself.
        loot.GetComponent<ItemInstanceController>()->ReceiveReward();
        loot.Release();
        Pass(31, 0.1);
        EXPECT_EQ(CountCollected(), total);
        EXPECT_EQ(releases, 1);
        EXPECT_FALSE(model.IsActiveSelf() || model.GetParent());
    }
}

TEST_F(LootTest, LootThatNobodyTakesShrinksAwayAndIsWholeWhenItIsUsedAgain) {
    for (int life = 0; life < 2; ++life) {
        const ItemInstance& loot = Await(factory.SpawnDecorativeLoot(Coins, vec3(0), NoRotation));
        const Transform& model = GetModel(loot).GetTransform();
        Pass(loot.ReleaseTime() - 0.7, 0.02);
        EXPECT_NEAR(model.GetScale().y, 1, 1e-3f);
        float lastSize = 1;
        for (int frame = 0; frame < 50 && !loot.isPooled; ++frame) {
            // Read before the frame, because the frame that returns the loot to the pool may also
            // restore its size.
            lastSize = model.GetScale().y;
            application->Frame(0.02);
        }
        EXPECT_TRUE(loot.isPooled);
        EXPECT_LT(lastSize, 0.1f);
    }
}

TEST_F(LootTest, TheHomingFlightSpeedsUpFromItsFirstFrame) {
    ItemInstance& loot = Await(factory.SpawnLoot(Coins, 1, vec3(0), NoRotation));
    // Gravity is kept out of the measurement, and the fall during spawning is undone.
    loot.GetComponent<Rigidbody>()->SetKinematic(true);
    loot.GetTransform().SetPosition(vec3(0));
    SendToCollector(loot);
    application->Frame(0.02);
    // Speed starts at 4 and is already raised in the first frame by the factor 1 + 4 * 0.02: 4 *
    // 1.08 * 0.02 = 0.0864 along x.
    EXPECT_TRUE(IsNear(loot.GetTransform().GetPosition(), {4 * (1 + 4 * 0.02f) * 0.02f, 0, 0}, 1e-5f));
}

TEST_F(LootTest, TradeLootArcsToItsReceiverUnlessItIsReleasedOnTheWay) {
    ItemInstance& loot = Await(factory.SpawnTradeLoot(Coins, 4, vec3(0), NoRotation));
    const auto& controller = *loot.GetComponent<TradebleInstanceController>();
    EXPECT_TRUE(IsNear(controller.GetPathFly(vec3(0), {10, 0, 0})[1], {2.5f, 1, 0}));
    // Index 1 is a quarter of the way and index 2 the middle. A vertical path gets no arc: its
    // middle is simply half of 4.
    EXPECT_TRUE(IsNear(controller.GetPathFly(vec3(0), {0, 4, 0})[2], {0, 2, 0}));
    SendToCollector(loot);
    Pass(0.3, 0.01);
    EXPECT_TRUE(IsNear(loot.GetTransform().GetPosition(), {5, 1.5f, 0}, 0.3f));
    Pass(0.35);
    EXPECT_EQ(CountCollected(), 4);

    SendToCollector(Await(factory.SpawnTradeLoot(Coins, 4, vec3(0), NoRotation)));
    Pass(0.3);
    // Released on the way, it must not be granted later, and the piece spawned next must not fly
    // until it gets a receiver itself.
    loot.Release();
    ItemInstance& again = Await(factory.SpawnTradeLoot(Coins, 4, vec3(0), NoRotation));
    Pass(1);
    EXPECT_EQ(CountCollected(), 4);
    SendToCollector(again);
    Pass(1);
    EXPECT_EQ(CountCollected(), 8) << "it flies from the pool to the receiver that it had before";
}

TEST_F(LootTest, ARewardThatIsNoItemGoesToThePlayer) {
    const int32_t before = Get<InventoriesManager>().GetItemAmount(Coins);
    const auto bundle = Make<ComplexReward>(std::vector<std::shared_ptr<IReward>>{Make<ItemReward>(Coins, 7)});
    // The bundle appears one unit from the collector, which still gets nothing: the coins go to
    // the player's inventory.
    Await(factory.SpawnLoot(bundle, {9, 0, 0}, NoRotation));
    Pass(1);
    EXPECT_EQ(Get<InventoriesManager>().GetItemAmount(Coins), before + 7);
    EXPECT_EQ(CountCollected(), 0);
}

TEST_F(LootTest, AReceiverOrASceneThatEndsInMidFlightLeavesNothingBehind) {
    SendToCollector(Await(factory.SpawnTradeLoot(Coins, 1, vec3(0), NoRotation)));
    SendToCollector(Await(factory.SpawnLoot(Coins, 1, vec3(0), NoRotation)));
    Pass(0.1);
    // The receiver goes while both pieces are in the air. CountCollected can't be used after this,
    // as it reads the collector.
    collector.DestroyNow();
    Pass(31, 0.1);
    EXPECT_TRUE(FindActive<ItemInstance>().empty());

    Await(factory.SpawnLoot(Coins, 1, vec3(0), NoRotation));
    Scenes::Current().Unload(Scenes::Current().GetActive());
    Pass(0.1);
    // Inactive objects are included, so pooled instances must have gone with the scene too; the
    // factory still has to spawn afterwards.
    EXPECT_TRUE(Scenes::Current().FindComponents<SceneObjectInstance>(Inactive::Include).empty());
    EXPECT_TRUE(GetModel(Await(factory.SpawnLoot(Coins, 1, vec3(0), NoRotation))).IsActive());
}

}  // namespace
}  // namespace game
