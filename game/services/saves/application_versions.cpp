/*
 * Turns the version record into JSON and back, and tidies the list as it is read.
 */
#include "game/services/saves/application_versions.h"

#include "engine/base/strings.h"

namespace game {

Json ApplicationVersionState::ToJson() const {
    return Json::Map{{"VersionHistory", Json::List(VersionHistory.begin(), VersionHistory.end())},
                     {"LastSessionHadVersionTransition", LastSessionHadVersionTransition}};
}

void ApplicationVersionState::FromJson(const Json& json) {
    *this = {};
    // Compares with the last kept entry only: 1.0, 1.0, 1.1, 1.0 becomes 1.0, 1.1, 1.0, so a
    // return to an older version stays visible.
    const auto add = [this](const std::string& version) {
        const bool isBlank = IsBlank(version);
        if (!isBlank && (VersionHistory.empty() || VersionHistory.back() != version)) VersionHistory.push_back(version);
    };
    // The older form carries no flag, which stays false from the reset above.
    if (json.IsText()) return add(json.GetText());
    if (json["VersionHistory"].IsList())
        for (const Json& version : json["VersionHistory"].GetList()) add(version.IsNull() ? "" : version.GetText());
    if (const Json* flag = json.Find("LastSessionHadVersionTransition"))
        LastSessionHadVersionTransition = flag->GetBool();
}

}  // namespace game
