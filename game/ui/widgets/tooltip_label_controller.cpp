/*
 * Writes a tooltip's translated text into its label on each SetText call, choosing between two
 * keys by the state of an A/B test.
 */
#include "game/ui/widgets/tooltip_label_controller.h"

#include "engine/base/register.h"
#include "engine/ui/label.h"
#include "game/core/localization/localization.h"
#include "game/services/ab_tests/ab_test_manager.h"

namespace game {

REGISTER(TooltipLabelController)
void TooltipLabelController::Describe(Fields<TooltipLabelController>& fields) {
    FIELDS(_boolABTestData, _text, _abTestText, _textField);
}

void TooltipLabelController::SetText() {
    // Without a manager the ordinary text is used.
    const bool isInTest = _abTestManager && _abTestManager->IsOn(_boolABTestData);
    _textField->SetText(Localization::GetTranslation(isInTest ? _abTestText : _text));
}

}  // namespace game
