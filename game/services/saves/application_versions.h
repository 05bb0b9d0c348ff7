#pragma once
// The saved record of the versions of the app that the player has run. Support reads it.
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "game/names.h"

namespace game {

struct ApplicationVersionState {
    std::vector<std::string> VersionHistory;  // oldest first
    bool LastSessionHadVersionTransition = false;

    Json ToJson() const;
    // Drops blank and repeated entries. It also reads the older form, which is one version as a text.
    void FromJson(const Json& json);
};

}  // namespace game
