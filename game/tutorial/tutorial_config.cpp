/*
 * Holds the tutorial sequences as authored data and answers questions about their order and
 * priority. A sequence is a list of step names in which a step is looked up by its name, so
 * reading fails when a name occurs twice. The config offers its sequences through entries with a
 * priority or, without entries, through a plain list.
 */
#include "game/tutorial/tutorial_config.h"

#include <algorithm>

#include "engine/base/json.h"
#include "engine/base/register.h"
#include "engine/content/entries.h"

namespace game {

REGISTER(TutorialSequence)
REGISTER(TutorialConfig)

void TutorialSequence::Describe(Fields<TutorialSequence>& fields) {
    FIELDS(_id, _tutorialSteps, _activationMode, _activationCondition);
}

// Steps are found by name from the front, so a repeated one would trap the tutorial in a circle:
// in [a, b, a] the step after the second a would be b again.
void TutorialSequence::AfterRead() {
    for (auto step = _tutorialSteps.begin(); step != _tutorialSteps.end(); ++step)
        if (std::find(_tutorialSteps.begin(), step, *step) != step)
            throw FormatError("tutorial sequence [" + _id + "] has two steps [" + *step + "]");
}

std::string TutorialSequence::GetNextStep(std::string_view stepId) const {
    const auto step = std::ranges::find(_tutorialSteps, stepId);
    return step == _tutorialSteps.end() || step + 1 == _tutorialSteps.end() ? "" : step[1];
}

// A missing step counts as standing behind the last one. So an unknown stepId is before nothing,
// while each listed step is before an unknown other.
bool TutorialSequence::IsBefore(std::string_view stepId, std::string_view other) const {
    return std::ranges::find(_tutorialSteps, stepId) < std::ranges::find(_tutorialSteps, other);
}

void TutorialSequenceEntry::Describe(Fields<TutorialSequenceEntry>& fields) { FIELDS(_sequence, _priority); }

TutorialSequenceActivationMode TutorialSequenceEntry::ActivationMode() const {
    return _sequence ? _sequence->ActivationMode() : TutorialSequenceActivationMode::Manual;
}
void TutorialSequenceEntry::SetActivationMode(TutorialSequenceActivationMode mode) {
    if (_sequence) _sequence->SetActivationMode(mode);
}
void TutorialSequenceEntry::SetActivationCondition(std::shared_ptr<Condition> condition) {
    if (_sequence) _sequence->SetActivationCondition(std::move(condition));
}

void TutorialConfig::Describe(Fields<TutorialConfig>& fields) {
    FIELDS(_tutorialDatabaseKey, _tutorialSequences);
    fields("_tutorialSequenceEntries", &TutorialConfig::_tutorialSequenceEntries, Use::Authored, &Gathered);
}

std::vector<const TutorialSequence*> TutorialConfig::TutorialSequences() const {
    std::vector<const TutorialSequence*> sequences;
    for (const TutorialSequenceEntry& entry : _tutorialSequenceEntries) sequences.push_back(entry._sequence.Get());
    // One entry is enough to hide the plain list, even an entry without a sequence, because the
    // empty slots are removed only afterwards.
    if (sequences.empty())
        for (const auto& sequence : _tutorialSequences) sequences.push_back(sequence.Get());
    std::erase(sequences, nullptr);
    return sequences;
}

int TutorialConfig::GetPriority(std::string_view sequenceId) const {
    for (const auto& [sequence, priority] : _tutorialSequenceEntries)
        if (sequence && sequence->Id() == sequenceId) return priority;
    return 0;
}

}  // namespace game
