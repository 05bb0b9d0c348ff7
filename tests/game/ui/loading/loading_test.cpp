/*
 * Drives changes of scenes frame by frame and checks which scenes remain, how long the loading
 * screen covers them and where a failed change leads. The fixture describes three sets of scenes
 * in JSON, hands them to the loading manager and starts the services around it; the tests then
 * pass time and read scene names, the log or the bar. One test plays the whole game instead and
 * compares objects and heap use over many changes. Another loads a hand-made scene whose
 * components note their startup and release in one shared list.
 */
#include <gmock/gmock.h>
#include <malloc.h>

#include "engine/base/register.h"
#include "engine/content/content.h"
#include "engine/scene/scenes.h"
#include "engine/tasks/waits.h"
#include "engine/ui/image.h"
#include "game/core/formulas/attribute_formula_manager.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/startup/scene_scope.h"
#include "game/tokens/tokens_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/framework/ui_manager.h"
#include "game/ui/loading/loading_manager.h"
#include "game/ui/loading/loading_screen.h"
#include "game/ui/loading/scene_loading.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

// Counts the object, its components and everything below it: an object with two components and one
// bare child gives 1 + 2 + 1 = 4.
size_t CountObjects(const SceneObject& object) {
    size_t count = 1 + object.GetComponents().size();
    for (const auto& child : object.GetChildren()) count += CountObjects(*child);
    return count;
}
size_t CountAll(const Scenes& scenes) {
    size_t count = 0;
    for (const auto& scene : scenes.GetAll())
        for (const auto& root : scene->GetRoots()) count += CountObjects(*root);
    return count;
}

// Every Engine writes here in the order of the calls. The list outlives a single test, so a test
// empties it before it relies on it.
std::vector<std::string> told;
// The name of the object decides how the startup goes: "broken" fails with an ordinary error,
// "cancelled" with Cancelled, and the others need a frame before they run.
class Engine : public BootableInstance {
    REFLECTED(Engine, BootableInstance)
public:
    Task<> Startup() override {
        told.push_back("start " + GetObject().GetName());
        if (GetObject().GetName() == "broken") throw std::runtime_error("no fuel");
        if (GetObject().GetName() == "cancelled") throw Cancelled();
        // The wait leaves room for the next engine to start too early. It would then write its
        // "start" before this one's "runs".
        co_await NextFrame();
        told.push_back("runs " + GetObject().GetName());
    }
    void Release() override { told.push_back("stop " + GetObject().GetName()); }
};
REGISTER(Engine)

}  // namespace

// Effects stand in for scenes: they are small.
struct LoadingTest : GameTest {
    // The config gets bare pointers, so the shared pointers below have to keep the sets alive. As
    // members they are ready before this body runs, though they are declared after it.
    LoadingTest() {
        config->_basicsLoadingData = basics.get();
        config->_metaLoadingData = menu.get();
        config->_gameplayLoadingData = duel.get();
        Add<DataManager>();
        Add<AssetsManager>();
        Add<UiManager>();
        Add<AttributeFormulaManager>();
        Add<GameManager>();
        Add<DatabaseManager>();
        Add<TokensManager>();
        Add<ItemsManager>();
        Add<InventoriesManager>();
        Add<TutorialManager>();
        Add<LoadingManager>(*config);
        Add<SceneLoading>();
        Start();
        loading = &Get<LoadingManager>();
    }

    // Puts the entries between the brackets of a list, so one string can hold several of them,
    // separated by commas, as the menu does.
    static std::shared_ptr<LoadingData> Set(const std::string& scenes) {
        return Authored<LoadingData>(R"({ "_loadingParameters": [)" + scenes + "] }");
    }
    // Keeps the order of the scenes, which ElementsAre compares too.
    std::vector<std::string> GetScenes() const {
        std::vector<std::string> names;
        for (const auto& scene : application->scenes->GetAll()) names.push_back(scene->GetName());
        return names;
    }
    bool IsCovered() { return Get<UiManager>().ContainsUiElement<LoadingScreen>(); }

