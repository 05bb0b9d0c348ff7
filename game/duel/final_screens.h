#pragma once
// The end of every duel: books what it has brought, and shows it.
#include "engine/scene/component.h"
#include "game/names.h"

namespace game::Legacy {

class FinalScreens : public Component {
    REFLECTED(FinalScreens, Component)
public:
    // The first call counts, whoever else may call it.
    void Show(bool /*victory*/) {}
};

}  // namespace game::Legacy
