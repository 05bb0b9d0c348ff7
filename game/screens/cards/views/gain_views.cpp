/*
 * Shows how much a characteristic would grow with an upgrade. GetGain evaluates the attribute's
 * formula a second time with SelfUpgradeLevel in the context and subtracts the present value,
 * rounding away float noise. Damage and aim pass through ShowGain, which also switches a panel,
 * while health and power write the result directly.
 */
#include "game/screens/cards/views/gain_views.h"

#include <cmath>
#include <utility>

#include "engine/base/register.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/progression/upgrades/upgrade_formula_nodes.h"

namespace game {

namespace {

// Integers subtract exactly. The characteristic's value type picks between this overload and the
// rounding one.
int32_t GetDifference(int32_t next, int32_t current) { return next - current; }

// The difference of two floats is reliable only to six digits of the larger one. A label would show the noise behind
// them: 101.1 - 100 must read 1.1, not 1.099998.
float GetDifference(float next, float current) {
    const double larger = std::max(std::abs(next), std::abs(current));
    // The logarithm of 0 is no finite number, and the difference of two zeros is 0 anyway.
    if (larger == 0) return 0;
    // This is the place value of the sixth digit. For 101.1 the logarithm rounds down to 2, so the
    // last digit is 10^-3 = 0.001. The raw difference of 1.099998 is then about 1099.998 steps,
    // which round to 1100 and give 1.1.
    const double lastDigit = std::pow(10.0, std::floor(std::log10(larger)) - 5);
    // The subtraction is done in double, so it adds no float error of its own before the rounding.
    return static_cast<float>(Round((static_cast<double>(next) - current) / lastDigit) * lastDigit);
}

// Returns the gain and the present value; both are 0 when the item lacks the characteristic.
template <class TAttribute>
std::pair<ValueOf<TAttribute>, ValueOf<TAttribute>> GetGain(const IAttributable& item) {
    const auto* attribute = item.GetAttribute<CharacteristicsTag, TAttribute>();
    if (!attribute) return {};
    const auto current = attribute->Value();
    return {GetDifference(attribute->GetValueWithContext(FormulaContext().Add<SelfUpgradeLevel>(1)), current), current};
}

}  // namespace

REGISTER(PanelGainView)
void PanelGainView::Describe(Fields<PanelGainView>& fields) { FIELDS(_panel, _activePanel, _passivePanel); }

template <class TAttribute>
void PanelGainView::ShowGain(const IAttributable& item) const {
    const auto [gain, current] = GetGain<TAttribute>(item);
    // Without a positive gain the label is emptied and the panel turns passive, so text and panel
    // always agree.
    if (gain > 0)
        Write(gain, current);
    else
        _amountLabel->SetText("");
    _panel->SetSprite((gain > 0 ? _activePanel : _passivePanel).Get());
}

REGISTER(AttributableDamageDeltaView)
REGISTER(AttributableAimDeltaView)
REGISTER(AttributableHeathDeltaView)
REGISTER(AttributablePowerDeltaView)

void AttributableDamageDeltaView::Show(const IAttributable& item) { ShowGain<TotalDamageAttribute>(item); }
void AttributableAimDeltaView::Show(const IAttributable& item) { ShowGain<AimStabilityAttribute>(item); }

// These two views have no panel to switch, so Write gets the gain even when it is 0 or negative.
void AttributableHeathDeltaView::Show(const IAttributable& item) {
    const auto [gain, current] = GetGain<HealthAttribute>(item);
    Write(gain, current);
}

void AttributablePowerDeltaView::Show(const IAttributable& item) {
    const auto [gain, current] = GetGain<PowerAttribute>(item);
    Write(gain, current);
}

}  // namespace game
