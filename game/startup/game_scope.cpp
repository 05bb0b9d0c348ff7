/*
 * Collects the configured installers, lets each one add to the run's container, and then builds
 * that container and logs the names of the services it returns. All installers run before the
 * container is built.
 */
#include "game/startup/game_scope.h"

#include "engine/application.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "game/services/installer.h"

namespace game {

REGISTER(GameScope)
void GameScope::Describe(Fields<GameScope>& fields) { FIELDS(_servicesInstallers, _managersInstallers); }

std::vector<const Installer*> GameScope::GetInstallers() const {
    // The raw pointers stay owned by the two lists, so the result is good only while this
    // component lives and its lists are unchanged.
    std::vector<const Installer*> all;
    for (const auto* list : {&_servicesInstallers, &_managersInstallers})
        for (const auto& installer : *list) all.push_back(installer.get());
    return all;
}

void GameScope::Build() {
    Container& container = *Application::Current().container;
    for (const Installer* installer : GetInstallers()) installer->Install(container);
    std::string names;
    for (const Type* service : container.Build()) names += (names.empty() ? "" : ", ") + std::string(service->name);
    Log::Info("[Start] initialised: " + names);
}

}  // namespace game
