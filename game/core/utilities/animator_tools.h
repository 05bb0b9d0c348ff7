#pragma once
#include <string>

#include "engine/tasks/cancel.h"
#include "engine/tasks/task.h"
#include "game/names.h"

namespace engine {
class Animator;
}

namespace game {

// Moves a parameter to its target, by 1 in `time` seconds; at once when that is 0. Cancelled, it leaves it where it is.
Task<> SettingFloat(Ref<Animator> animator, std::string parameter, float target, float time, CancelToken token = {});

}  // namespace game