    // An entry marked _isUnloadable stays when another set comes: after a change from the menu to
    // the duel Muzzle flash is still there, while Confetti, which lacks the mark, is gone.
    std::shared_ptr<LoadingData> basics = Set(R"({ "_assetReference": "scenes/basics", "_isUnloadable": true })");
    std::shared_ptr<LoadingData> menu = Set(R"({ "_assetReference": "effects/confetti", "_isActive": true },
                                               { "_assetReference": "effects/muzzle_flash", "_isUnloadable": true })");
    std::shared_ptr<LoadingData> duel = Set(R"({ "_assetReference": "effects/explosion", "_isActive": true })");
    std::shared_ptr<LoadingConfig> config = Make<LoadingConfig>();
    LoadingManager* loading = nullptr;
};

TEST_F(LoadingTest, ANewPlayerBeginsWithADuelBehindTheLoadingScreen) {
    Pass(0.2);
    EXPECT_TRUE(IsCovered());
    EXPECT_THAT(GetScenes(), ElementsAre("Kept", "Basics", "Explosion"));
    EXPECT_EQ(application->scenes->GetActive().GetName(), "Explosion");
    // Loading must not depend on the game's clock. With the clock stopped it is still busy after
    // 0.2 + 2.7 = 2.9 seconds and done after 3.2.
    application->clock->SetTimeScale(0);
    Pass(2.7);
    EXPECT_FALSE(loading->IsInitialized());
    Pass(0.3);
    EXPECT_TRUE(loading->IsInitialized());
    EXPECT_FALSE(IsCovered());

    // The finished tutorial decides what comes first: after the restart the game opens with the
    // menu's active scene and not with the duel.
    Get<TutorialManager>().CompleteTutorialSequence(Constants::GameTutorialSequenceId);
    Restart();
    Pass(0.2);
    EXPECT_EQ(application->scenes->GetActive().GetName(), "Confetti");
}

TEST_F(LoadingTest, ASetThatCantBeLoadedLeadsToTheMenuAndTheNextChangeWaits) {
    ExpectError("effects/nowhere");
    // Lets the first loading end, which takes a little more than three seconds, so that it doesn't
    // mix with the changes below.
    Pass(4);
    const auto broken = Make<LoadingData>();
    ReadAuthored(R"({ "_loadingParameters": [ { "_assetReference": "effects/sparks" },
                                              { "_assetReference": "effects/nowhere" } ] })",
                 *broken);
    // Both changes are asked for at once. The second has to wait until the first is over,
    // including its way back to the menu.
    const Task<> first = loading->Load(broken.get(), 1), second = loading->Load(duel.get(), 1);
    Pass(1);
    EXPECT_THAT(log, HasSubstr("there is no content \"effects/nowhere\""));
    // Sparks stands before the missing entry, yet it isn't left behind: a set that fails is
    // replaced by the menu as a whole.
    EXPECT_THAT(GetScenes(), ElementsAre("Kept", "Basics", "Confetti", "Muzzle flash"));
    // The equipment that the menu waits for never gets ready here, so the first change ends only
    // after that wait has timed out.
    Pass(8);
    EXPECT_TRUE(first.IsDone());
    EXPECT_THAT(log, HasSubstr("Menu character equipment is not ready after timeout"));
    EXPECT_FALSE(second.IsDone());
    Pass(1.2);
    EXPECT_TRUE(second.IsDone());
    EXPECT_THAT(GetScenes(), ElementsAre("Kept", "Basics", "Muzzle flash", "Explosion"));
    EXPECT_FALSE(IsCovered());
}

TEST_F(LoadingTest, TheBarFillsAnewWithEachChange) {
    Pass(4);
    // A new player starts in the duel, so each of these changes leads to a set other than the
    // current one.
    for (LoadingData* const set : {menu.get(), duel.get(), menu.get()}) {
        const Task<> change = loading->Load(set, 1.5f);
        // Looks the screen up at every call, because it is gone between the changes. The right
        // anchor of the fill is the share of the bar: 0 is empty, 1 is full.
        const auto getFill = [this] {
            const SceneObject& screen = Get<UiManager>().GetUiElement<LoadingScreen>()->GetObject();
            return screen.FindBelow("Fill")->GetComponent<Image>()->GetRect().GetAnchorMax().x;
        };
        EXPECT_EQ(getFill(), 0);
        Pass(0.6);
        EXPECT_NEAR(getFill(), 0.5, 0.1);
        Pass(0.7);
        EXPECT_EQ(getFill(), 1);
        // Long enough for the menu's wait for equipment to time out.
        Pass(10);
        EXPECT_FALSE(IsCovered());
    }
}

