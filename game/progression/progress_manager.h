#pragma once
#include <string>

#include "engine/base/type.h"
#include "game/names.h"

namespace game {

// The player's level, name and picture.
class ProgressManager : public Object {
    REFLECTED(ProgressManager, Object)
public:
    const std::string& PlayerName() const { return _playerName; }
    int32_t AvatarId() const { return 0; }

private:
    std::string _playerName = "Player#5294";
};

}  // namespace game
