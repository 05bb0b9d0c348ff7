/*
 * Registers the service that the content names, together with the assets meant for it.
 */
#include "game/services/installer.h"

#include <stdexcept>

#include "engine/base/register.h"
#include "engine/scene/container.h"

namespace game {

REGISTER(Installer)
void Installer::Describe(Fields<Installer>& fields) {
    fields("service", &Installer::_service);
    fields("with", &Installer::_with);
}

void Installer::Install(Container& container) const {
    if (!_service) throw std::logic_error("an installer names no service");
    auto registration = container.Register(*_service);
    // The assets are loaded at installation and attached to this registration, so other services
    // don't get them through it.
    for (const AssetReference<Object>& given : _with) registration.With(given.Load());
}

}  // namespace game
