/*
 * Registers a figure that counts as equipped from the start.
 */
#include "game/screens/menu/dressed_figure.h"

#include "engine/base/register.h"

namespace game {

REGISTER(DressedFigure)

}  // namespace game
