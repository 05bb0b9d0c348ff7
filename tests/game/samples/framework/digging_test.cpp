// These tests play the sample `digging`. They put its digger where they need him.
#include <numbers>

#include "engine/base/files.h"
#include "engine/content/content.h"
#include "engine/navigation/nav_mesh_agent.h"
#include "engine/scene/scenes.h"
#include "game/combat/combat_attributes.h"
#include "game/combat/unit_attributes.h"
#include "game/figures/effects.h"
#include "game/figures/loot/item_instance.h"
#include "game/items/inventories/inventory.h"
#include "game/items/inventories/local_containers.h"
#include "game/samples/framework/interplay/discovery_space.h"
#include "game/samples/framework/shapes/interactive_shape_controller.h"
#include "game/samples/framework/shapes/interactive_shapes_manager.h"
#include "game/samples/framework/shapes/shape_attributes.h"
#include "game/samples/framework/unit.h"
#include "game/samples/show_sample.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

// Ids are hashes of the item names in the sample's content.
constexpr int32_t Gold = UID::Hash("DiggingGold"), Crystal = UID::Hash("DiggingCrystal");
// A digger standing here neither absorbs nor pays, so tests send him here to end either.
constexpr vec3 BareGround{0, 0, -9};

class DiggingTest : public GameTest {
protected:
    DiggingTest() { Open(); }

    // The sample needs some frames to appear, so this waits for the player, for 600 frames at
    // most. His agent is switched off because it would steer him away from where the tests put
    // him.
    void Open() {
        ShowSample("samples/digging");
        for (int frame = 0; frame < 600 && !application->scenes->FindObject("Digging/Player"); ++frame)
            application->Frame();
        Find<NavMeshAgent>("Digging/Player").SetEnabled(false);
        Pass(0.1);
    }
    void Reopen() {
        Restart();
        Open();
    }

    // Finds inactive objects too. The helpers built on it search anew at each call, since Reopen
    // replaces the scene, and a reference from before it must not be used afterwards.
    template <class T>
    T& Find(std::string_view path) {
        return *Ref<T>(Ref<SceneObject>(application->scenes->FindObject(path, Inactive::Include))->GetComponent<T>());
    }
    Unit& Digger() { return Find<Unit>("Digging/Player"); }
    ShapeAbsorptionController& Absorber() { return Find<ShapeAbsorptionController>("Digging/Player"); }
    InteractiveShapeController& Shape(std::string_view name = "Gold dust") {
        return Find<InteractiveShapeController>(name);
    }
    // Puts the digger there in one jump and then lets the game run, so the time is spent at the
    // new place.
    void Stand(const vec3& position, double seconds) {
        Digger().GetTransform().SetPosition(position);
        Pass(seconds);
    }
    void StandOn(const Component& thing, double seconds) { Stand(thing.GetTransform().GetPosition(), seconds); }

    // The digger crosses the whole shape in lanes.
    void Sweep() {
        // Lanes are 0.8 apart with a step of 0.5 for each frame. Every lane starts 1 before the
        // edge of the box.
        const Bounds box = Shape().Bounds();
        for (float x = box.min.x; x <= box.max.x; x += 0.8f)
            for (float z = box.min.z - 1; z <= box.max.z; z += 0.5f) Stand({x, 0, z}, 1.0 / 60);
    }
    // The shape reports its share through an event, so this runs one frame to get it. The game
    // moves on by that frame. A result of -1 means that no report came.
    float Share(std::string_view name = "Gold dust") {
        float share = -1;
        const Subscription report =
            Shape(name).OnShapeAbsorptionRelatedValue.Subscribe([&](float value) { share = value; });
        application->Frame();
        return share;
    }
    bool IsAbsorbing() { return HasAnyEffect<AbsorptionEffectAttribute>(Digger()); }

