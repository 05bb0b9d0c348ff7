#pragma once
#include "engine/scene/component.h"
#include "game/ui/behaviours/behaviour.h"

namespace game {

// Holds a sequence and another one that may run in its place. Initialize before each run.
class BehavioursController : public Component {
    REFLECTED(BehavioursController, Component)
    static void Describe(Fields<BehavioursController>& fields);

public:
    void Initialize(DataRef data) { game::Initialize(_behaviours, data); }
    void InitializeSpecial(DataRef data) { game::Initialize(_specialBehaviours, data); }
    // These start a run, which goes on by itself.
    void Execute() { game::Execute(_behaviours).Forget(); }
    void ExecuteSpecial() { game::Execute(_specialBehaviours).Forget(); }
    void Interrupt() { game::Interrupt(_behaviours); }               // only the main list
    const Behaviours& GetBehaviours() const { return _behaviours; }  // the main list

private:
    void Construct(Container& container);

    Behaviours _behaviours, _specialBehaviours;
};

}  // namespace game
