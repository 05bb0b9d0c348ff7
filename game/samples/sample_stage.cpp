#include "engine/base/register.h"
#include "engine/render/graphics.h"
#include "game/names.h"

namespace game {

// The component gives a sample scene its sky, its ambient light and its haze.
class SampleStage : public Component {
    REFLECTED(SampleStage, Component)
    static void Describe(Fields<SampleStage>& fields) { FIELDS(_environment); }

    // Components that are created after the stage find its sky in force.
    void OnCreate() override { Graphics::Current().environment = _environment; }

    Environment _environment;
};
REGISTER(SampleStage)

}  // namespace game
