/*
 * Times saving and loading a large inventory as JSON. MakeInventory builds the same 4,200 items
 * each time, each with three traits of different classes behind pointers to their base, so both
 * directions have to deal with the concrete type as well as the fields. The fields are reached
 * through the Describe functions, which pair each key in the text with a member.
 */
#include <benchmark/benchmark.h>

#include "engine/base/map.h"
#include "engine/base/register.h"
#include "engine/base/serializer.h"

namespace {

using namespace engine;

class SavedTrait : public Object {
    REFLECTED(SavedTrait, Object)
};

class SavedAmountTrait : public SavedTrait {
    REFLECTED(SavedAmountTrait, SavedTrait)
    static void Describe(Fields<SavedAmountTrait>& fields) {
        fields("_value", &SavedAmountTrait::value)("_minValue", &SavedAmountTrait::min)("_maxValue",
                                                                                        &SavedAmountTrait::max);
    }

public:
    float value = 0, min = 0, max = 100;
};

class SavedNameTrait : public SavedTrait {
    REFLECTED(SavedNameTrait, SavedTrait)
    static void Describe(Fields<SavedNameTrait>& fields) { fields("_value", &SavedNameTrait::value); }

public:
    std::string value;
};

class SavedItem : public Object {
    REFLECTED(SavedItem, Object)
    static void Describe(Fields<SavedItem>& fields) {
        fields("_id", &SavedItem::id)("_isNew", &SavedItem::isNew)("_traits", &SavedItem::traits);
    }

public:
    int id = 0;
    bool isNew = false;
    std::vector<std::shared_ptr<SavedTrait>> traits;
};

class SavedInventory : public Object {
    REFLECTED(SavedInventory, Object)
    static void Describe(Fields<SavedInventory>& fields) { fields("_items", &SavedInventory::items); }

public:
    Map<int, std::shared_ptr<SavedItem>> items;
};

REGISTER(SavedTrait)
REGISTER(SavedAmountTrait)
REGISTER(SavedNameTrait)
REGISTER(SavedItem)
REGISTER(SavedInventory)

std::shared_ptr<SavedInventory> MakeInventory() {
    auto inventory = Make<SavedInventory>();
    for (int i = 0; i < 4200; ++i) {
        auto item = Make<SavedItem>();
        // The ids are distinct and sparse, from 0 to 33,251,881, which still fits an int.
        item->id = i * 7919;
        auto amount = Make<SavedAmountTrait>();
        // Six values in seven are no whole numbers, such as 1 / 7 = 0.142857, so numbers with many
        // digits are written and parsed.
        amount->value = static_cast<float>(i) / 7;
        auto name = Make<SavedNameTrait>();
        name->value = "A plank of old wood " + std::to_string(i);
        // The last trait is of the base class and has no fields of its own.
        item->traits = {amount, name, Make<SavedTrait>()};
        inventory->items.Add(item->id, item);
    }
    return inventory;
}

void json_save_1mb(benchmark::State& state) {
    const auto inventory = MakeInventory();
    size_t size = 0;
    for (auto _ : state) size = ToJson(*inventory).size();
    // The inventory doesn't change, so each pass writes the same size, and the last one times the
    // number of passes gives the total.
    state.SetBytesProcessed(state.iterations() * size);
    state.counters["size"] = static_cast<double>(size);
}
BENCHMARK(json_save_1mb)->Unit(benchmark::kMillisecond);

void json_load_1mb(benchmark::State& state) {
    // The text is made before the loop, so saving isn't part of the time.
    const std::string text = ToJson(*MakeInventory());
    // The loaded inventory is a temporary, so releasing it is timed too.
    for (auto _ : state) benchmark::DoNotOptimize(FromJson<std::shared_ptr<SavedInventory>>(text));
    state.SetBytesProcessed(state.iterations() * text.size());
}
BENCHMARK(json_load_1mb)->Unit(benchmark::kMillisecond);

}  // namespace
