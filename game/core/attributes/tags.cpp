#include "engine/base/register.h"

#define REGISTER_FAMILY REGISTER
#include "game/core/attributes/tags.h"

namespace game {
REGISTER(Tag)
}
