#pragma once
// What the player sees of his hits: a burst where the opponent is struck, and a plaque that names the part. Also that
// his wall has held off a shot.
#include <string>

#include "engine/scene/component.h"
#include "engine/space/math.h"
#include "game/combat/attack.h"
#include "game/duel/fighters/hit_collider.h"
#include "game/opponents/visible_level.h"

namespace engine {
class Label;
}

namespace game::Legacy {

class HitParticle : public Component {
    REFLECTED(HitParticle, Component)
    static void Describe(Fields<HitParticle>& fields);

public:
    static HitParticle* Instance();  // of the duel that goes on, or none

    Event<> OnNearMiss;

    // The opponent was knocked out, by so many times the damage of the shot. One plaque at a time: what comes meanwhile
    // isn't shown and doesn't count.
    void HeadShot(const RayHit& hit, AmmoType ammoType, float multiplier);
    void ChestShot(const RayHit& hit, AmmoType ammoType, float multiplier);
    void LimbShot(bool hand, AmmoType ammoType, float multiplier);
    // The player's last shot went close by.
    void MissShot();
    // The player's wall took this part of the damage, 0 to 1.
    void PlayerWallHit(float wall);
    // How well the player saw the opponent when he fired.
    void SetVisible(VisibleLevel visibleLevel) { _visibleLevel = visibleLevel; }

    // What walls took from the shot that hits now; 0 when it crossed none.
    static float FreshWallReduction();
    static int32_t FreshWallLevel();

protected:
    void OnDisable() override;

private:
    struct Plaque {
        Ref<SceneObject> object;
        Ref<Label> multiplier;  // shows the wall's part instead when there was one
        float seconds = 3;      // that it is shown

        static void Describe(Fields<Plaque>& fields);
    };

    void Construct(FactoriesManager& factories, TokensManager& tokens, DataManager& dataManager);
    bool Begin();  // false while another plaque is shown
    void BlindShot(float multiplier);
    void RocketShot();
    void Count(HitType hitType, int32_t token) const;
    Task<> ShowBurst(std::string effect, vec3 point);
    Task<> Show(Plaque plaque, float multiplier = 1, std::string sound = {});
    Task<> ShowLimb(bool hand, float multiplier);
    Task<> ShowPlayerWall();

    VFXFactory* _vfxFactory = nullptr;
    TokensManager* _tokens = nullptr;
    DataManager* _dataManager = nullptr;
    std::string _headShotVfx, _bodyShotVfx;
    Plaque _headIcon, _chestIcon, _handIcon, _legIcon, _blindIcon, _missShotIcon, _rocketShotIcon, _playerWall;

    bool _isHitted = false;  // a plaque is shown, or about to be
    VisibleLevel _visibleLevel = VisibleLevel::FullyVisible;
    SequenceId _playerWallShow = 0;
};

}  // namespace game::Legacy
