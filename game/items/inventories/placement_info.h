#pragma once
#include <string>

#include "engine/base/fields.h"
#include "game/names.h"

namespace game {

// Where in the game an item was gained or spent, for analytics and for those who show it: "item_open_case".
struct PlacementInfo {
    PlacementInfo() = default;
    PlacementInfo(const char* id) : PlacementId(id) {}
    PlacementInfo(std::string id) : PlacementId(std::move(id)) {}
    static void Describe(Fields<PlacementInfo>& fields) { fields("_placementId", &PlacementInfo::PlacementId); }

    std::string PlacementId;
};

}  // namespace game
