/*
 * Describes the controller's authored data and prepares it for playing. AfterRead replaces state
 * names by indices and condition texts by parsed comparisons, so the animator doesn't have to
 * search or parse in each frame. It clears the derived lists first and can therefore run again on
 * the same data.
 */
#include "engine/animation/animator_controller.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/base/strings.h"

namespace engine {

REGISTER(AnimatorBehaviour)

REGISTER(AnimatorController)
void AnimatorController::Describe(Fields<AnimatorController>& fields) { FIELDS(parameters, layers); }
void AnimatorLayer::Describe(Fields<AnimatorLayer>& fields) { FIELDS(name, weight, below, states, transitions); }
void AnimatorState::Describe(Fields<AnimatorState>& fields) { FIELDS(name, animation, speed, speedBy, behaviours); }
void AnimatorTransition::Describe(Fields<AnimatorTransition>& fields) { FIELDS(from, to, when, after, seconds); }

namespace {

AnimatorCondition ReadCondition(std::string_view text) {
    const size_t sign = text.find_first_of("<>=");
    // "Aim" becomes Aim '!' 0 and is met by anything but 0, "!Aim" becomes Aim '=' 0, and "Speed >
    // 0.1" keeps its sign and number.
    if (sign == text.npos) {
        if (text.starts_with('!')) return {std::string(Trim(text.substr(1))), '=', 0};
        return {std::string(Trim(text)), '!', 0};
    }
    const std::string_view parameter = Trim(text.substr(0, sign));
    const auto value = ParseNumber(text.substr(sign + 1));
    if (!value || parameter.empty()) throw std::runtime_error("\"" + std::string(text) + "\" is no condition");
    return {std::string(parameter), text[sign], static_cast<float>(*value)};
}

}  // namespace

void AnimatorController::AfterRead() {
    for (AnimatorLayer& layer : layers) {
        // The animator enters state 0 of each layer without asking whether it exists.
        if (layer.states.empty()) throw std::runtime_error("layer \"" + layer.name + "\" has no states");
        const auto find = [&](std::string_view name) {
            const auto state = std::ranges::find(layer.states, name, &AnimatorState::name);
            if (state == layer.states.end())
                throw std::runtime_error("layer \"" + layer.name + "\" has no state \"" + std::string(name) + "\"");
            return int(state - layer.states.begin());
        };
        for (AnimatorTransition& transition : layer.transitions) {
            transition.toState = find(transition.to);
            transition.fromStates.clear();
            for (std::string_view names = transition.from; !names.empty();) {
                // The last name has no comma, so its end is the end of the text. "Jump, Land"
                // gives "Jump", then " Land", which is trimmed.
                const size_t comma = std::min(names.find(','), names.size());
                transition.fromStates.push_back(find(Trim(names.substr(0, comma))));
                names.remove_prefix(std::min(comma + 1, names.size()));
            }
            transition.conditions.clear();
            for (const std::string& text : transition.when) transition.conditions.push_back(ReadCondition(text));
        }
    }
}

}  // namespace engine
