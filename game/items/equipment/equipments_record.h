#pragma once
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "game/names.h"

namespace game {

// The player's slots as the save holds them: a typed list in which each slot has its full class name and an item id.
struct EquipmentsRecord {
    struct Slot {
        std::string className;  // without its namespace and module
        int32_t itemId = 0;
    };
    std::vector<Slot> slots;

    Json ToJson() const;
    void FromJson(const Json& json);
};

}  // namespace game
