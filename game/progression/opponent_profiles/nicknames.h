#pragma once
#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/names.h"

namespace game {

// The names of everybody who isn't the player. One that is there twice comes twice as often.
class Nicknames : public Asset {
    REFLECTED(Nicknames, Asset)
    static void Describe(Fields<Nicknames>& fields);

public:
    static const std::vector<std::string>& GetAll();

private:
    std::vector<std::string> _names;
};

}  // namespace game