    Inventory& Backpack() { return Find<Inventory>("Player/Backpack"); }
    // Gold on its way to the forge is in neither place and is missing here, as is gold paid to
    // other zones.
    int32_t CountGold() { return Backpack().GetItemAmount(Gold) + PaidToForge(); }
    // Another digger, who shares the backpack.
    Unit& AddDigger(const vec3& position) {
        SceneObject& digger = SceneObject::Instantiate(Content::Load<SceneObject>("samples/digging/digger"));
        digger.GetComponent<NavMeshAgent>()->SetEnabled(false);
        digger.GetTransform().SetPosition(position);
        return *digger.GetComponent<Unit>();
    }
    DiscoverySpace& Forge() { return Find<DiscoverySpace>("Forge"); }  // It costs 10 gold, paid in steps of 4.
    int32_t PaidToForge() { return Find<Inventory>("Forge").GetItemAmount(Gold); }
    // The list gets each amount that leaves the backpack.
    void Carry(int32_t itemId, int32_t amount) {
        // A second call replaces the subscription of the first, so no amount is listed twice. The
        // list itself is not emptied, and the subscription belongs to the backpack of the current
        // scene.
        Backpack().AddItem(itemId, amount, "test");
        _onRemoved = Backpack().OnItemRemoved.Subscribe(
            [this](int32_t, int32_t, int32_t removed, const PlacementInfo&) { payments.push_back(removed); });
    }

    std::vector<int32_t> payments;

private:
    Subscription _onRemoved;
};

TEST_F(DiggingTest, AHalfAbsorbedShapeCanBeFinishedAfterARestartAndStaysComplete) {
    StandOn(Shape(), 0.2);
    const float share = Share();
    EXPECT_GT(share, 0.1f);
    Reopen();
    // The absorbed share comes back from the save, within a small tolerance.
    EXPECT_NEAR(Share(), share, 0.002f);

    int completions = 0;
    const Subscription onAll = Shape().OnAllShapeAbsorbed.Subscribe([&] { ++completions; });
    Sweep();
    // The sweep goes on over the finished shape, yet completion is told once.
    EXPECT_EQ(completions, 1);
    Reopen();
    EXPECT_TRUE(Shape().IsComplete());
    EXPECT_EQ(Share(), 1);
}

TEST_F(DiggingTest, APileYieldsItsGoldOnceHoweverTheGameEnds) {
    const auto pauseAndKill = [&] {
        application->OnPause.Raise(true);
        KillAndRestart();
        Open();
    };
    const auto kill = [&] {
        KillAndRestart();
        Open();
    };
    const std::function<void()> endings[] = {pauseAndKill, kill, [&] { Reopen(); }};
    float share = 0;
    for (const auto& end : endings) {
        SCOPED_TRACE(&end - endings);
        // The distance of `end` from the start of the array is its index, 0 to 2. It names the
        // round in failures and shifts the digger, so that each round absorbs at another spot.
        Stand(Shape().GetTransform().GetPosition() + vec3(0, 0, &end - endings), 0.5);
        // Taken in the first round, which ends with a pause and so is saved. The plain kill in the
        // second may lose what came later, but never this much.
        if (&end == endings) share = Share();
        end();
        EXPECT_GE(Share(), share - 0.002f) << "a paused game keeps what was absorbed";
    }
    Sweep();
    Stand(BareGround, 1);
    EXPECT_EQ(CountGold(), 20) << "the backpack is full";
    Reopen();
    StandOn(Forge(), 4);
    // The pile holds 30 and the backpack 20. The forge takes 10, which makes room for the last 10,
    // so 20 + 10 are counted and nothing was yielded twice.
    EXPECT_EQ(CountGold(), 30);
}

TEST_F(DiggingTest, EachUnitAbsorbsWhateverTheOthersDo) {
    const auto countEffects = [](const Unit& unit, int& count) {
        return unit.OnAttributeAdded.Subscribe([&count](const Type& tag, Attribute& attribute) {
            count += IsEffect<AbsorptionEffectAttribute>(tag, attribute);
        });
    };
    Unit& idle = AddDigger(BareGround);
    Unit& weak = AddDigger(Shape().GetTransform().GetPosition());
    // Level 0 is too weak for the pile: this one stands on it all the time and still gets no
    // effect.
    weak.SetValue<CharacteristicsTag, AbsorptionLevelAttribute>(0);
    int effects = 0, others = 0;
    const Subscription counting = countEffects(Digger(), effects), first = countEffects(idle, others),
                       second = countEffects(weak, others);
    // Walks over the pile for 60 frames. The effect must be added once and then kept, not added
    // again in each frame.
    for (int frame = 0; frame < 60; ++frame) Stand({-2, 0, -5.5f + 0.08f * frame}, 1.0 / 60);
    EXPECT_EQ(effects, 1);
    EXPECT_EQ(others, 0);

    for (int frame = 0; frame < 12; ++frame) Stand({2, 0, -5 + 0.2f * frame}, 1.0 / 60);
    EXPECT_TRUE(IsAbsorbing());
    // The effect has to follow the unit that left, although another unit is still inside the
    // shape.
    Stand(BareGround, 1.2);
    EXPECT_FALSE(IsAbsorbing()) << "the weak one still stands on the pile";
}

