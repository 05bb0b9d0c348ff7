#include "engine/base/register.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/attributable.h"
#include "game/core/attributes/tags.h"
#include "game/core/formulas/formula.h"

namespace game {

// The most damage that one shot of the formula's weapon does: the damage of a bullet times the bullets that can hurt.
class SelfShotDamage : public FormulaNode {
    REFLECTED(SelfShotDamage, FormulaNode)
public:
    float GetValue(const FormulaScope& scope, std::span<const float>) const override {
        const auto* damage = scope.owner ? scope.owner->GetAttribute<CharacteristicsTag, DamageAttribute>() : nullptr;
        if (!damage) return 0;
        const auto bullets = scope.owner->GetValue<CharacteristicsTag, DamagingBulletsLimitAttribute>();
        return damage->GetValueWithContext(scope.context) * static_cast<float>(bullets);
    }
};
REGISTER(SelfShotDamage)

}  // namespace game
