#pragma once
// On the opponent. Tells the player that his last shot has only just missed: the opponent shines through whatever hides
// him until the player's next turn.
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
    // Of what the opponent wears: it shines too.
    void AddSkinnedMeshRenderer(SkinnedMeshRenderer& mesh);
    // How bright he shines, 0 to 1.
    float CurrentAura() const { return _currentAura; }

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_gameManager); }
    void OnOutOfAmmo(bool isPlayer, bool isEnemyHitted);
    void EnableAura();
    void DisableAura();
    void SetAura(float value);
    void Draw(const Camera& camera);

    std::vector<Ref<SkinnedMeshRenderer>> _skinnedMeshRenderers;
    float _missShotDistance = 0;  // from the middle of the opponent to where the cover was hit, metres

    GameManager* _gameManager = nullptr;
    float _currentAura = 0;
    Material _figure{"aura"}, _light{"aura"};
    RenderTexture _silhouette;
};

}  // namespace game::Legacy
