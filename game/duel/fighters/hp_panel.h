#pragma once
// The health panel of one fighter: name, picture, power, and what a hit has taken.
#include <string>

#include "engine/scene/component.h"
#include "engine/ui/sprite.h"
#include "game/names.h"

namespace game::Legacy {

class HPPanel : public Component {
    REFLECTED(HPPanel, Component)
public:
    void SetInfo(const std::string& /*nickname*/, Sprite* /*avatar*/, int32_t /*totalCups*/) {}
    void SetMaxHP(int32_t maxHP) { _maxHP = _currentHP = maxHP; }
    void Change(int32_t currentHp) { _currentHP = currentHp; }
    int32_t MaxHP() const { return _maxHP; }
    int32_t CurrentHP() const { return _currentHP; }

private:
    int32_t _maxHP = 1;
    int32_t _currentHP = 1;
};

}  // namespace game::Legacy
