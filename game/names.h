#pragma once
// Game code names the engine without a prefix. A class of the game hides an engine class of the same name.
// What else the engine declares is forward-declared in namespace engine.
#include "engine/base/injection.h"

namespace engine {
class Container;
class SceneObject;
class Transform;
}  // namespace engine
namespace game {
using namespace engine;
}
