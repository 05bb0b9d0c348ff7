#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "game/services/cheats/cheat_base.h"

namespace game {

// The config lists all cheats, in the order of the menu.
class CheatsConfig : public Asset {
    REFLECTED(CheatsConfig, Asset)
    static void Describe(Fields<CheatsConfig>& fields);

public:
    // The code that unlocks the menu is a local setting (docs/cheats.md). It is empty when none is set.
    static std::string CheatsPasscode();
    // While this is on, every cheat is reset at each start.
    static bool AutoReset();
    static void SetAutoReset(bool isOn);

    // Returns the listed cheats and the first companion that one of them brings.
    const std::vector<std::shared_ptr<CheatBase>>& Cheats();
    // A cheat that fails is logged, and the others still have their turn.
    void ForEach(const std::function<void(CheatBase&)>& action);
    void ResetData();

    bool EnabledByDefault = false;  // The menu is unlocked without the code.

private:
    std::vector<std::shared_ptr<CheatBase>> _cheats;
    std::vector<std::shared_ptr<CheatBase>> _runtimeCheats;
};

}  // namespace game
