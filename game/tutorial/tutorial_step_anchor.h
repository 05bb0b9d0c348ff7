#pragma once
// Stands in a scene for one step of a tutorial: does what belongs to the step while that is played, and tells when it is
// done. There may be several for one step, and none as long as its screen isn't there.
#include <string>

#include "engine/scene/component.h"
#include "game/tokens/tokens_config.h"

namespace game {

class Condition;
class InputManager;
class Interactable;
class NarrativeManager;
class TokensManager;
class TutorialManager;

// Something that an anchor does, such as pointing at a button.
class ITutorialStepBehavior {
public:
    virtual ~ITutorialStepBehavior() = default;
    virtual void Activate() = 0;
    virtual void Deactivate() = 0;
};

// Decides, when a step begins, whether its tutorial is still needed.
class IExtraCondition {
public:
    virtual ~IExtraCondition() = default;
    // Returns true when this call has completed the tutorial.
    virtual bool Check() = 0;
};

// The base class never ends its step. The derived classes differ in what ends it.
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

    TutorialManager* _tutorialManager = nullptr;

private:
    void Construct(Needs needs, Container& container);

    std::string _id;
    std::vector<std::shared_ptr<ITutorialStepBehavior>> _tutorialStepBehaviors;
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

// The step is done when the condition comes true, or at once when it holds. The condition serves for one step only.
class TutorialStepConditionAnchor : public TutorialStepAnchor {
    REFLECTED(TutorialStepConditionAnchor, TutorialStepAnchor)
    static void Describe(Fields<TutorialStepConditionAnchor>& fields);

public:
    void Activate() override;

private:
    void Construct(Container& container);

    std::shared_ptr<Condition> _condition;
    Subscription _onSatisfied;
};

// The step plays a dialogue and is done when that has ended.
class TutorialStepDialogueAnchor : public TutorialStepAnchor {
    REFLECTED(TutorialStepDialogueAnchor, TutorialStepAnchor)
    static void Describe(Fields<TutorialStepDialogueAnchor>& fields);

public:
    void Activate() override;

private:
    void Construct(Needs needs) { needs(_narrativeManager); }
    void DialogueComplete() { Complete(); }

    std::string _dialogueId;
    NarrativeManager* _narrativeManager = nullptr;
};

// The step is done when the player clicks the interactable.
class TutorialStepInteractableAnchor : public TutorialStepAnchor {
    REFLECTED(TutorialStepInteractableAnchor, TutorialStepAnchor)
    static void Describe(Fields<TutorialStepInteractableAnchor>& fields);

public:
    void Activate() override;
    void Deactivate() override;

private:
    Ref<Interactable> _interactable;
    Subscription _onClick;
};

// The step is done when a finger comes down anywhere.
class TutorialStepTapAnchor : public TutorialStepAnchor {
    REFLECTED(TutorialStepTapAnchor, TutorialStepAnchor)

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_inputManager); }

    InputManager* _inputManager = nullptr;
};

// The step is done when a collider enters the trigger of this object.
class TutorialStepTriggerAnchor : public TutorialStepAnchor {
    REFLECTED(TutorialStepTriggerAnchor, TutorialStepAnchor)

public:
    void Activate() override;
    void Deactivate() override;

protected:
    void OnTriggerEnter(Collider& other) override;

private:
    bool _activated = false;
};

// The step is done some seconds after another sequence is passed.
class TutorialStepTutorialAnchor : public TutorialStepAnchor {
    REFLECTED(TutorialStepTutorialAnchor, TutorialStepAnchor)
    static void Describe(Fields<TutorialStepTutorialAnchor>& fields);

public:
    void Activate() override;
    void Deactivate() override;

private:
    Task<> ForceComplete();

    std::string _sequenceId;
    int32_t _delaySeconds = 0;
    bool _neenCheckCondition = false;  // When this is set, the extra condition is asked first.
    Ref<IExtraCondition> _extraCondition;
    Subscription _onSequenceCompleted;
};

}  // namespace game
