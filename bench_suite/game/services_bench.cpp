// The save store and the event bus.
#include <benchmark/benchmark.h>

#include "engine/application.h"
#include "engine/base/register.h"
#include "game/services/events/events_manager.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_config.h"
#include "game/services/saves/database_manager.h"
#include "game/shop/store/store_events.h"

namespace game {

class SavedItem : public Object {
    REFLECTED(SavedItem, Object)
    static void Describe(Fields<SavedItem>& fields) {
        // These strings name the fields in the saved text, apart from the C++ names, so a member
        // can be renamed without changing the text.
        fields("_id", &SavedItem::id)("_name", &SavedItem::name)("_amount", &SavedItem::amount);
    }

public:
    int id = 0;
    std::string name;
    float amount = 0;
};
REGISTER(SavedItem)

class SavedItems : public Object {
    REFLECTED(SavedItems, Object)
    static void Describe(Fields<SavedItems>& fields) { fields("_items", &SavedItems::items); }

public:
    std::vector<std::shared_ptr<SavedItem>> items;
};
REGISTER(SavedItems)

// Its text has 10 KB.
static std::shared_ptr<SavedItems> MakeRecord() {
    auto record = Make<SavedItems>();
    // The record is written out again before each item, and the loop ends with the first item that
    // brings the text to 10,000 characters or more. That is slow, so the benchmarks call this
    // before their loops.
    for (int i = 0; ToJson(*record).size() < 10'000; ++i) {
        auto item = Make<SavedItem>();
        item->id = 1'000'000'007 * i;
        item->name = "Item " + std::to_string(i);
        item->amount = i * 0.3f;
        record->items.push_back(std::move(item));
    }
    return record;
}

// A store in a folder that takes no time to sync.
struct SavesBench {
    // Declared before the application, so the files are removed only after the application has
    // gone.
    struct Folder {
        ~Folder() { std::filesystem::remove_all(path); }
        const std::filesystem::path path = "/dev/shm/parapet_bench";
    } folder;
    Application application{{.data = folder.path, .content = {}}};
    DatabaseConfig config;

    // Both services must be registered before the container is built, and the manager is fetched
    // from the built container. The reference belongs to the bench and is valid only while the
    // bench lives. Call it once for each bench.
    DatabaseManager& Start() {
        application.container->Register<GameManager>();
        application.container->Register<DatabaseManager>().With(config);
        application.container->Build();
        return application.container->Get<DatabaseManager>();
    }
};

static void save_queue(benchmark::State& state) {
    SavesBench bench;
    DatabaseManager& saves = bench.Start();
    const auto record = MakeRecord();
    // Record 12 is among these twenty, so the timed call queues a key that was queued before. The
    // loop itself doesn't flush.
    for (int i = 0; i < 20; ++i) saves.ProvideByQueue("record_" + std::to_string(i), record);
    for (auto _ : state) saves.ProvideByQueue("record_12", record);
}
BENCHMARK(save_queue);

static void save_flush_20(benchmark::State& state) {
    SavesBench bench;
    DatabaseManager& saves = bench.Start();
    const auto record = MakeRecord();
    for (auto _ : state) {
        // One iteration queues about 200 KB of text under twenty keys. Making the keys is part of
        // the time.
        for (int i = 0; i < 20; ++i) saves.ProvideByQueue("record_" + std::to_string(i), record);
        // Flushing inside the loop makes each iteration pay for its own writes, instead of leaving
        // them for a later one.
        saves.FlushPendingWrites();
    }
}
BENCHMARK(save_flush_20)->Unit(benchmark::kMillisecond);

static void event_fire(benchmark::State& state) {
    EventsManager events;
    int count = 0;
    // Declared after the bus and the counter, so the handlers are unsubscribed while both still
    // exist.
    Subscriptions subscriptions;
    for (int i = 0; i < 5; ++i)
        subscriptions.Add(events.Subscribe<PurchaseCompleteEvent>(
            [&](const PurchaseCompleteEvent& event) { count += event.Complete; }));
    // The event carries true, which counts as 1, so five handlers called once each add 5 to the
    // count.
    for (auto _ : state) events.Fire(PurchaseCompleteEvent{true});
    benchmark::DoNotOptimize(count);
}
BENCHMARK(event_fire);

}  // namespace game
