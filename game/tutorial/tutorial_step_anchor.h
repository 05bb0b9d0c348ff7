#pragma once
// Stands in a scene for one step of a tutorial: does what belongs to the step while that is played, and tells when it is
// done. There may be several for one step, and none as long as its screen isn't there.
#include <string>

#include "engine/scene/component.h"
#include "game/tokens/tokens_config.h"

namespace game {

class TokensManager;
class TutorialManager;

// Something that an anchor does, such as pointing at a button.
class ITutorialStepBehavior {
public:
    virtual ~ITutorialStepBehavior() = default;
    virtual void Activate() = 0;
    virtual void Deactivate() = 0;
};

class TutorialStepAnchor : public Component {
    REFLECTED(TutorialStepAnchor, Component)
    static void Describe(Fields<TutorialStepAnchor>& fields);

public:
    const std::string& Id() const { return _id; }  // of the step

    // The step begins and ends.
    virtual void Activate();
    virtual void Deactivate();
    // Whether the player sees something of the active step. The menu blocks his input while he does not.
    virtual bool IsSeenByPlayer() const { return true; }

protected:
    void OnEnable() override;
    void OnDisable() override;
    // The step is done; nothing when it isn't being played.
    void Complete();

private:
    void Construct(Needs needs, Container& container);

    std::string _id;
    std::vector<std::shared_ptr<ITutorialStepBehavior>> _tutorialStepBehaviors;
    TutorialManager* _tutorialManager = nullptr;
};

// Done after a while.
class TutorialStepAutoAnchor : public TutorialStepAnchor {
    REFLECTED(TutorialStepAutoAnchor, TutorialStepAnchor)
    static void Describe(Fields<TutorialStepAutoAnchor>& fields);

public:
    void Activate() override;

private:
    Task<> CompleteLater();
    float _delay = 0;  // seconds of game time
};

// Done when a token is registered, also one that is held already.
class TutorialStepTokenAnchor : public TutorialStepAnchor {
    REFLECTED(TutorialStepTokenAnchor, TutorialStepAnchor)
    static void Describe(Fields<TutorialStepTokenAnchor>& fields);

public:
    void Activate() override;
    void Deactivate() override;

private:
    void Construct(Needs needs) { needs(_tokensManager); }

    TokenRef _tokenId;
    TokensManager* _tokensManager = nullptr;
    Subscription _onToken;
};

}  // namespace game
