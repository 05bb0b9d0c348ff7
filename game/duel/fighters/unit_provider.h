#pragma once
#include "game/duel/fighters/unit.h"
#include "game/services/scene_data/data_providers.h"

namespace game {

// Publishes a fighter of a duel: "Player" or "Enemy".
class UnitProvider : public DataProvider<Legacy::Unit> {
    REFLECTED(UnitProvider, DataProvider<Legacy::Unit>)
};

}  // namespace game
