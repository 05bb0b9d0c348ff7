#pragma once
// The tutorials that there are: sequences of steps, each known by a name.
#include <memory>
#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/conditions/condition.h"

namespace game {

enum class TutorialSequenceActivationMode : int32_t {
    Manual,            // by whoever asks for it
    WithoutCondition,  // when the game starts
    Condition,         // when its condition comes true, after the first duel's tutorial
};

class TutorialSequence : public Asset {
    REFLECTED(TutorialSequence, Asset)
    static void Describe(Fields<TutorialSequence>& fields);
    void AfterRead();

public:
    const std::string& Id() const { return _id; }
    const std::vector<std::string>& TutorialSteps() const { return _tutorialSteps; }
    TutorialSequenceActivationMode ActivationMode() const { return _activationMode; }
    const Condition* ActivationCondition() const { return _activationCondition.get(); }  // or none
    bool HasActivationCondition() const { return _activationMode == TutorialSequenceActivationMode::Condition; }
    void SetActivationMode(TutorialSequenceActivationMode mode) { _activationMode = mode; }
    void SetActivationCondition(std::shared_ptr<Condition> condition) { _activationCondition = std::move(condition); }

    // Empty behind the last one and for one that isn't there.
    std::string GetNextStep(std::string_view stepId) const;
    // Whether one step comes before the other.
    bool IsBefore(std::string_view stepId, std::string_view other) const;

private:
    std::string _id;
    std::vector<std::string> _tutorialSteps;  // in the order in which they are played
    TutorialSequenceActivationMode _activationMode = TutorialSequenceActivationMode::WithoutCondition;
    std::shared_ptr<Condition> _activationCondition;
};

// A sequence with its priority. The accessors read and write through to the sequence, which may be missing.
struct TutorialSequenceEntry {
    Ref<TutorialSequence> _sequence;
    int _priority = 0;  // of those that wait, the highest comes first
    static void Describe(Fields<TutorialSequenceEntry>& fields);

    bool IsSequenceMissing() const { return !_sequence; }
    bool IsActivationConditionHidden() const { return !_sequence || !_sequence->HasActivationCondition(); }
    std::string SequenceId() const { return _sequence ? _sequence->Id() : ""; }
    TutorialSequenceActivationMode ActivationMode() const;  // Manual without a sequence
    const Condition* ActivationCondition() const { return _sequence ? _sequence->ActivationCondition() : nullptr; }
    void SetActivationMode(TutorialSequenceActivationMode mode);
    void SetActivationCondition(std::shared_ptr<Condition> condition);
};

class TutorialConfig : public Asset {
    REFLECTED(TutorialConfig, Asset)
    static void Describe(Fields<TutorialConfig>& fields);

public:
    // Where the passed ones are saved.
    const std::string& TutorialDatabaseKey() const { return _tutorialDatabaseKey; }
    const std::vector<TutorialSequenceEntry>& TutorialSequenceEntries() const { return _tutorialSequenceEntries; }
    // The sequences of the entries, or those of the plain list when there is no entry. Empty slots are skipped.
    std::vector<const TutorialSequence*> TutorialSequences() const;
    int GetPriority(std::string_view sequenceId) const;  // 0 for a sequence without an entry

private:
    std::string _tutorialDatabaseKey;
    std::vector<TutorialSequenceEntry> _tutorialSequenceEntries;
    std::vector<Ref<TutorialSequence>> _tutorialSequences;  // the older form, without priorities
};

}  // namespace game
