#include <benchmark/benchmark.h>

#include "engine/application.h"
#include "engine/physics/collider.h"
#include "engine/scene/container.h"
#include "engine/scene/scene_object.h"
#include "game/opponents/bot_safe_zone_scanner.h"
#include "tests/game/duel/idle_controller.h"

namespace game::Legacy {
namespace {

// One look at the opponent's side, 9,216 rays, and where it tells him to run.
void BotScan(benchmark::State& state) {
    const Application application{{}};
    IdleController controller(*application.container);
    const GameManager& gameManager = controller;
    auto& scanner = SceneObject::Create("Scanner").AddComponent<BotSafeZoneScanner>();
    scanner.SetMapBounds({-12, 12}, {0, 3}, 195, 8);
    const auto addBox = [](int layer, const vec3& center, const vec3& size) {
        SceneObject& object = SceneObject::Create("Box");
        object.SetLayer(layer);
        object.AddComponent<BoxCollider>().SetBox(center, size);
    };
    for (int i = 0; i < 12; ++i)
        addBox(6, {-11 + 2 * i, 0.5f + 0.2f * static_cast<float>(i % 6), 198}, {1.5f, 1.5f, 0.3f});
    for (int i = 0; i < 16; ++i)
        addBox(7, {0.1f * static_cast<float>(i % 4), 0.2f * static_cast<float>(i / 2), 200}, {0.2f, 0.2f, 0.2f});

    for (auto _ : state) {
        gameManager.OnPhaseChanged.Raise(GamePhase::PlayerHiding);
        gameManager.OnPhaseChanged.Raise(GamePhase::PlayerShooting);
        const std::vector<Segment> segments = scanner.GetSafeSegments(0, 1, 0);
        benchmark::DoNotOptimize(segments.empty() ? -1 : BotSafeZoneScanner::GetBestDirection(segments, 0));
    }
}
BENCHMARK(BotScan)->Name("bot_scan");

}  // namespace
}  // namespace game::Legacy
