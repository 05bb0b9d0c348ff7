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
#include "game/ui/framework/data_ref.h"

namespace game {

class IBehaviour {
public:
    virtual ~IBehaviour() = default;

    // It has reached its end, or was brought there.
    virtual bool IsExecuted() const = 0;
    // Before each run; an older one that still goes on ends there. The data is what the run is about, or none;
    // a step that needs it during the run stores it.
    virtual void Initialize(DataRef data) = 0;
    // Nothing more happens to one that is executed.
    virtual Task<> Execute() = 0;
    // Jumps to its end.
    virtual void Interrupt() = 0;
};

// ---- lists of steps: what their owners do with them

using Behaviours = std::vector<std::shared_ptr<IBehaviour>>;

void Inject(const Behaviours& steps, Container& container);
void Initialize(const Behaviours& steps, DataRef data);
// One after another; instant ones within the call.
Task<> Execute(Behaviours steps);
// A run that goes on is over within a frame: all steps are at their end.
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

// A list as one step.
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
