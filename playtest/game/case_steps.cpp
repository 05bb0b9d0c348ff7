// Cases in finger scripts and in previews of screens.
#include "engine/application.h"
#include "game/core/attributes/tags.h"
#include "game/progression/cases/case_attributes.h"
#include "game/progression/cases/cases_manager.h"
#include "game/screens/cases/new_open_case_screen.h"
#include "playtest/game/screen_preview.h"
#include "playtest/game/services.h"

namespace playtest {
namespace {

using namespace game;

// An id is made from whatever name the step gives, so the lookup has to come before the queue, or
// a misspelt name would go unnoticed here. The case is only queued, not opened.
Task<> GivenCase(FingerScript& script, Step step) {
    CasesManager* cases = co_await GetService<CasesManager>(script, step);
    const CaseRef id(UID::FromName(step.name));
    if (!cases->GetCaseData(id)) script.Fail(step, "there is no such case");
    cases->AddCaseToQueue(id);
}

const Verbs verbs{{"given case", "n", GivenCase}};

// The preview really opens the case, because the screen reads the inventory.
const ScreenFiller caseFiller(TypeOf<NewOpenCaseScreen>(), [](UiElement& screen, const std::string& what) {
    const auto* definition = FindPreviewData(what).As<CaseData>();
    if (!definition) throw std::invalid_argument(what + " is no case");
    CaseRewardStatus status;
    status.CaseId = definition->Id();
    // These are the rewards of this very opening, so the screen shows what the manager has just
    // given out.
    status.Rewards = Application::Current().container->Get<CasesManager>().OpenCaseSpecific(status.CaseId);
    status.FirstCaseInQueue = true;
    // Only the presence of the attribute counts here, not its value.
    status.NoOpenCase = definition->GetAttribute<StaticsTag, MaxCardsAmountAttribute>() != nullptr;
    // The cast isn't checked. It holds because this filler is registered for NewOpenCaseScreen.
    static_cast<NewOpenCaseScreen&>(screen).Initialize(status);
});

}  // namespace
}  // namespace playtest
