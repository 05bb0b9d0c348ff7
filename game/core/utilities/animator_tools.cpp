/*
 * Moves an animator parameter to its target, one step a frame.
 */
#include "game/core/utilities/animator_tools.h"

#include "engine/animation/animator.h"
#include "engine/base/clock.h"
#include "engine/space/math.h"
#include "engine/tasks/waits.h"

namespace game {

Task<> SettingFloat(Ref<Animator> animator, std::string parameter, float target, float time, CancelToken token) {
    if (!animator) co_return;
    float value = animator->GetFloat(parameter);
    while (animator && value != target && !token.IsCancelled()) {
        // With a `time` of 2, a frame of 0.1 seconds moves the value by 0.05. A time of 0 jumps to
        // the target without dividing.
        value = time > 0 ? MoveToward(value, target, Clock::Current().GetDelta() / time) : target;
        animator->SetFloat(parameter, value);
        co_await NextFrame();
    }
}

}  // namespace game