TEST_F(DiggingTest, TheFileHoldsAlphaFirstAndOneOfTheWrongSizeGivesAFreshShape) {
    StandOn(Shape(), 0.1);
    // Asked for before the restart, which writes the file and takes the shape away.
    const std::filesystem::path file = Shape().SaveFilePath();
    Restart();
    EXPECT_EQ(file.filename(), "GoldDust.database");
    const std::string bytes = ReadFile(file);
    // Row 25 and column 25 of a 50 by 50 grid with 4 bytes for each cell: (25 * 50 + 25) * 4 =
    // 5100.
    constexpr size_t Side = 50, Middle = (Side / 2 * Side + Side / 2) * 4;
    ASSERT_EQ(bytes.size(), Side * Side * 4);
    // A plain char may be signed, and then a value above 127 would compare as negative without the
    // cast.
    EXPECT_GT(static_cast<uint8_t>(bytes[Middle]), 200);
    EXPECT_LT(static_cast<uint8_t>(bytes[Middle + 1]), 20);

    // Drops one cell, which leaves 9996 of 10000 bytes. The shape must start from 0 and not read
    // shifted cells.
    ReplaceFile(file, bytes.substr(4));
    Open();
    EXPECT_EQ(Share(), 0);
    Shape().ClearSaveData();
    EXPECT_FALSE(std::filesystem::exists(file));
}

TEST_F(DiggingTest, TheCutoutPulsesTwiceAndEndsTransparent) {
    const Material& cutout = *Shape().GetObject().GetComponentsInChildren<Renderer>().back()->GetMaterial();
    Shape().ShowCutout();
    // Sampled every pi / 4 seconds: the highest alpha, 0.35, alternates with 0 twice, and the last
    // sample shows that no third pulse follows.
    for (const float alpha : {0.35f, 0.f, 0.35f, 0.f, 0.f}) {
        Pass(std::numbers::pi / 4);
        EXPECT_NEAR(cutout.GetColor("_Color").a, alpha, 0.02f);
    }
}

TEST_F(DiggingTest, TheAbsorptionEffectEndsWhenTheUnitLeaves) {
    StandOn(Shape(), 0.1);
    EXPECT_TRUE(IsAbsorbing());
    Stand(BareGround, 0.6);
    EXPECT_FALSE(IsAbsorbing());
}

TEST_F(DiggingTest, AWeakUnitIsSlowedAndNeitherAbsorbsNorDigs) {
    const auto& speed = *Digger().GetAttribute<CharacteristicsTag, MovementSpeedAttribute>();
    const float fullSpeed = speed.MaxValue();
    StandOn(Shape("Crystals"), 0.1);
    // The extra parentheses keep the comma between the template arguments from splitting the
    // macro's arguments.
    EXPECT_LT((Digger().GetValue<VariablesTag, SpeedMultiplierAttribute>()), 0.05f);
    EXPECT_LT(speed.MaxValue(), fullSpeed / 4);
    EXPECT_EQ(Share("Crystals"), 0);
    EXPECT_FALSE(Shape("Crystals").CheckDig(Absorber()));

    Stand(BareGround, 0.1);
    // The full speed must return exactly, and a second visit must slow him again.
    EXPECT_EQ(speed.MaxValue(), fullSpeed);
    StandOn(Shape("Crystals"), 0.1);
    EXPECT_LT(speed.MaxValue(), fullSpeed / 4);
    // The level rises while he stands on the crystals, and the slowing must end without his
    // leaving the shape.
    Digger().SetValue<CharacteristicsTag, AbsorptionLevelAttribute>(2);
    Pass(0.1);
    EXPECT_EQ(speed.MaxValue(), fullSpeed);
}

