#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/names.h"

namespace game {

// Names templates, so that they are read with its scene, behind the loading screen, and not in the middle of an
// animation. They stay in memory for the rest of the run.
class PreloadedTemplates : public Component {
    REFLECTED(PreloadedTemplates, Component)
    static void Describe(Fields<PreloadedTemplates>& fields) { FIELDS(_templates); }

    std::vector<Ref<SceneObject>> _templates;
};
REGISTER(PreloadedTemplates)

}  // namespace game
