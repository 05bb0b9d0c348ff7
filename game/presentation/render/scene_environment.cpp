#include "engine/base/register.h"
#include "engine/render/graphics.h"
#include "game/names.h"

namespace game {

// The component gives a scene its sky, its ambient light and its haze. They stay until another scene sets its own.
class SceneEnvironment : public Component {
    REFLECTED(SceneEnvironment, Component)
    static void Describe(Fields<SceneEnvironment>& fields) { FIELDS(_environment); }

    // Components that are created after this one find its sky in force.
    void OnCreate() override { Graphics::Current().environment = _environment; }

    Environment _environment;
};
REGISTER(SceneEnvironment)

}  // namespace game