TEST_F(DiggingTest, AUnitDigsHalfASecondAfterItStopsAndOnlyOnceInOnePlace) {
    StandOn(Shape(), 0.1);
    // The move mark starts the half second anew. After 0.4 seconds he has stood for 0.5 in all but
    // not long enough since the move, and 0.2 later he digs. From then on CheckDig refuses this
    // place.
    Digger().AddAttribute<EffectsTag, MoveEffectAttribute>();  // Its handler removes the mark, as it has no direction.
    Pass(0.4);
    EXPECT_EQ(log.find("Dig amount: "), log.npos);
    EXPECT_TRUE(Shape().CheckDig(Absorber()));
    Pass(0.2);
    EXPECT_NE(log.find("Dig amount: "), log.npos);
    EXPECT_FALSE(Shape().CheckDig(Absorber()));
}

TEST_F(DiggingTest, AZoneIsPaidInStepsAndARestAndStaysUnlocked) {
    Carry(Gold, 15);
    EXPECT_FALSE(Find<DiscoverySpace>("Tower").IsAvailable());
    StandOn(Forge(), 2);
    // The price of 10 goes out as two full steps and the rest. 5 of the 15 gold stay in the
    // backpack.
    EXPECT_EQ(payments, (std::vector{4, 4, 2}));
    EXPECT_TRUE(Forge().IsActive());
    EXPECT_TRUE(Find<DiscoverySpace>("Tower").IsAvailable());

    Reopen();
    StandOn(Forge(), 1);
    // The zone was paid before the restart and must not charge again. The digger's absorption
    // level of 2 is kept as well.
    EXPECT_EQ(Backpack().GetItemAmount(Gold), 5);
    EXPECT_EQ((Digger().GetValue<CharacteristicsTag, AbsorptionLevelAttribute>()), 2);
}

TEST_F(DiggingTest, LeavingAZoneStopsThePaymentWithoutItsRest) {
    Carry(Gold, 15);
    StandOn(Forge(), 0.1);
    Stand(BareGround, 2);
    // One step has left the backpack by 0.1 seconds. Leaving stops the others, so the zone stays
    // locked.
    EXPECT_EQ(payments, std::vector{4});
    EXPECT_FALSE(Forge().IsActive());
}

TEST_F(DiggingTest, APaymentInFlightArrivesOnceHoweverItsFlightEnds) {
    const auto pause = [&] { application->OnPause.Raise(true); };
    // Destroys the flying loot at once, so the payment can't arrive by landing.
    const auto loseLoot = [&] { Find<ItemInstance>("Trade loot").GetObject().DestroyNow(); };
    const auto pauseAndKill = [&] {
        pause();
        KillAndRestart();
        Open();
    };
    const auto endScene = [&] {
        // Unloads the scene while the game still runs, and restarts only after that.
        application->scenes->Unload(*Forge().GetObject().GetScene());
        Reopen();
    };
    const std::function<void()> endings[] = {loseLoot, pause, pauseAndKill, endScene, [&] { Reopen(); }};
    for (const auto& end : endings) {
        SCOPED_TRACE(&end - endings);
        // Each round starts with an empty forge, so the 1 gold found at the end belongs to this
        // round.
        Find<Inventory>("Forge").RemoveAllItems();
        Backpack().AddItem(Gold, 1, "test");
        StandOn(Forge(), 0.2);
        // Proves that the coin is in the air, in neither inventory. Otherwise the ending would not
        // interrupt anything.
        ASSERT_EQ(Backpack().GetItemAmount(Gold) + PaidToForge(), 0);
        end();
        Stand(BareGround, 1);
        EXPECT_EQ(PaidToForge(), 1);
        EXPECT_EQ(Backpack().GetItemAmount(Gold), 0);
    }
}

TEST_F(DiggingTest, EnteringAgainAndAgainNeverPaysMoreThanThePrice) {
    Carry(Gold, 20);
    for (int entry = 0; entry < 3; ++entry) {
        StandOn(Forge(), 0.05);
        Stand(BareGround, 0.05);
    }
    StandOn(Forge(), 3);
    // The amounts add up to the price of 10. They fit a step of a third of what is still owed at
    // each entry, rounded up: 10 gives 4, 6 gives 2, 4 gives 2, and the last 2 go one by one.
    EXPECT_EQ(payments, (std::vector{4, 2, 2, 1, 1}));
    EXPECT_TRUE(Forge().IsActive());
}

