/*
 * Applies a timed effect to one target: it adds its own characteristics to the target's, deals
 * damage at each full second and takes the characteristics back at the end. Activate, Refresh and
 * Deactivate share ChangeCharacteristics, which takes a signed number of stacks.
 * StacksAmountAttribute counts what has been added, so that Deactivate can undo exactly that.
 */
#include "game/combat/status_effect.h"

#include "engine/base/register.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"

namespace game {
REGISTER(StackingRuleAttribute)
REGISTER(BasicStatusEffect)

void BasicStatusEffect::Activate(IAttributable& target) {
    if (_isActive) return;
    _isActive = true;
    _target = &target;
    SetValue<DynamicsTag, StacksAmountAttribute>(1);
    ChangeCharacteristics(1);
}

void BasicStatusEffect::Deactivate() {
    if (!_isActive) return;
    _isActive = false;
    // Three stacks of +5 are taken back as -15. The target is cleared only afterwards, because
    // ChangeCharacteristics does nothing without one.
    ChangeCharacteristics(-GetAttribute<DynamicsTag, StacksAmountAttribute>()->Value());
    _target = nullptr;
}

void BasicStatusEffect::Refresh() {
    // The time starts again under each stacking rule; only Stack also adds to the amount.
    _elapsed = 0;
    if (!_isActive || GetValue<ParametersTag, StackingRuleAttribute>() != StackingRule::Stack) return;
    GetAttribute<DynamicsTag, StacksAmountAttribute>()->IncreaseValue(1);
    ChangeCharacteristics(1);
}

void BasicStatusEffect::Tick(float seconds) {
    // Without a duration the end is infinite, and the effect lasts until something else ends it.
    const float end = GetValue<ParametersTag, DurationAttribute>(std::numeric_limits<float>::infinity());
    const float now = std::min(_elapsed + seconds, end);
    // From 0.8, a step of 1.5 leads to 2.3 and deals damage at 1 and at 2. An end on a full second
    // still counts: a duration of 3 deals three times.
    while (_isActive && std::floor(_elapsed) + 1 <= now) {  // the damage of a second may end the effect
        _elapsed = std::floor(_elapsed) + 1;
        TakeDamage();
    }
    // If the damage led to Release, the time is already back at 0 and must not be overwritten.
    if (!_isActive) return;
    _elapsed = now;
    if (now < end) return;
    Deactivate();
    _isFinished = true;
}

std::shared_ptr<IStatusEffect> BasicStatusEffect::CopyInstance() const {
    auto copy = Make<BasicStatusEffect>();
    // Only the attributes are copied. The copy starts inactive, without a target and at time 0,
    // and Activate sets its stacks to 1.
    copy->CopyAttributes(*this);
    return copy;
}

void BasicStatusEffect::Release() {
    Deactivate();
    _elapsed = 0;
    _isFinished = false;
    OnReleased.Raise();
}

void BasicStatusEffect::ChangeCharacteristics(float stacks) {
    if (!_target) return;
    // Characteristics that the target lacks are skipped. The target's attribute is looked up by
    // the type of the effect's own, so the check on one also justifies the static_cast of the
    // other.
    for (const auto& own : GetAttributes<CharacteristicsTag>()) {
        Attribute* changed = _target->GetAttribute(CharacteristicsTag::type, own->GetType());
        if (auto* number = Cast<FloatAttribute>(changed))
            number->IncreaseValue(stacks * static_cast<FloatAttribute&>(*own).Value());
        else if (auto* count = Cast<IntAttribute>(changed))
            count->IncreaseValue(RoundToInteger(stacks * static_cast<IntAttribute&>(*own).Value()));
    }
}

void BasicStatusEffect::TakeDamage() {
    const auto* damage = GetAttribute<ParametersTag, DamagePerSecondAttribute>();
    const auto* receiver = _target ? _target->GetAttribute<ParametersTag, DamageReceiverAttribute>() : nullptr;
    // A target without a receiver takes no damage over time, though its characteristics still
    // change.
    if (!damage || !receiver || !receiver->Value()) return;
    const float amount = damage->Value() * GetAttribute<DynamicsTag, StacksAmountAttribute>()->Value();
    auto attack = Make<AttackData>();
    attack->AddAttribute<DynamicsTag, DamageAttribute>(amount, 0.f, amount);
    receiver->Value()->ReceiveDamage(attack);
}

}  // namespace game
