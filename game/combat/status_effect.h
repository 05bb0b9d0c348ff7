#pragma once
// Effects that last a while on a unit: slower, weaker, burning.
#include "game/combat/attack.h"
#include "game/core/releasable.h"

namespace game {

// Whoever keeps an effect running calls these.
class IStatusEffect {
public:
    virtual ~IStatusEffect() = default;
    virtual bool IsFinished() const = 0;
    virtual bool IsActive() const = 0;
    virtual void Activate(IAttributable& target) = 0;
    virtual void Deactivate() = 0;
    virtual void Refresh() = 0;  // it is inflicted again
    virtual void Tick(float seconds) = 0;
    virtual std::shared_ptr<IStatusEffect> CopyInstance() const = 0;
};

// What happens when an effect is inflicted on a unit that has it.
enum class StackingRule {
    Restart,  // it lasts anew
    Stack,    // and counts once more
};

class StackingRuleAttribute : public AbstractValueAttribute<StackingRuleAttribute, StackingRule> {
    REFLECTED(StackingRuleAttribute, Attribute)
};

// An effect by its attributes:
//     CharacteristicsTag   added to the same characteristics of the target while it is active, once for each stack
//     ParametersTag        DurationAttribute (without it, until it is deactivated), StackingRuleAttribute,
//                          DamagePerSecondAttribute (taken by the target's damage receiver at each full second)
class BasicStatusEffect : public Attributable, public IStatusEffect, public IReleasable {
    REFLECTED(BasicStatusEffect, Attributable, IStatusEffect, IReleasable)
public:
    bool IsFinished() const override { return _isFinished; }
    bool IsActive() const override { return _isActive; }
    void Activate(IAttributable& target) override;
    void Deactivate() override;
    void Refresh() override;
    void Tick(float seconds) override;
    std::shared_ptr<IStatusEffect> CopyInstance() const override;
    // Makes the effect ready for another target.
    void Release() override;

private:
    void ChangeCharacteristics(float stacks);
    void TakeDamage();

    Ref<IAttributable> _target;
    float _elapsed = 0;
    bool _isActive = false;
    bool _isFinished = false;
};

}  // namespace game