TEST_F(DiggingTest, AReusedZoneTakesEachItemOfAComplexPriceUpToItsOwnAmount) {
    Carry(Gold, 14);
    Carry(Crystal, 6);
    StandOn(Forge(), 2);
    // He has to leave first, so that stepping on the zone again starts a new payment.
    Stand(BareGround, 0.1);
    // The forge has already taken 10 gold, which must not count towards the new price. The void
    // part costs nothing and must not hold up the crystals behind it. 4 - 2 gold and 6 - 5
    // crystals are left.
    Forge().Reuse(Make<ComplexPrice>(std::vector<std::shared_ptr<IPrice>>{Make<ItemPrice>(Gold, 2), Make<VoidPrice>(),
                                                                          Make<ItemPrice>(Crystal, 5)}));
    EXPECT_FALSE(Forge().IsActive());
    StandOn(Forge(), 2);
    EXPECT_TRUE(Forge().IsActive());
    EXPECT_EQ(Backpack().GetItemAmount(Gold), 2);
    EXPECT_EQ(Backpack().GetItemAmount(Crystal), 1);
}

TEST_F(DiggingTest, TheWellAsksForOneMoreAfterEachUnlocking) {
    const auto& well = Find<DiscoverySpace>("Well");
    Carry(Gold, 10);
    // The unlockings cost 1, 2 and 3 gold, which takes 10 down to 9, 7 and 4. The time away lets
    // the well ask again.
    for (const int32_t left : {9, 7, 4}) {
        StandOn(well, 2);
        EXPECT_TRUE(well.IsActive());
        EXPECT_EQ(Backpack().GetItemAmount(Gold), left);
        Stand(BareGround, 3);
    }
}

TEST_F(DiggingTest, TenMinutesOfThreeDiggersNeitherLoseNorMakeGold) {
    Unit* const diggers[] = {&Digger(), &AddDigger(BareGround), &AddDigger(BareGround)};
    diggers[2]->SetValue<CharacteristicsTag, AbsorptionLevelAttribute>(0);
    int32_t paidToWell = 0;
    // The well asks for gold again and again, so what it receives is summed as it arrives and not
    // read from its stock at the end.
    const Subscription paying = Find<MonoItemsContainer>("Well").OnItemAdded.Subscribe(
        [&](int32_t, int32_t, int32_t amount, const PlacementInfo&) { paidToWell += amount; });
    // 2400 steps of 0.25 seconds are 600 seconds. The three follow the same winding path, shifted
    // against each other, over pile and zones.
    for (int step = 0; step < 2400; ++step) {
        for (int i = 0; i < 3; ++i) {
            const auto turn = static_cast<float>(0.13 * step + 2 * i);
            diggers[i]->GetTransform().SetPosition({4 * std::sin(turn), 0, 2 + 9 * std::sin(0.37f * turn)});
        }
        Pass(0.25, 1.0 / 30);
    }
    // All leave at once so that no new payment starts, and 5 seconds let gold in flight arrive
    // before it is counted.
    for (Unit* digger : diggers) digger->GetTransform().SetPosition(BareGround);
    Pass(5);
    EXPECT_TRUE(Shape().IsComplete());
    EXPECT_EQ(CountGold() + Find<Inventory>("Tower").GetItemAmount(Gold) + paidToWell, 30);
}

TEST_F(DiggingTest, AFullBackpackTakesTheRestOfTheYieldWhenThereIsRoom) {
    Carry(Gold, 18);
    Sweep();
    // There was room for 2 more of the pile's 30, so 28 have to wait. Once the forge has taken 10,
    // as many flow in and the backpack is full again.
    EXPECT_EQ(Backpack().GetItemsAmount(), 20);
    StandOn(Forge(), 2);
    EXPECT_TRUE(Forge().IsActive());
    EXPECT_EQ(Backpack().GetItemsAmount(), 20);
}

}  // namespace
}  // namespace game
