#include "game/duel/final_screens.h"

#include "engine/base/register.h"

namespace game::Legacy {

REGISTER(FinalScreens)

}  // namespace game::Legacy
