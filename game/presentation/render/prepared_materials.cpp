#include "engine/base/register.h"
#include "engine/render/graphics.h"
#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

// Names materials of things that come later, such as effects. Their shaders are compiled with its scene, behind the
// loading screen, and not when the player first sees them.
class PreparedMaterials : public Component {
    REFLECTED(PreparedMaterials, Component)
    static void Describe(Fields<PreparedMaterials>& fields) { FIELDS(_materials); }

protected:
    void OnStart() override {
        for (const Ref<Material>& material : _materials) Graphics::Current().Prepare(*material);
    }

private:
    std::vector<Ref<Material>> _materials;
};
REGISTER(PreparedMaterials)

}  // namespace game
