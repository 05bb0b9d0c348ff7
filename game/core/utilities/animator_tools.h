#pragma once
#include <string>

#include "engine/tasks/cancel.h"
#include "engine/tasks/task.h"
#include "game/names.h"

namespace engine {
class Animator;
}

namespace game {

// Moves a parameter of the animator to `target`. A change by 1 takes `time` seconds. When the task is cancelled, the
// parameter stays where it is.
Task<> SettingFloat(Ref<Animator> animator, std::string parameter, float target, float time, CancelToken token = {});

}  // namespace game
