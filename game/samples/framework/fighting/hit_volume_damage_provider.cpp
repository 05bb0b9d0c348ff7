/*
 * Turns the enabling of an object into one round of damage. It first gathers the distinct
 * receivers found in the ball and only then hurts them, so the effects of a hit cannot disturb the
 * gathering.
 */
#include "game/samples/framework/fighting/hit_volume_damage_provider.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/combat/characteristics_manager.h"
#include "game/combat/combat_targets_provider.h"

namespace game {

REGISTER(HitVolumeDamageProvider)
void HitVolumeDamageProvider::Describe(Fields<HitVolumeDamageProvider>& fields) { FIELDS(_radius, _targetsMask); }

void HitVolumeDamageProvider::OnEnable() {
    // The source must be set before the volume is enabled; otherwise this round is skipped and not
    // made up for later.
    if (!Source()) return;
    std::vector<IDamageReceiver*> receivers;  // A target with several colliders is hit once.
    for (ICombatTarget* target :
         CombatTargetsProvider::GetTargets(GetTransform().GetPosition(), _radius, _targetsMask)) {
        // The receiver may sit on a parent, so several targets can lead to the same one.
        auto* receiver = target->GetTransform().GetObject().GetComponentInParents<IDamageReceiver>();
        if (receiver && std::ranges::find(receivers, receiver) == receivers.end()) receivers.push_back(receiver);
    }
    for (IDamageReceiver* receiver : receivers)
        receiver->ReceiveDamage(_characteristicsManager->GetBasicDamageData(*this, *receiver, 1));
}

}  // namespace game
