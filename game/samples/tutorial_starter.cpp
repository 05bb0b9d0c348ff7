#include "engine/base/register.h"
#include "engine/scene/component.h"
#include "game/tutorial/tutorial_manager.h"

namespace game {

// This component requests the tutorials of a sample, when all anchors and controllers of its scene are enabled.
class TutorialStarter : public Component {
    REFLECTED(TutorialStarter, Component)
    static void Describe(Fields<TutorialStarter>& fields) { FIELDS(_sequenceIds); }

    void Construct(Needs needs) { needs(_tutorialManager); }
    void OnStart() override {
        for (const std::string& sequenceId : _sequenceIds) _tutorialManager->RequestTutorialSequence(sequenceId);
    }

    std::vector<std::string> _sequenceIds;
    TutorialManager* _tutorialManager = nullptr;
};

REGISTER(TutorialStarter)

}  // namespace game
