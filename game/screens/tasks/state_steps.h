#pragma once
// A view that shows one of several states has a step for each, which its template provides:
//
//     "_rewardStates": { "Claimed": { "type": "EnableDisableElementBehaviour", "_enableElements": ["#Check"] }, ... }
#include <initializer_list>

#include "engine/base/fields.h"
#include "engine/base/json.h"
#include "engine/base/map.h"
#include "game/ui/behaviours/behaviour.h"

namespace game {

enum class TaskState : int32_t { Claimed, Completed, NonCompleted };

// The state of a milestone's card or of a daily chest's slot.
enum class RewardState : int32_t {
    Claimed,
    Completed,
    NonCompleted,
    NotAppeared,
    Appeared,
    Accessible,
    NowClaiming,
    Locked,
};

template <class State>
using StateSteps = Map<State, std::shared_ptr<IBehaviour>>;

template <class State>
Behaviours AllSteps(const StateSteps<State>& steps) {
    Behaviours all;
    for (const auto& [state, step] : steps) all.push_back(step);
    return all;
}

// A view calls it after it has been read, so that the content check finds a state without a step.
template <class State>
void RequireSteps(const StateSteps<State>& steps, std::initializer_list<State> states) {
    for (const State state : states)
        if (const auto* step = steps.Find(state); !step || !*step)
            throw FormatError("the state " + std::string(ValueTypeOf<State>()->names[int(state)]) + " has no step");
}

}  // namespace game
