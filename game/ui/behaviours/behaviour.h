#pragma once
// Scripted motion of the interface: lists of small steps that templates put together and that run one after another.
//
//     "_showBehaviours": [ { "type": "FadeBehaviour", "_alphaGroup": "#", "_endAlfa": 1, "_duration": 0.3 },
//                          { "type": "PlayAudioBehaviour", "_spawnItem": "UI_Open" } ]
//
// A new kind of step derives from Behaviour. It may have a Construct for the services it needs.
#include <memory>
#include <vector>

#include "engine/tasks/task.h"
#include "game/core/data_ref.h"

namespace game {

class IBehaviour {
public:
    virtual ~IBehaviour() = default;

    // True once the step has run to its end or was interrupted.
    virtual bool IsExecuted() const = 0;
    // Prepares the step for a run, and ends an older run that still goes on. The data is what the run is about, or none.
    // A step that needs it during the run stores it.
    virtual void Initialize(DataRef data) = 0;
    // Does nothing when the step is already executed.
    virtual Task<> Execute() = 0;
    // Brings an unfinished step to its end at once.
    virtual void Interrupt() = 0;
};

// ---- lists of steps: what their owners do with them

using Behaviours = std::vector<std::shared_ptr<IBehaviour>>;

void Inject(const Behaviours& steps, Container& container);
void Initialize(const Behaviours& steps, DataRef data);
// Runs the steps one after another. Instant ones are done within the call.
Task<> Execute(Behaviours steps);
// Brings all steps to their end. A run that still goes on is over within a frame.
void Interrupt(const Behaviours& steps);

// ---- kinds of steps

class Behaviour : public Object, public IBehaviour {
    REFLECTED(Behaviour, Object, IBehaviour)
public:
    bool IsExecuted() const override { return _isExecuted; }
    void Initialize(DataRef data) override;
    Task<> Execute() override;
    void Interrupt() override;

protected:
    // What it does over time, for steps that don't do it at once. Its waits take the token: they end when the step is
    // interrupted, or prepared for another run.
    virtual Task<> Run(CancelToken token);
    // Brings everything to where the step ends.
    virtual void Finish() {}

    bool _isExecuted = false;

private:
    CancelSource _run;
    int _runs = 0;
    bool _isInterrupting = false;  // true within the call of Interrupt
};

// Runs a list of steps as one step.
class ComplexBehaviour : public Behaviour {
    REFLECTED(ComplexBehaviour, Behaviour)
    static void Describe(Fields<ComplexBehaviour>& fields);

public:
    void Initialize(DataRef data) override;
    void Interrupt() override;

private:
    void Construct(Container& container);
    Task<> Run(CancelToken) override { return game::Execute(_behaviours); }

    Behaviours _behaviours;
};

class DelayBehaviour : public Behaviour {
    REFLECTED(DelayBehaviour, Behaviour)
    static void Describe(Fields<DelayBehaviour>& fields);
    Task<> Run(CancelToken token) override;

    float _delay = 0;  // seconds of game time
};

}  // namespace game
