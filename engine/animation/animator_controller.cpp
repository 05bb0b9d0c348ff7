#include "engine/animation/animator_controller.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "engine/base/register.h"

namespace engine {

REGISTER(AnimatorBehaviour)

REGISTER(AnimatorController)
void AnimatorController::Describe(Fields<AnimatorController>& fields) {
    fields("parameters", &AnimatorController::parameters)("layers", &AnimatorController::layers);
}
void AnimatorLayer::Describe(Fields<AnimatorLayer>& fields) {
    fields("name", &AnimatorLayer::name)("weight", &AnimatorLayer::weight)("below", &AnimatorLayer::below);
    fields("states", &AnimatorLayer::states)("transitions", &AnimatorLayer::transitions);
}
void AnimatorState::Describe(Fields<AnimatorState>& fields) {
    fields("name", &AnimatorState::name)("animation", &AnimatorState::animation)("speed", &AnimatorState::speed);
    fields("behaviours", &AnimatorState::behaviours);
}
void AnimatorTransition::Describe(Fields<AnimatorTransition>& fields) {
    fields("from", &AnimatorTransition::from)("to", &AnimatorTransition::to)("when", &AnimatorTransition::when);
    fields("after", &AnimatorTransition::after)("seconds", &AnimatorTransition::seconds);
}

namespace {

AnimatorCondition ReadCondition(std::string_view text) {
    const auto trim = [](std::string_view part) {
        const size_t first = part.find_first_not_of(' ');
        return first == part.npos ? std::string_view() : part.substr(first, part.find_last_not_of(' ') - first + 1);
    };
    const size_t sign = text.find_first_of("<>=");
    if (sign == text.npos) {
        if (text.starts_with('!')) return {std::string(trim(text.substr(1))), '=', 0};
        return {std::string(trim(text)), '!', 0};
    }
    const std::string_view number = trim(text.substr(sign + 1));
    AnimatorCondition condition{std::string(trim(text.substr(0, sign))), text[sign], 0};
    const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), condition.value);
    if (error != std::errc() || end != number.data() + number.size() || condition.parameter.empty())
        throw std::runtime_error("\"" + std::string(text) + "\" is no condition");
    return condition;
}

}  // namespace

void AnimatorController::AfterRead() {
    for (AnimatorLayer& layer : layers) {
        if (layer.states.empty()) throw std::runtime_error("layer \"" + layer.name + "\" has no states");
        const auto check = [&](const std::string& state) {
            const bool isThere =
                std::any_of(layer.states.begin(), layer.states.end(), [&](auto& other) { return other.name == state; });
            if (!isThere) throw std::runtime_error("layer \"" + layer.name + "\" has no state \"" + state + "\"");
        };
        for (AnimatorTransition& transition : layer.transitions) {
            check(transition.to);
            if (!transition.from.empty()) check(transition.from);
            transition.conditions.clear();
            for (const std::string& text : transition.when) transition.conditions.push_back(ReadCondition(text));
        }
    }
}

}  // namespace engine
