/*
 * Plays the states of a controller in layers and writes the mixed result to the scene.
 * SetController builds the layers, copies the behaviours, finds all targets and calls Restart.
 * From then on each Advance lets every layer follow at most one transition and pose itself into
 * `now`, and afterwards lays the layers over the resting values in their order. States change in
 * Enter alone, which also prepares the blend from the old pose. The lists `now`, `before` and
 * `covers` of a layer share the target indices of _fields.
 */
#include "engine/animation/animator.h"

#include <algorithm>
#include <cmath>

#include "engine/base/register.h"
#include "engine/scene/cloner.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER(Animator)
void Animator::Describe(Fields<Animator>& fields) {
    fields("controller", &Animator::_controller);
    FIELDS(keepsState);
}

// ---- life

void Animator::OnCreate() { SetController(_controller.Get()); }
void Animator::OnEnable() {
    Animated::OnEnable();
    if (!keepsState && !_standsStill) Restart();
}
void Animator::OnDisable() {
    Animated::OnDisable();
    // If the object is still active, just the component was switched off, and OnEnable goes on
    // where it stopped. If the object itself was deactivated, OnEnable restarts.
    _standsStill = GetObject().IsActive();
}

// Drops all that belongs to the former controller, even if the new one is the same. With null no
// layers remain, and Advance has nothing to do. The layers need their size before FindTargets and
// Restart go through them.
void Animator::SetController(AnimatorController* controller) {
    _controller = controller;
    _layers.clear();
    _behaviours.clear();
    _fields.Clear();
    if (!controller) return;
    _layers.resize(controller->layers.size());
    for (int layer = 0; layer < GetLayerCount(); ++layer)
        for (int state = 0; state < int(GetAuthored(layer).states.size()); ++state)
            for (const auto& behaviour : GetAuthored(layer).states[state].behaviours)
                _behaviours.push_back({layer, state, Cast<AnimatorBehaviour>(Cloner::CloneData(*behaviour))});
    FindTargets();
    Restart();
}

// Parameters that the controller doesn't list fall back to 0, and weights given by SetLayerWeight
// return to the authored ones. Entering with 0 seconds avoids a blend from the old pose.
void Animator::Restart() {
    _triggers.clear();
    _parameters = {};
    if (!_controller) return;
    for (const auto& [name, value] : _controller->parameters) _parameters.Set(name, value);
    for (int layer = 0; layer < GetLayerCount(); ++layer) {
        _layers[layer].weight = GetAuthored(layer).weight;
        Enter(layer, 0, 0);
    }
}

// Finds the targets of all states before anything moves, so that their resting values are those of the template.
void Animator::FindTargets() {
    for (const AnimatorLayer& layer : _controller->layers)
        for (const AnimatorState& state : layer.states)
            if (state.animation) _fields.Find(GetObject(), *state.animation);
    for (int i = 0; i < GetLayerCount(); ++i) {
        // A layer whose `below` names no existing object covers nothing, rather than everything.
        const std::string& below = GetAuthored(i).below;
        const SceneObject* top = below.empty() ? nullptr : GetObject().FindBelow(below);
        Layer& layer = _layers[i];
        layer.now.resize(_fields.GetCount());
        layer.before.resize(_fields.GetCount());
        for (int target = 0; target < _fields.GetCount(); ++target)
            layer.covers.push_back(below.empty() || (top && _fields.GetObject(target)->IsBelow(*top)));
    }
}

// ---- parameters

void Animator::SetFloat(std::string_view name, float value, float damping, float deltaTime) {
    // The share depends on the elapsed time, so two short frames move as far as one long frame.
    // With damping and deltaTime both 0.1 it is 1 - 1/e, and a parameter goes from 0 to about 0.63
    // of the value.
    const float part = damping > 0 ? 1 - std::exp(-deltaTime / damping) : 1;
    SetFloat(name, Lerp(GetFloat(name), value, part));
}
void Animator::SetTrigger(std::string_view name) {
    // Keeps a name in the list at most once.
    ResetTrigger(name);
    _triggers.emplace_back(name);
}
void Animator::ResetTrigger(std::string_view name) { std::erase(_triggers, name); }

// ---- states

const std::string& Animator::GetState(int layer) const {
    return GetAuthored(layer).states[_layers.at(layer).state].name;
}

void Animator::Play(std::string_view state, int layer) {
    const auto& states = GetAuthored(layer).states;
    for (int i = 0; i < int(states.size()); ++i)
        if (states[i].name == state) return Enter(layer, i, 0);
}

// Looks for the name of the animation, not of the state, and writes the first match directly,
// regardless of layer weights and `below`. Targets that the animation doesn't name keep their
// values.
bool Animator::ShowFirstPose(std::string_view animation) {
    for (int layer = 0; layer < GetLayerCount(); ++layer)
        for (const AnimatorState& state : GetAuthored(layer).states) {
            if (!state.animation || state.animation->name != animation) continue;
            AnimatedFields::Parts& parts = _fields.Find(GetObject(), *state.animation);
            state.animation->Sample(0, _parameters, parts.values);
            for (size_t i = 0; i < parts.targets.size(); ++i)
                if (parts.targets[i] != AnimatedFields::None) _fields.Write(parts.targets[i], parts.values[i]);
            return true;
        }
    return false;
}

