#include "game/services/saves/application_versions.h"

namespace game {

void ApplicationVersionState::BeginSession(std::string_view version) {
    _previousHadTransition = _currentHadTransition;
    _currentHadTransition = !_versions.empty() && _versions.back() != version;
    if (_versions.empty() || _currentHadTransition) _versions.emplace_back(version);
}

std::string ApplicationVersionState::GetApplicationVersionHistory() const {
    std::string text;
    for (const std::string& version : _versions) (text += text.empty() ? "" : " -> ") += version;
    return text;
}

std::string ApplicationVersionState::GetLatestApplicationVersionTransition() const {
    if (_versions.empty()) return {};
    const size_t count = _versions.size();
    return (count == 1 ? "First install" : _versions[count - 2]) + " -> " + _versions[count - 1];
}

Json ApplicationVersionState::ToJson() const {
    return Json::Map{{"VersionHistory", Json::List(_versions.begin(), _versions.end())},
                     {"LastSessionHadVersionTransition", _currentHadTransition}};
}

void ApplicationVersionState::FromJson(const Json& json) {
    *this = {};
    const auto add = [this](const std::string& version) {
        const bool isBlank = version.find_first_not_of(" \t\r\n") == version.npos;
        if (!isBlank && (_versions.empty() || _versions.back() != version)) _versions.push_back(version);
    };
    if (json.IsText()) return add(json.GetText());
    if (json["VersionHistory"].IsList())
        for (const Json& version : json["VersionHistory"].GetList()) add(version.IsNull() ? "" : version.GetText());
    if (const Json* flag = json.Find("LastSessionHadVersionTransition")) _currentHadTransition = flag->GetBool();
}

}  // namespace game