// The whole game, as it is played.
TEST_F(GameTest, FiftyChangesBetweenMenuAndDuelLeaveNothingBehind) {
    AddAll();
    Start();
    LoadingManager& loading = Get<LoadingManager>();
    // Gives a change at most 200 frames of 0.1, or 20 seconds of the game, so one that never ends
    // fails the test and doesn't hang it. The extra second lets late work finish before anything
    // is counted.
    const auto change = [&](LoadingData* set) {
        const Task<> change = loading.Load(set, 0);
        for (int frame = 0; frame < 200 && !change.IsDone(); ++frame) application->Frame(0.1);
        EXPECT_TRUE(change.IsDone());
        Pass(1, 0.1);
    };
    Pass(5, 0.1);
    // The log belongs to the test, and grows with every change.
    const auto countBytes = [&] { return mallinfo2().uordblks - log.capacity(); };
    size_t objects = 0, memory = 0;
    for (int i = 0; i < 25; ++i) {
        change(loading.GameplayLoadingData());
        change(loading.MetaLoadingData());
        // Five rounds, or ten changes, warm the game up. The other 20 rounds make 40 changes,
        // which must not add to these numbers.
        if (i == 4) {  // pools are full
            objects = CountAll(*application->scenes);
            memory = countBytes();
        }
    }
    EXPECT_THAT(log, Not(HasSubstr("[Loading]")));
    EXPECT_EQ(CountAll(*application->scenes), objects);
    // Objects have to match exactly, but the heap may differ by 100,000 bytes. Over 40 changes
    // that still reveals a loss of more than 2,500 bytes per change.
    EXPECT_NEAR(double(countBytes()), double(memory), 100'000);
}

TEST_F(LoadingTest, WhatRunsASceneStartsInOrderAndIsReleasedWithIt) {
    ExpectError("no fuel");
    Pass(4);
    told.clear();
    SceneObject scene;
    std::string bootables;
    for (const char* name : {"broken", "cancelled", "camera", "duel"})
        SceneObject::Create(name, &scene).AddComponent<Engine>();
    auto& scope = scene.AddComponent<SceneScope>();
    std::vector<Ref<IBootable>> engines;
    for (const auto& child : scene.GetChildren()) engines.emplace_back(child->GetComponent<Engine>());
    // The list is filled through reflection, as a loaded scene would have it. The copy works on
    // addresses, so engines must have the same type as the field.
    const Field& field = *SceneScope::type.FindField("_bootableInstances");
    field.type->copy(&engines, field.In(&scope));

    Scene& loaded = application->scenes->Load(scene);
    Pass(0.1);
    application->scenes->Unload(loaded);
    // Neither an error nor a cancelled startup stops the engines after it, and both are still
    // released. Camera runs before duel starts, so startups follow one another, and the release
    // keeps the same order.
    EXPECT_THAT(told, ElementsAre("start broken", "start cancelled", "start camera", "runs camera", "start duel",
                                  "runs duel", "stop broken", "stop cancelled", "stop camera", "stop duel"));
}

TEST_F(LoadingTest, TheCurtainFallsUntilTheMenuIsThere) {
    Pass(4);
    Get<SceneLoading>().LoadMetaScene();
    EXPECT_THAT(log, testing::HasSubstr("SceneLoading Constructed"));
    // Covers the change itself and the menu's wait for equipment. The game began in the duel, so
    // an active Confetti proves that the menu has come.
    Pass(12);
    EXPECT_EQ(application->scenes->GetActive().GetName(), "Confetti");
}

}  // namespace game
