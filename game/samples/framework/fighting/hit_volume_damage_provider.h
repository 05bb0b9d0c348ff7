#pragma once

#include "game/combat/damage.h"

namespace game {

class CharacteristicsManager;

// The provider is a unit's hit volume: each time it is enabled, it deals the damage of its source to every living
// target in a ball around its object. It asks at once, because a volume that lasts one frame may see no physics step.
class HitVolumeDamageProvider : public AbstractDamageProvider {
    REFLECTED(HitVolumeDamageProvider, AbstractDamageProvider)
    static void Describe(Fields<HitVolumeDamageProvider>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_characteristicsManager); }

    float _radius = 1;  // metres
    uint32_t _targetsMask = 0;
    const CharacteristicsManager* _characteristicsManager = nullptr;
};

}  // namespace game
