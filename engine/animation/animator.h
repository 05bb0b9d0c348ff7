#pragma once
#include "engine/animation/animated.h"
#include "engine/animation/animated_fields.h"
#include "engine/animation/animator_controller.h"

namespace engine {

// Animates its object by the states of a controller. Game code steers it with named parameters.
class Animator : public Animated {
    REFLECTED(Animator, Animated)
    static void Describe(Fields<Animator>& fields);

public:
    // Without this the animator restarts whenever its object becomes active. Disabling only the component pauses it.
    bool keepsState = false;

    void SetController(AnimatorController* controller);

    // Parameters need no declaration. One that was never set is 0 or false.
    float GetFloat(std::string_view name) const { return _parameters.Get(name); }
    int GetInt(std::string_view name) const { return int(_parameters.Get(name)); }
    bool GetBool(std::string_view name) const { return _parameters.Get(name) != 0; }
    void SetFloat(std::string_view name, float value) { _parameters.Set(name, value); }
    // Moves the parameter towards the value, about `damping` seconds behind it. Call this in every frame.
    void SetFloat(std::string_view name, float value, float damping, float deltaTime);
    void SetInt(std::string_view name, int value) { _parameters.Set(name, float(value)); }
    void SetBool(std::string_view name, bool value) { _parameters.Set(name, value); }
    // A trigger stays set until a transition uses it.
    void SetTrigger(std::string_view name);
    void ResetTrigger(std::string_view name);

    int GetLayerCount() const { return int(_layers.size()); }
    void SetLayerWeight(int layer, float weight) { _layers.at(layer).weight = weight; }

    // Starts a state at once, from its beginning. An unknown name changes nothing.
    void Play(std::string_view state, int layer = 0);
    // Poses the figure as the controller's animation of this name begins, and changes no state. The result is false
    // when the controller has no such animation.
    bool ShowFirstPose(std::string_view animation);
    const std::string& GetState(int layer = 0) const;
    bool IsInTransition(int layer) const { return _layers.at(layer).blend < 1; }

    template <class T>
    std::vector<T*> GetBehaviours() const {
        std::vector<T*> found;
        for (const auto& behaviour : _behaviours)
            if (T* match = Cast<T>(behaviour.object.get())) found.push_back(match);
        return found;
    }

    // Returns to the first states and parameters. The next pose shows it; Advance(0) poses at once.
    void Restart();
    void Advance(float seconds) override;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    // The value that a layer gives to one target, and its weight.
    struct Say {
        vec4 value{0};
        float weight = 0;
    };
    struct Layer {
        float weight = 1;
        int state = 0;
        bool hasBegun = false;
        double time = -1;  // since the state began; -1 before its first pose
        float blend = 1;   // 0 to 1: the share of `now` against `before` during a transition
        float blendSeconds = 0;
        std::vector<Say> now, before;  // for each target
        std::vector<bool> covers;      // whether it may move the target
    };
    struct Behaviour {
        int layer, state;
        std::shared_ptr<AnimatorBehaviour> object;
    };
    const AnimatorLayer& GetAuthored(int layer) const { return _controller->layers[layer]; }
    void Enter(int layer, int state, float seconds);
    void FollowTransitions(int layer);
    bool IsMet(const AnimatorTransition& transition, int layer) const;
    void Pose(int layer, float seconds);
    Say Blend(const Layer& layer, int target) const;
    void FindTargets();

    bool _standsStill = false;
    Ref<AnimatorController> _controller;
    AnimatorParameters _parameters;
    std::vector<std::string> _triggers;  // those that are set
    std::vector<Layer> _layers;
    std::vector<Behaviour> _behaviours;
    AnimatedFields _fields;
};

}  // namespace engine
