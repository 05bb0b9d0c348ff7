#include "game/tutorial/tutorial_config.h"

#include <algorithm>

#include "engine/base/json.h"
#include "engine/base/register.h"

namespace game {

REGISTER(TutorialSequence)
REGISTER(TutorialConfig)

void TutorialSequence::Describe(Fields<TutorialSequence>& fields) {
    fields("_id", &TutorialSequence::_id)("_tutorialSteps", &TutorialSequence::_tutorialSteps);
    fields("_activationMode", &TutorialSequence::_activationMode);
    fields("_activationCondition", &TutorialSequence::_activationCondition);
}

void TutorialSequence::AfterRead() {
    for (auto step = _tutorialSteps.begin(); step != _tutorialSteps.end(); ++step)
        if (std::find(_tutorialSteps.begin(), step, *step) != step)
            throw FormatError("tutorial sequence [" + _id + "] has two steps [" + *step + "]");
}

std::string TutorialSequence::GetNextStep(std::string_view stepId) const {
    const auto step = std::ranges::find(_tutorialSteps, stepId);
    return step == _tutorialSteps.end() || step + 1 == _tutorialSteps.end() ? "" : step[1];
}

bool TutorialSequence::IsBefore(std::string_view stepId, std::string_view other) const {
    return std::ranges::find(_tutorialSteps, stepId) < std::ranges::find(_tutorialSteps, other);
}

void TutorialSequenceEntry::Describe(Fields<TutorialSequenceEntry>& fields) {
    fields("_sequence", &TutorialSequenceEntry::_sequence)("_priority", &TutorialSequenceEntry::_priority);
}

void TutorialConfig::Describe(Fields<TutorialConfig>& fields) {
    fields("_tutorialDatabaseKey", &TutorialConfig::_tutorialDatabaseKey);
    fields("_tutorialSequenceEntries", &TutorialConfig::_tutorialSequenceEntries);
}

void TutorialConfig::AfterRead() {
    std::erase_if(_tutorialSequenceEntries, [](const TutorialSequenceEntry& entry) { return !entry._sequence; });
}

int TutorialConfig::GetPriority(std::string_view sequenceId) const {
    for (const auto& [sequence, priority] : _tutorialSequenceEntries)
        if (sequence->Id() == sequenceId) return priority;
    return 0;
}

}  // namespace game
