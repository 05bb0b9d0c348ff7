#pragma once
// The tutorials that there are: sequences of steps, each known by a name.
#include <memory>
#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/config/condition.h"

namespace game {

enum class TutorialSequenceActivationMode : int32_t {
    Manual,            // by whoever asks for it
    WithoutCondition,  // when the game starts
    Condition,         // when its condition comes true, after the first duel's tutorial
};

class TutorialSequence : public Object {
    REFLECTED(TutorialSequence, Object)
    static void Describe(Fields<TutorialSequence>& fields);
    void AfterRead();

public:
    const std::string& Id() const { return _id; }
    const std::vector<std::string>& TutorialSteps() const { return _tutorialSteps; }
    TutorialSequenceActivationMode ActivationMode() const { return _activationMode; }
    const Condition* ActivationCondition() const { return _activationCondition.get(); }  // or none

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

struct TutorialSequenceEntry {
    std::shared_ptr<TutorialSequence> _sequence;
    int _priority = 0;  // of those that wait, the highest comes first
    static void Describe(Fields<TutorialSequenceEntry>& fields);
};

class TutorialConfig : public Asset {
    REFLECTED(TutorialConfig, Asset)
    static void Describe(Fields<TutorialConfig>& fields);
    void AfterRead();

public:
    // Where the passed ones are saved.
    const std::string& TutorialDatabaseKey() const { return _tutorialDatabaseKey; }
    const std::vector<TutorialSequenceEntry>& TutorialSequenceEntries() const { return _tutorialSequenceEntries; }
    int GetPriority(std::string_view sequenceId) const;  // 0 for one that isn't there

private:
    std::string _tutorialDatabaseKey;
    std::vector<TutorialSequenceEntry> _tutorialSequenceEntries;
};

}  // namespace game
