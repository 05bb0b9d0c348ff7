#pragma once
// Tells that the opponent has no cartridge left, until the player's next turn.
#include "engine/scene/component.h"
#include "game/names.h"

namespace game::Legacy {

class GameManager;

class EnemyOutOfAmmo : public Component {
    REFLECTED(EnemyOutOfAmmo, Component)
    static void Describe(Fields<EnemyOutOfAmmo>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_gameManager); }

    Ref<SceneObject> _panel;
    const GameManager* _gameManager = nullptr;
};

}  // namespace game::Legacy
