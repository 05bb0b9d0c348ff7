#pragma once
// What lies about on the player's side of a duel, and what he has picked up.
#include "engine/scene/component.h"
#include "game/names.h"

namespace game::Legacy {

class Collectables : public Component {
    REFLECTED(Collectables, Component)
public:
    // Coins and gems of this duel. They are only counted here: the end of the duel gives them.
    int32_t MoneyPickedUp() const { return 0; }
    int32_t HardPickedUp() const { return 0; }
};

}  // namespace game::Legacy
