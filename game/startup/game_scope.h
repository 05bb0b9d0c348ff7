#pragma once
// The services that begin with the game, in the order in which they are initialised. content/game_scope.json lists them:
// a new feature adds a line for its manager there, behind those that it needs in its Initialize. The container makes any
// other service on its first use.
#include <memory>
#include <vector>

#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

class Installer;

class GameScope : public Component {
    REFLECTED(GameScope, Component)
    static void Describe(Fields<GameScope>& fields);

public:
    // Adds them to the run's container, where they stay until it ends.
    void Build();

    // Services first, then managers.
    std::vector<const Installer*> GetInstallers() const;

private:
    std::vector<std::shared_ptr<Installer>> _servicesInstallers;
    std::vector<std::shared_ptr<Installer>> _managersInstallers;
};

}  // namespace game
