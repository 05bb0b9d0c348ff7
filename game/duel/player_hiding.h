#pragma once
// The player's side of the opponent's turn; takes the hits on the player for the whole duel.
#include "game/duel/fighters/hit_collider.h"
#include "game/duel/fighters/hp_panel.h"

namespace game {
class HealthAttribute;
}

namespace game::Legacy {

class PlayerHiding : public Component, public IBodyHitReceiver {
    REFLECTED(PlayerHiding, Component, IBodyHitReceiver)
public:
    Event<bool, int32_t, HealthAttribute*> GotHit;  // (of the player, health left, his health): he was knocked out

    Legacy::HPPanel* HPPanel() const { return _hPPanel.Get(); }
    void OnBodyHit(HitCollider& /*col*/, const RayHit& /*hit*/, float /*impactForce*/,
                   const std::shared_ptr<AttackData>& /*attackData*/, bool /*knockOut*/) override {}

private:
    Ref<Legacy::HPPanel> _hPPanel;
};

}  // namespace game::Legacy
