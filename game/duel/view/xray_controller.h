#pragma once
// The controller stands on the opponent and shows the player that a shot has only just missed. When the player's turn ends
// without a hit and his last shot struck the cover near the opponent, the opponent shines through it until the player's
// next turn.
#include <vector>

#include "engine/render/material.h"
#include "engine/render/render_texture.h"
#include "engine/scene/component.h"
#include "game/names.h"

namespace engine {
class Camera;
class SkinnedMeshRenderer;
}  // namespace engine

namespace game::Legacy {

class GameManager;

class XrayController : public Component {
    REFLECTED(XrayController, Component)
    static void Describe(Fields<XrayController>& fields);

public:
    XrayController();
    // Lets a mesh shine too. What the opponent wears is added here.
    void AddSkinnedMeshRenderer(SkinnedMeshRenderer& mesh);
    // Returns how brightly he shines, from 0 to 1.
    float CurrentAura() const { return _currentAura; }

protected:
    void OnStart() override;
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_gameManager); }
    void OnOutOfAmmo(bool isPlayer, bool isEnemyHitted);
    void EnableAura();
    void DisableAura();
    void SetAura(float value);
    void Draw(const Camera& camera);

    std::vector<Ref<SkinnedMeshRenderer>> _skinnedMeshRenderers;
    float _missShotDistance = 0;  // A hit on the cover counts when it is nearer to his middle, in metres.

    GameManager* _gameManager = nullptr;
    float _currentAura = 0;
    Material _figure{"aura"}, _light{"aura"};
    RenderTexture _silhouette;
};

}  // namespace game::Legacy
