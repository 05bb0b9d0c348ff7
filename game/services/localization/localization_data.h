#pragma once
// All texts of the game, by key and language: content/texts.json.
#include <string>
#include <vector>

#include "engine/base/map.h"
#include "engine/content/asset.h"
#include "game/names.h"

namespace game {

class LocalizationData : public Asset {
    REFLECTED(LocalizationData, Asset)
    static void Describe(Fields<LocalizationData>& fields);

public:
    void AfterRead();

    std::vector<std::string> languageCodes;                   // upper case, such as "EN"
    Map<std::string, std::vector<std::string>> translations;  // by key: a text for each language, in that order
};

}  // namespace game
