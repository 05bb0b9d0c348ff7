/*
 * Moves a float parameter of an animator toward a target frame by frame, until it arrives, the
 * animator is gone or the token is cancelled.
 */
#include "game/core/animator_tools.h"

#include "engine/animation/animator.h"
#include "engine/base/clock.h"
#include "engine/space/math.h"
#include "engine/tasks/waits.h"

namespace game {

Task<> SettingFloat(Ref<Animator> animator, std::string parameter, float target, float time, CancelToken token) {
    while (animator && !token.IsCancelled()) {
        const float value = animator->GetFloat(parameter);
        if (value == target) co_return;
        // The time is that of a change by 1: with 0.5, going from 0 to 2 takes one second. Without
        // a time, the whole distance is one step.
        const float step = time > 0 ? Clock::Current().GetDelta() / time : std::abs(target - value);
        animator->SetFloat(parameter, MoveToward(value, target, step));
        co_await NextFrame();
    }
}

}  // namespace game
