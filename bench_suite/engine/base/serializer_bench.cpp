/*
 * Measures how long it takes to turn a large graph of objects into JSON and to read it back. An
 * inventory maps ids to items, and an item holds its traits through pointers to their base class,
 * so their real types show only at run time. Both benchmarks build the same inventory before the
 * timed loop and report the bytes processed beside the time.
 */
#include <benchmark/benchmark.h>

#include "engine/base/map.h"
#include "engine/base/register.h"
#include "engine/base/serializer.h"

namespace {

using namespace engine;

// Serves as the base of the other traits, and also as a trait without fields of its own.
class Trait : public Object {
    REFLECTED(Trait, Object)
};

class AmountTrait : public Trait {
    REFLECTED(AmountTrait, Trait)
    static void Describe(Fields<AmountTrait>& fields) {
        fields("_value", &AmountTrait::value)("_minValue", &AmountTrait::min)("_maxValue", &AmountTrait::max);
    }

public:
    float value = 0, min = 0, max = 100;
};

class NameTrait : public Trait {
    REFLECTED(NameTrait, Trait)
    static void Describe(Fields<NameTrait>& fields) { fields("_value", &NameTrait::value); }

public:
    std::string value;
};

class Item : public Object {
    REFLECTED(Item, Object)
    static void Describe(Fields<Item>& fields) {
        fields("_id", &Item::id)("_isNew", &Item::isNew)("_traits", &Item::traits);
    }

public:
    int id = 0;
    bool isNew = false;
    std::vector<std::shared_ptr<Trait>> traits;
};

class Inventory : public Object {
    REFLECTED(Inventory, Object)
    static void Describe(Fields<Inventory>& fields) { fields("_items", &Inventory::items); }

public:
    Map<int, std::shared_ptr<Item>> items;
};

REGISTER(Trait)
REGISTER(AmountTrait)
REGISTER(NameTrait)
REGISTER(Item)
REGISTER(Inventory)

std::shared_ptr<Inventory> MakeInventory() {
    auto inventory = Make<Inventory>();
    for (int i = 0; i < 4200; ++i) {
        auto item = Make<Item>();
        // The ids are unique and far apart: 0, 7919, 15838 and so on up to 33251881, which still
        // fits an int.
        item->id = i * 7919;
        auto amount = Make<AmountTrait>();
        // Dividing by 7 gives mostly long fractions, such as 0.142857, so writing and reading
        // numbers costs what it does for uneven values.
        amount->value = static_cast<float>(i) / 7;
        auto name = Make<NameTrait>();
        name->value = "A plank of old wood " + std::to_string(i);
        item->traits = {amount, name, Make<Trait>()};
        inventory->items.Add(item->id, item);
    }
    return inventory;
}

void json_save_1mb(benchmark::State& state) {
    const auto inventory = MakeInventory();
    size_t size = 0;
    // The inventory doesn't change, so the size from the last iteration holds for each of them.
    for (auto _ : state) size = ToJson(*inventory).size();
    state.SetBytesProcessed(state.iterations() * size);
    state.counters["size"] = static_cast<double>(size);
}
BENCHMARK(json_save_1mb)->Unit(benchmark::kMillisecond);

void json_load_1mb(benchmark::State& state) {
    const std::string text = ToJson(*MakeInventory());
    // The loaded inventory is destroyed within the iteration, so the time includes freeing it.
    for (auto _ : state) benchmark::DoNotOptimize(FromJson<std::shared_ptr<Inventory>>(text));
    state.SetBytesProcessed(state.iterations() * text.size());
}
BENCHMARK(json_load_1mb)->Unit(benchmark::kMillisecond);

}  // namespace
