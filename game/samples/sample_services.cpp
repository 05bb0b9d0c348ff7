#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "game/services/installer.h"

namespace game {

// The services in this list have configs and save keys of the sample's own. Its scene gets them in place of the game's,
// so that they leave the player's own records alone. The component stands on the scene's root, where it comes first.
class SampleServices : public Component {
    REFLECTED(SampleServices, Component)
    static void Describe(Fields<SampleServices>& fields) { FIELDS(_services); }

    void Construct(Container& container) {
        for (const auto& installer : _services) installer->Install(container);
        container.Build();
    }

    std::vector<std::shared_ptr<Installer>> _services;
};
REGISTER(SampleServices)

}  // namespace game
