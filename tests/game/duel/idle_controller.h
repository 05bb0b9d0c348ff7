#pragma once
// The controller of a duel that nobody leads: tests say what it does.
#include "engine/scene/container.h"
#include "engine/scene/scene_object.h"
#include "game/duel/game_manager.h"

namespace game::Legacy {

class IdleController {
public:
    explicit IdleController(Container& container) { container.RegisterExternal(_gameManager); }
    operator GameManager&() { return _gameManager; }

private:
    SceneObject _object;  // in no scene
    GameManager& _gameManager = _object.AddComponent<GameManager>();
};

}  // namespace game::Legacy
