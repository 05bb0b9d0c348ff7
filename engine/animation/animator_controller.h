#pragma once
// The states of an animator and the transitions between them, authored in content:
//
//     { "type": "AnimatorController", "parameters": { "Speed": 1 },
//       "layers": [
//         { "states": [ { "name": "Idle", "animation": "fighter/idle" },
//                       { "name": "Hit", "animation": "fighter/hit" } ],
//           "transitions": [ { "to": "Hit", "when": ["Hit"] },
//                            { "from": "Hit", "to": "Idle", "after": 1 } ] },
//         { "weight": 0, "below": "Chest", "states": [ ... ] } ] }
#include <memory>
#include <string>
#include <vector>

#include "engine/animation/animation.h"
#include "engine/base/map.h"

namespace engine {

class Animator;

// Runs code when a state begins and ends. Every animator has its own copies.
class AnimatorBehaviour : public Object {
    REFLECTED(AnimatorBehaviour, Object)
public:
    virtual void OnEnter(Animator& /*animator*/, int /*layer*/) {}
    virtual void OnExit(Animator& /*animator*/, int /*layer*/) {}
};

struct AnimatorState {
    std::string name;
    Ref<Animation> animation;  // null for a state that moves nothing
    float speed = 1;
    std::string speedBy;  // the parameter that multiplies the speed, if any
    std::vector<std::shared_ptr<AnimatorBehaviour>> behaviours;

    static void Describe(Fields<AnimatorState>& fields);
};

struct AnimatorCondition {
    std::string parameter;
    char comparison;  // '=', '>', '<', or '!' for "isn't"
    float value;
};

// The animator takes the first transition in the list whose conditions are all met.
struct AnimatorTransition {
    std::string from;  // a state, or several: "Jump, Land"; any where empty
    std::string to;
    std::vector<std::string> when;  // "Aim", "!Aim", "Speed > 0.1", "WinType = 2"; triggers among them are used up
    float after = 0;                // how much of the state's animation has to be played; 1 for all of it
    float seconds = 0.15f;          // over which the new state takes over

    // AfterRead makes these from the members above.
    std::vector<AnimatorCondition> conditions;
    std::vector<int> fromStates;
    int toState = 0;

    static void Describe(Fields<AnimatorTransition>& fields);
};

struct AnimatorLayer {
    std::string name;
    float weight = 1;                   // how much it covers of the layers before it, where it moves something
    std::string below;                  // it moves only this object and what is below; everything where empty
    std::vector<AnimatorState> states;  // it begins with the first one
    std::vector<AnimatorTransition> transitions;

    static void Describe(Fields<AnimatorLayer>& fields);
};

class AnimatorController : public Object {
    REFLECTED(AnimatorController, Object)
    static void Describe(Fields<AnimatorController>& fields);

public:
    Map<std::string, float> parameters;  // with which it begins, where that isn't 0
    std::vector<AnimatorLayer> layers;

    // Parses the conditions, and throws for names that don't exist. Content calls it by itself.
    void AfterRead();
};

}  // namespace engine
