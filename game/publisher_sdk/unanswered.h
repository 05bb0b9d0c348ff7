#pragma once
#include <functional>

#include "engine/tasks/completion.h"
#include "engine/tasks/task.h"
#include "game/names.h"

namespace game {

// Adverts and stores may close without a word, and the menu can't wait for ever. So this answers false in their place
// ten seconds after the player has come back to the game. While their own window is open, the time doesn't run.
Task<> GiveUpUnanswered(Completion<bool> answer, std::function<bool()> isWindowOpen);

}  // namespace game
