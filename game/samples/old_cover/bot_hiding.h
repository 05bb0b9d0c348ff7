#pragma once
// The older hider, which the duel no longer leads; the sample old_cover does. Twice a second it may look for a safe place,
// but it never goes there. Only when there is none on the whole map does it move: it runs about in a fever.
#include <optional>

#include "engine/tasks/sequences.h"
#include "game/duel/fighters/hit_collider.h"
#include "game/duel/opponents/scanners/bot_scan_pose.h"
#include "game/duel/opponents/scanners/visible_level.h"

namespace game {
class SimpleDamageReceiver;
}

namespace game::Legacy {

class BotSafeZoneScanner;

class BotHiding : public Component, public IBodyHitReceiver {
    REFLECTED(BotHiding, Component, IBodyHitReceiver)
    static void Describe(Fields<BotHiding>& fields);

public:
    Event<bool, int32_t> GotHit;  // (of the player, health left): he was knocked out

    void StartHidingPhase();
    void EndHidingPhase();
    void IveBeenShot(vec2 offset);  // from him to where the shot went
    void OnBodyHit(HitCollider& col, const RayHit& hit, float impactForce,
                   const std::shared_ptr<AttackData>& attackData, bool knockOut) override;

    // He walks there in the posture `walkY`, takes the pose and rests for two seconds.
    Task<> MoveTo(float targetX, vec2 finalPose, float walkY);
    static std::optional<BotPosePlace> SelectByDirectionPreference(vec2 currentPosition,
                                                                   const std::vector<BotPosePlace>& candidates);

protected:
    void OnStart() override;

private:
    Task<> Loop();
    void ReactToNearShot(VisibleLevel level);
    void ReactToBeingSeen(VisibleLevel level);
    void HideOnAWhim(VisibleLevel level);
    void HideNearby();
    void HideAnywhere();
    void RestartFever();
    SequenceId StartDash();
    Task<> Fever();
    Task<> WalkTo(float targetX, float walkY);
    float GetX() const;

    Ref<BotSafeZoneScanner> zoneScanner;
    Ref<SimpleDamageReceiver> _simpleDamageReceiver;
    Ref<Unit> _unit;

    SequenceId _feverCoroutine = 0;
    vec2 _shootOffset{0};
    bool _isMoving = false;
    bool _shooted = false;  // since the last pass of the loop
    bool _knockedOut = false;
    bool _fever = false;  // It lasts over the turns.
    bool _firstHide = false;
    int _stupid = 0;  // the chance of a whim, in percent
};

}  // namespace game::Legacy
