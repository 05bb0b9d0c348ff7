#pragma once
// The component deactivates its object while a tutorial is still to come, so that a new player isn't distracted by it.
// It decides when the object is enabled, and doesn't bring it back by itself.
#include <string>

#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

class TutorialManager;

class HiddenUntilTutorial : public Component {
    REFLECTED(HiddenUntilTutorial, Component)
    static void Describe(Fields<HiddenUntilTutorial>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_tutorialManager); }

    std::string _sequenceId;
    const TutorialManager* _tutorialManager = nullptr;
};

}  // namespace game
