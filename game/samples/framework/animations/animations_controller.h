#pragma once
// The controller sets the parameters of an animator, and tells scene logic when its states begin and end.

#include "engine/animation/animator.h"
#include "game/names.h"

namespace game {

// The behaviour belongs to one state of an animator. A change starts when the transition begins, and finishes when the
// transition is over, unless the opposite change has begun meanwhile.
class AnimationBehaviour : public AnimatorBehaviour {
    REFLECTED(AnimationBehaviour, AnimatorBehaviour)
    static void Describe(Fields<AnimationBehaviour>& fields);

public:
    using StateEvent = Event<const std::string&, int>;  // (id, layer)
    StateEvent OnAnimationStartEnter, OnAnimationFinishEnter, OnAnimationStartExit, OnAnimationFinishExit;

    const std::string& Id() const { return _id; }

    void OnEnter(Animator& animator, int layer) override { Change(&animator, layer, true).Forget(); }
    void OnExit(Animator& animator, int layer) override { Change(&animator, layer, false).Forget(); }

private:
    Task<> Change(Ref<Animator> animator, int layer, bool isActive);

    std::string _id;
    bool _isActive = false;  // The state has been entered and not yet left.
};

class AnimationsController : public Component {
    REFLECTED(AnimationsController, Component)
    static void Describe(Fields<AnimationsController>& fields);

public:
    // These repeat the events of all the animator's behaviours, with the id of the state.
    Event<const std::string&> OnAnimationStartEnter, OnAnimationFinishEnter, OnAnimationStartExit,
        OnAnimationFinishExit;

    void SetTrigger(std::string_view name) { _animator->SetTrigger(name); }
    void SetValue(std::string_view name, bool value) { _animator->SetBool(name, value); }
    void SetValue(std::string_view name, int value) { _animator->SetInt(name, value); }
    void SetValue(std::string_view name, float value) { _animator->SetFloat(name, value); }

protected:
    void OnEnable() override;

private:
    void Construct(Container& objectResolver) { _objectResolver = &objectResolver; }
    void Repeat(const AnimationBehaviour::StateEvent& from, const Event<const std::string&>& to);

    Ref<Animator> _animator;
    Container* _objectResolver = nullptr;
    Subscriptions _behaviourEvents;  // They last until the controller is enabled again.
};

}  // namespace game
