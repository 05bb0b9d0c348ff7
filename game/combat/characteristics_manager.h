#pragma once
// Adds up characteristics and makes the attacks of hits.
#include "engine/base/map.h"
#include "game/combat/attack.h"

namespace game {

class CharacteristicsManager : public Object {
    REFLECTED(CharacteristicsManager, Object)
public:
    // Gives the characteristics of `result` what they have in `base`, changed by what they have in `modifiers`. Those
    // of the classes with a rule of their own take the modifier as percent:
    //     health, movement speed, damage, magazine capacity    base * (1 + modifier / 100)
    //     attack rate, reload time (seconds)                   base / (1 + modifier / 100)
    // All others are base + modifier. Health keeps the damage it has taken.
    void Recalculate(IAttributable& result, const IAttributable& base, const IAttributable& modifiers) const;

    // The attack of one hit, with the damage that the provider's source deals times `damageMultiplier`.
    std::shared_ptr<AttackData> GetBasicDamageData(IDamageProvider& provider, IDamageReceiver& receiver,
                                                   float damageMultiplier) const;
};

}  // namespace game
