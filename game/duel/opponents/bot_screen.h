#pragma once
// What the hiding opponent sees and plans, for developers. The opponent writes into the record while a scene has one:
//
//     if (BotScreen* screen = BS::S()) screen->DistanceToZone = distance;
//
// ./play --show samples/bot_screen plays the game with the record in a corner.
#include "engine/scene/component.h"
#include "game/duel/opponents/bot_reasons.h"
#include "game/duel/opponents/scanners/visible_level.h"
#include "game/names.h"

namespace engine {
class Label;
}

namespace game::Legacy {

class BotScreen : public Component {
    REFLECTED(BotScreen, Component)
    static void Describe(Fields<BotScreen>& fields);

public:
    int32_t ViziblePoints = 0;  // cells from which he can be hit
    VisibleLevel Visible = VisibleLevel::Hidden;
    BotActionReason ActionReason = BotActionReason::StartIntention;
    bool WantToChangeBlock = false;
    Legacy::ExpStrategy ExpStrategy = Legacy::ExpStrategy::HideNearby;  // what he did when he was last seen
    float DistanceToZone = 0;                                           // metres to the best cover at that time
    float nextRunPose = 0;                                              // the x that he last ran to

protected:
    void OnEnable() override;
    void OnStart() override;
    void OnLateUpdate() override;

private:
    Ref<Label> _label;             // shows the record; may be none
    bool _outlastsScenes = false;  // it goes on through all duels of the run
};

// Finds the record without a search through the scenes: a record announces itself here.
class BS : public Object {
    REFLECTED(BS, Object)
public:
    static BotScreen* S();  // or none

private:
    friend class BotScreen;
    static BS& Current();

    Ref<BotScreen> _screen;
};

}  // namespace game::Legacy