void Animator::Enter(int index, int state, float seconds) {
    Layer& layer = _layers[index];
    const int left = layer.state;
    const bool hadBegun = layer.hasBegun;
    if (seconds > 0) {
        // The new state takes over from what is shown now.
        if (layer.blend < 1) {
            // A transition that interrupts another starts from the half-blended pose, so that
            // nothing jumps.
            for (int i = 0; i < _fields.GetCount(); ++i) layer.before[i] = Blend(layer, i);
        } else {
            // Swapping is enough, since Pose fills `now` afresh.
            std::swap(layer.before, layer.now);
        }
    }
    layer.blend = seconds > 0 ? 0 : 1;
    layer.blendSeconds = seconds;
    layer.state = state;
    // Marks the state as not yet posed, so that its first Pose shows time 0 however long the frame
    // was.
    layer.time = -1;
    layer.hasBegun = true;
    // Callbacks may call Play or SetController, which can empty _behaviours. The copy keeps the
    // list and its objects alive; for the same reason `layer` must not be used after this point.
    const auto behaviours = _behaviours;
    for (const Behaviour& behaviour : behaviours)
        if (hadBegun && behaviour.layer == index && behaviour.state == left) behaviour.object->OnExit(*this, index);
    for (const Behaviour& behaviour : behaviours)
        if (behaviour.layer == index && behaviour.state == state) behaviour.object->OnEnter(*this, index);
}

bool Animator::IsMet(const AnimatorTransition& transition, int index) const {
    const Layer& layer = _layers[index];
    const AnimatorState& state = GetAuthored(index).states[layer.state];
    const auto& from = transition.fromStates;
    if (!from.empty() && std::ranges::find(from, layer.state) == from.end()) return false;
    // The time of a looping state isn't wrapped, so with a length of 2 seconds an `after` of 1.5
    // waits until 3 seconds, in the second loop. Without an animation `after` has no effect.
    if (transition.after > 0 && state.animation && layer.time < transition.after * state.animation->length)
        return false;
    bool hasTrigger = false;
    for (const AnimatorCondition& condition : transition.conditions) {
        // A plain name may mean a trigger or a parameter. If no such trigger is set, the
        // comparison below asks whether the parameter differs from 0.
        if (condition.comparison == '!' && std::count(_triggers.begin(), _triggers.end(), condition.parameter)) {
            hasTrigger = true;
            continue;
        }
        const float value = _parameters.Get(condition.parameter);
        const bool isMet = condition.comparison == '>'   ? value > condition.value
                           : condition.comparison == '<' ? value < condition.value
                                                         : (value == condition.value) == (condition.comparison == '=');
        if (!isMet) return false;
    }
    // Only a trigger starts a state again that is playing already.
    return hasTrigger || transition.toState != layer.state;
}

void Animator::FollowTransitions(int layer) {
    for (const AnimatorTransition& transition : GetAuthored(layer).transitions) {
        if (!IsMet(transition, layer)) continue;
        // Triggers are used up before Enter, so that one set by a callback survives. Later layers
        // no longer see the used ones in this Advance.
        for (const AnimatorCondition& condition : transition.conditions) ResetTrigger(condition.parameter);
        return Enter(layer, transition.toState, transition.seconds);
    }
}

// ---- poses

Animator::Say Animator::Blend(const Layer& layer, int target) const {
    const Say &before = layer.before[target], &now = layer.now[target];
    const float t = SmoothStep(layer.blend);
    // Where one side says nothing, the other keeps its value and just its weight fades. Mixing
    // with the empty value would pull the target towards zero instead of the layers beneath.
    if (before.weight == 0) return {now.value, now.weight * t};
    if (now.weight == 0) return {before.value, before.weight * (1 - t)};
    return {_fields.Mix(target, before.value, now.value, t), glm::mix(before.weight, now.weight, t)};
}

void Animator::Pose(int index, float seconds) {
    Layer& layer = _layers[index];
    const AnimatorState& state = GetAuthored(index).states[layer.state];
    const double before = layer.time;
    // A negative parameter counts as 0, so it can halt the state but not turn its direction.
    const float speed = state.speed * (state.speedBy.empty() ? 1 : std::max(_parameters.Get(state.speedBy), 0.f));
    layer.time = before < 0 ? 0 : before + seconds * speed;
    if (layer.blend < 1) layer.blend = std::min(layer.blend + seconds / layer.blendSeconds, 1.f);

    // Targets that this state doesn't move keep weight 0 and let the earlier layers show through.
    std::fill(layer.now.begin(), layer.now.end(), Say());
    if (!state.animation) return;
    if (layer.weight > 0) Pass(*state.animation, before, layer.time);
    AnimatedFields::Parts& parts = _fields.Find(GetObject(), *state.animation);
    state.animation->Sample(state.animation->GetPlace(layer.time), _parameters, parts.values);
    for (size_t i = 0; i < parts.targets.size(); ++i)
        if (const int target = parts.targets[i]; target != AnimatedFields::None && layer.covers[target])
            layer.now[target] = {parts.values[i], 1};
}

void Animator::Advance(float seconds) {
    for (int layer = 0; layer < GetLayerCount(); ++layer) {
        FollowTransitions(layer);
        Pose(layer, seconds);
    }
    for (int target = 0; target < _fields.GetCount(); ++target) {
        // Starting from rest brings a target back when no layer moves it any more. If one layer
        // says 10 at full weight and the next 20 at weight 0.5, the result is 15.
        vec4 value = _fields.GetRest(target);
        for (const Layer& layer : _layers) {
            if (layer.weight <= 0) continue;
            const Say say = layer.blend < 1 ? Blend(layer, target) : layer.now[target];
            value = _fields.Mix(target, value, say.value, say.weight * layer.weight);
        }
        _fields.Write(target, value);
    }
}

}  // namespace engine
