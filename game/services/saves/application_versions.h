#pragma once
// The versions of the app that the player has run, oldest first: support wants to know.
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "game/names.h"

namespace game {

class ApplicationVersionState {
public:
    // A run of this version begins.
    void BeginSession(std::string_view version);

    std::string GetApplicationVersionHistory() const;           // "1.0 -> 1.1 -> 1.2"
    std::string GetLatestApplicationVersionTransition() const;  // "1.1 -> 1.2", "First install -> 1.0"
    // Whether this run, or the one before it, is the first one after an update.
    bool CurrentSessionHadApplicationVersionTransition() const { return _currentHadTransition; }
    bool PreviousSessionHadApplicationVersionTransition() const { return _previousHadTransition; }

    Json ToJson() const;
    void FromJson(const Json& json);  // also the older form, one version as a text

private:
    std::vector<std::string> _versions;
    bool _currentHadTransition = false;
    bool _previousHadTransition = false;
};

}  // namespace game
