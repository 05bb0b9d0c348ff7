#pragma once
// What the player sees of his hits: a burst where the opponent is struck, and a plaque that names the part. Also that
// his wall has held off a shot.
//
// It decides which hits count for tasks and for the duel's statistics, too: those that get a plaque.
#include <functional>
#include <map>
#include <string>

#include "engine/scene/component.h"
#include "engine/space/math.h"
#include "game/combat/attack.h"
#include "game/duel/fighters/hit_collider.h"
#include "game/duel/opponents/scanners/visible_level.h"

namespace engine {
class Image;
class Label;
class Sprite;
}  // namespace engine

namespace game::Legacy {

class GameplayEventController;

class HitParticle : public Component {
    REFLECTED(HitParticle, Component)
    static void Describe(Fields<HitParticle>& fields);

public:
    static HitParticle* Instance();  // of the duel that goes on, or none

    Event<> OnNearMiss;

    // The opponent was knocked out. There is one plaque at a time: a hit that comes meanwhile is neither shown nor counted.
    void HeadShot(const RayHit& hit, AmmoType ammoType);
    void ChestShot(const RayHit& hit, AmmoType ammoType);
    void LimbShot(bool hand, AmmoType ammoType);
    void BlindShot(float multiplier);
    void RocketShot();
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
    void OnEnable() override;
    void OnDisable() override;

private:
    // What the wall did to a shot. The reduction is 0 when the shot crossed none.
    struct WallShare {
        float reduction = 0;
        int32_t level = 0;
    };
    struct ModifierStyle {
        float fontSize;
        bool hasAutomaticSize, wraps;
        float characterSpacing, lineSpacing;
    };
    struct Background {
        Ref<Sprite> sprite;
        vec2 size;
    };

    static WallShare FreshWallShare() { return {FreshWallReduction(), FreshWallLevel()}; }
    void Construct(Needs needs, FactoriesManager& factories);
    bool Begin();     // false while another plaque is shown
    bool BeginHit();  // also counts the hit for the win
    GameplayEventController* FindStatistics() const;
    void Count(HitType hitType, int32_t token) const;
    Task<> ShowBurst(std::string effect, vec3 point);
    // `prepare` is called just before the plaque appears.
    Task<> Show(Ref<SceneObject> plaque, std::function<void()> prepare = {}, std::string sound = {});
    Task<> ShowPart(Ref<SceneObject> plaque, std::string sound = {});
    Task<> ShowLimb(bool hand);
    void BuildPlayerWallBox();
    Task<> HidePlayerWall(int32_t show);
    // Writes the wall's share on the labels that name a multiplier, or gives them back their own text.
    void ApplyWallLabels(const SceneObject& plaque, WallShare wall);
    void ChangeLabel(Label& label, WallShare wall, const std::string& ownText);
    const ModifierStyle& RememberStyle(const Label& label);

    VFXFactory* _vfxFactory = nullptr;
    TokensManager* _tokensManager = nullptr;
    DataManager* _dataManager = nullptr;
    std::string _headShotVfx, _bodyShotVfx;
    Ref<SceneObject> _headIcon, _chestIcon, _handIcon, _legIcon;
    Ref<SceneObject> _blindIcon, _missShotIcon, _rocketShotIcon;  // may be none
    Ref<Label> _blindMultText;

    bool _isHitted = false;  // a plaque is shown, or about to be
    VisibleLevel _visibleLevel = VisibleLevel::FullyVisible;
    // Labels and their backgrounds as they were authored.
    std::map<const Label*, std::string> _modifierText;
    std::map<const Label*, ModifierStyle> _modifierStyle;
    std::map<const Image*, Background> _plaqueSprite;
    Ref<SceneObject> _playerWallBox;  // from the first hit through the player's wall
    Ref<Label> _playerWallText;
    int32_t _playerWallShow = 0;  // counts the showings of the player's wall
};

}  // namespace game::Legacy
