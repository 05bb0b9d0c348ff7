/*
 * Measures a round trip of one effect through the AssetsManager. A first get and release before
 * the loop keeps the initial load out of the time, and each iteration releases what it took, so
 * effects don't pile up.
 */
#include <benchmark/benchmark.h>

#include "engine/application.h"
#include "engine/content/content_folder.h"
#include "game/presentation/effects/vfx_instance.h"
#include "game/services/assets/assets_manager.h"

namespace game {

// Taking an effect from its pool and handing it back.
void pool_spawn(benchmark::State& state) {
    Application application{{.data = {}, .content = GetContentFolder()}};
    AssetsManager assets;
    const AddressableInstantiateContract<VFXInstance> sparks("effects/sparks");
    assets.GetAsset(sparks).GetResult()->Release();
    for (auto _ : state) {
        assets.EnqueueContract(sparks);
        assets.GetAsset(sparks).GetResult()->Release();
    }
}
BENCHMARK(pool_spawn);

}  // namespace game
