// Reading and writing through the data model.
#include <benchmark/benchmark.h>

#include "engine/base/register.h"
#include "game/core/attributes/attributable.h"
#include "game/core/attributes/numeric_attributes.h"
#include "game/core/attributes/tags.h"

namespace game {

// N has no effect on behaviour. It only makes each instance a type of its own.
template <int N>
class OtherAttribute : public Attribute {
    REFLECTED_TEMPLATE(OtherAttribute, Attribute)
};

static void attribute_get(benchmark::State& state) {
    AttributableContainer store;
    store.AddAttribute<StaticsTag, Attribute>();
    store.AddAttribute<DynamicsTag, Attribute>();
    // The fold expands to seven calls, for N from 0 to 6. With the attributes before and after it
    // the store holds ten, and the wanted one is added last, behind seven with the same tag.
    [&]<int... N>(std::integer_sequence<int, N...>) {
        (store.AddAttribute<CharacteristicsTag, OtherAttribute<N>>(), ...);
    }(std::make_integer_sequence<int, 7>());
    store.AddAttribute<CharacteristicsTag, FloatAttribute>();
    for (auto _ : state) benchmark::DoNotOptimize(store.GetAttribute<CharacteristicsTag, FloatAttribute>());
}
BENCHMARK(attribute_get);

static void attribute_set_notify(benchmark::State& state) {
    FloatAttribute health;
    float shown = 0;
    // The subscription has to be kept in a variable for as long as the listener should be called.
    const Subscription subscription = health.OnValueChanged.Subscribe([&](float value) { shown += value; });
    float value = 0;
    // Flips between 1 and 0, so each call is a real change and the listener has something to hear.
    for (auto _ : state) health.SetValue(value = 1 - value);
    benchmark::DoNotOptimize(shown);
}
BENCHMARK(attribute_set_notify);

static void formula_value_raw(benchmark::State& state) {
    const FormulaValue value(25);
    for (auto _ : state) benchmark::DoNotOptimize(value.Value());
}
BENCHMARK(formula_value_raw)->Name("formula_value/raw");

static void formula_value_formula(benchmark::State& state) {
    AttributeFormulaObject formula{Formula("base * (1 + growth)")};
    FormulaValue value;
    // Gives 25 * (1 + 0.1) = 27.5. The five nodes are the two variables, the constant and the two
    // operators.
    value.SetFormula(formula, {{"base", 25}, {"growth", 0.1f}});
    for (auto _ : state) benchmark::DoNotOptimize(value.Value());
}
BENCHMARK(formula_value_formula)->Name("formula_value/5_nodes");

}  // namespace game
