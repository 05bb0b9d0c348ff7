/*
 * Reports the states of an animator as events. The animator calls a behaviour on entering and
 * leaving its state, Change raises the start and, after the transition, the finish, and the
 * controller repeats both under its own events.
 */
#include "game/samples/framework/animations/animations_controller.h"

#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "engine/tasks/waits.h"

namespace game {

REGISTER(AnimationBehaviour)
void AnimationBehaviour::Describe(Fields<AnimationBehaviour>& fields) { FIELDS(_id); }

Task<> AnimationBehaviour::Change(Ref<Animator> animator, int layer, bool isActive) {
    _isActive = isActive;
    (isActive ? OnAnimationStartEnter : OnAnimationStartExit).Raise(_id, layer);
    while (_isActive == isActive && animator && animator->IsInTransition(layer)) co_await NextFrame();
    // An opposite change has flipped _isActive and drops this finish: leaving during the entering
    // transition gives start enter, start exit, finish exit. If the animator is gone, the finish
    // is raised without further waiting.
    if (_isActive == isActive) (isActive ? OnAnimationFinishEnter : OnAnimationFinishExit).Raise(_id, layer);
}

REGISTER(AnimationsController)
void AnimationsController::Describe(Fields<AnimationsController>& fields) { FIELDS(_animator); }

void AnimationsController::OnEnable() {
    // Without this, each enabling would add another set of subscriptions, and listeners would hear
    // every event twice or more.
    _behaviourEvents.Unsubscribe();
    for (AnimationBehaviour* behaviour : _animator->GetBehaviours<AnimationBehaviour>()) {
        _objectResolver->Inject(*behaviour);
        Repeat(behaviour->OnAnimationStartEnter, OnAnimationStartEnter);
        Repeat(behaviour->OnAnimationFinishEnter, OnAnimationFinishEnter);
        Repeat(behaviour->OnAnimationStartExit, OnAnimationStartExit);
        Repeat(behaviour->OnAnimationFinishExit, OnAnimationFinishExit);
    }
}

void AnimationsController::Repeat(const AnimationBehaviour::StateEvent& from, const Event<const std::string&>& to) {
    // The target is captured by reference, so it must outlive the subscription, as the
    // controller's own events do. The layer is dropped.
    _behaviourEvents.Add(from.Subscribe([&to](const std::string& id, int) { to.Raise(id); }));
}

}  // namespace game
