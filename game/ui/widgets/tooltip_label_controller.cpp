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
    const auto* test =
        _boolABTestData && _abTestManager ? Cast<IBoolABTest>(_abTestManager->GetABTest(*_boolABTestData)) : nullptr;
    _textField->SetText(Localization::GetTranslation(test && test->GetBoolData().Value() ? _abTestText : _text));
}

}  // namespace game
