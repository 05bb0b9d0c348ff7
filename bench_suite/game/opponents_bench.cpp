/*
 * Measures how the opponent reads his side of the field and decides where to go. Both benchmarks
 * stand on the same Side, which starts an application, copies the scanner out of the duel scene
 * and places boxes for it to look at. A scan is started by raising two phase changes, after which
 * the scanner can be asked for segments. BotScan repeats the scan itself, while BotReason scans
 * once and then times a new mind that works with that result.
 */
#include <benchmark/benchmark.h>

#include "engine/application.h"
#include "engine/content/content.h"
#include "engine/content/content_folder.h"
#include "engine/physics/collider.h"
#include "engine/scene/container.h"
#include "engine/scene/scene_object.h"
#include "game/duel/opponents/bot_movement.h"
#include "game/duel/opponents/r_bot.h"
#include "game/duel/opponents/scanners/bot_safe_zone_scanner.h"
#include "game/services/installer.h"
#include "game/startup/game_scope.h"
#include "game/ui/loading/loading_manager.h"
#include "tests/game/duel/idle_controller.h"
#include "tests/temporary_folder.h"

namespace game::Legacy {
namespace {

// The opponent's side with a dozen covers of different heights, and a body behind them.
struct Side {
    // The members depend on each other in this order: the application needs the folder's path, the
    // controller needs the container, and the scanner is made from content.
    const TemporaryFolder folder;
    const Application application{{.data = folder.path, .content = GetContentFolder()}};
    IdleController controller{*application.container};
    const GameManager& gameManager = controller;
    BotSafeZoneScanner& scanner;

    Side() : scanner(AddScanner()) {
        scanner.SetMapBounds({-12, 12}, {0, 3}, 195, 8);
        // The centres run from -11 to 11 in steps of 2, and boxes 1.5 wide leave gaps of 0.5.
        // Heights repeat after six: box 7 stands at x = 3, y = 0.7.
        for (int i = 0; i < 12; ++i)
            AddBox(6, {-11 + 2 * i, 0.5f + 0.2f * static_cast<float>(i % 6), 198}, {1.5f, 1.5f, 0.3f});
        // The integer division puts two boxes on each level: box 5 is at x = 0.1, y = 0.4. Levels
        // 0.2 apart with boxes 0.2 high make a body without gaps.
        for (int i = 0; i < 16; ++i)
            AddBox(7, {0.1f * static_cast<float>(i % 4), 0.2f * static_cast<float>(i / 2), 200}, {0.2f, 0.2f, 0.2f});
    }
    static BotSafeZoneScanner& AddScanner() {
        const SceneObject& scanners = *Content::Load<SceneObject>("scenes/duel").FindBelow("Scanners");
        return *SceneObject::Instantiate(scanners).GetComponent<BotSafeZoneScanner>();
    }
    static void AddBox(int layer, const vec3& center, const vec3& size) {
        SceneObject& object = SceneObject::Create("Box");
        object.SetLayer(layer);
        object.AddComponent<BoxCollider>().SetBox(center, size);
    }
    // The scanner isn't called directly. Hiding is raised before shooting in each scan, so a
    // repeated scan also sees the phase change.
    void Scan() const {
        gameManager.OnPhaseChanged.Raise(GamePhase::PlayerHiding);
        gameManager.OnPhaseChanged.Raise(GamePhase::PlayerShooting);
    }
};

// One look at the opponent's side, 9,216 rays, and where it tells him to run.
void BotScan(benchmark::State& state) {
    const Side side;
    for (auto _ : state) {
        side.Scan();
        const std::vector<Segment> segments = side.scanner.GetSafeSegments(0, 1, 0);
        // An empty list has no best direction, so -1 stands in for it.
        benchmark::DoNotOptimize(segments.empty() ? -1 : BotSafeZoneScanner::GetBestDirection(segments, 0));
    }
}
BENCHMARK(BotScan)->Name("bot_scan");

// The dearest step of a duel: he looks for a place in all of his side.
void BotReason(benchmark::State& state) {
    const Side side;
    for (const Installer* installer : Content::Load<GameScope>("game_scope").GetInstallers()) {
        // The order of the installers matters: those ahead of this one are installed, while it and
        // the later ones are left out.
        if (installer->GetService() == &TypeOf<LoadingManager>()) break;  // scenes are loaded from there on
        installer->Install(*side.application.container);
    }
    // Done once, outside the loop, so the rays aren't part of the time.
    side.Scan();
    SceneObject& bot = SceneObject::Create("Bot");
    bot.SetActive(false);
    auto& movement = bot.AddComponent<BotMovement>();
    for (auto _ : state) {
        // A new mind in each iteration keeps the last decision from shortening the next one.
        RBot mind(bot.GetTransform(), movement, side.scanner);
        mind.SetInfo({.Visible = VisibleLevel::FullyVisible, .TimeToPlayerCanShot = -1, .Risky = 100});
        // Only the time to the player's shot differs from the first info, -1 against 2, so the
        // mind is given a change to react to.
        mind.SetInfo({.Visible = VisibleLevel::FullyVisible, .TimeToPlayerCanShot = 2, .Risky = 100});
    }
}
BENCHMARK(BotReason)->Name("bot_reason");

}  // namespace
}  // namespace game::Legacy
