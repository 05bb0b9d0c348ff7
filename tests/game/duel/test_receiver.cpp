/*
 * Passes the attack of each body hit to the SimpleDamageReceiver that the same object must carry,
 * and ignores the rest.
 */
#include "tests/game/duel/test_receiver.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/combat/damage.h"

namespace game::Legacy {

REGISTER(TestReceiver)

void TestReceiver::OnBodyHit(HitCollider&, const RayHit&, float, const std::shared_ptr<AttackData>& attackData, bool) {
    GetComponent<SimpleDamageReceiver>()->ReceiveDamage(attackData);
}

}  // namespace game::Legacy
