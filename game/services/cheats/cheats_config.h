#pragma once
// The cheats that testers can use.
#include <memory>
#include <vector>

#include "engine/content/asset.h"
#include "game/names.h"

namespace game {

class Screen;

class CheatBase : public Asset {
    REFLECTED(CheatBase, Asset)
public:
    // Adds the cheat's controls to the game's page of the debug screen. A cheat without controls isn't shown there.
    virtual void CreateKelvaraDebugView(Screen& /*screen*/) {}
};

class CheatsConfig : public Asset {
    REFLECTED(CheatsConfig, Asset)
    static void Describe(Fields<CheatsConfig>& fields);

public:
    const std::vector<std::shared_ptr<CheatBase>>& Cheats() const { return _cheats; }

private:
    std::vector<std::shared_ptr<CheatBase>> _cheats;
};

}  // namespace game
