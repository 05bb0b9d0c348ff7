/*
 * Walks through a dialogue by index and raises an event for each step, without performing any
 * itself. The loop closes through the view: when a step is over, it calls PlayNextStep, which
 * announces the next one or, past the last, hides. Play stores the callback and the dialogue
 * before the first step, because the walk can end within that same call.
 */
#include "game/tutorial/narrative/narrative_manager.h"

#include <algorithm>
#include <cctype>

#include "engine/application.h"
#include "engine/base/log.h"
#include "engine/base/register.h"

namespace game {

REGISTER(INarrativeStep)
REGISTER(NarrativeDialogData)
REGISTER(NarrativeGlobalConfig)
REGISTER(NarrativeEvents)
REGISTER(NarrativeManager)

void INarrativeStep::Describe(Fields<INarrativeStep>& fields) { FIELDS(Name); }
void NarrativeDialogData::Describe(Fields<NarrativeDialogData>& fields) { FIELDS(ID, NarrativeSteps); }
void NarrativeGlobalConfig::Describe(Fields<NarrativeGlobalConfig>& fields) { FIELDS(Dialogs); }

NarrativeEvents& NarrativeEvents::Current() {
    return Application::Current().container->GetOrRegister<NarrativeEvents>();
}

void NarrativeManager::Construct(Needs needs) {
    needs(Config, _objectResolver);
    // The steps come from content, so whatever they need is injected here, before one can be
    // triggered.
    for (const auto& dialog : Config->Dialogs)
        for (const auto& step : dialog->NarrativeSteps) _objectResolver->Inject(*step);
}

void NarrativeManager::Play(std::string_view textId, std::function<void()> callback) {
    // std::tolower is undefined for negative values, so the letters pass as unsigned char.
    const auto toLower = [](unsigned char letter) { return std::tolower(letter); };
    const auto found = std::ranges::find_if(Config->Dialogs, [&](const Ref<NarrativeDialogData>& dialog) {
        return std::ranges::equal(dialog->ID, textId, {}, toLower, toLower);
    });
    if (found == Config->Dialogs.end()) Log::Error("could not find dialog " + std::string(textId));
    Play(found == Config->Dialogs.end() ? nullptr : found->Get(), std::move(callback));
}

void NarrativeManager::Play(NarrativeDialogData* dialog, std::function<void()> callback) {
    if (!dialog) {
        if (callback) callback();
        return;
    }
    _callback = std::move(callback);
    _currentDialog = dialog;
    NarrativeEvents::Current().OnNarrativeView.Raise(true);
    _dialogStep = 0;
    PlayNextStep();
}

void NarrativeManager::PlayNextStep() {
    if (!_currentDialog) return;
    NarrativeEvents& events = NarrativeEvents::Current();
    // With three steps, the fourth call finds the index at 3 and hides.
    if (_dialogStep >= std::ssize(_currentDialog->NarrativeSteps) || events.viewCount == 0) return Hide();
    events.OnStep.Raise(*_currentDialog->NarrativeSteps[_dialogStep]);
    ++_dialogStep;
}

void NarrativeManager::Hide() {
    // Cleared first, so that a PlayNextStep during the closing event does nothing.
    _currentDialog = nullptr;
    NarrativeEvents::Current().OnNarrativeView.Raise(false);
    // The callback may start the next dialogue.
    if (const auto callback = std::exchange(_callback, nullptr)) callback();
}

}  // namespace game
