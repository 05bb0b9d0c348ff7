#pragma once
#include "engine/scene/component.h"
#include "game/items/equipment_readiness.h"

namespace game {

// A figure that wears what its template gives it: it is ready at once.
class DressedFigure : public Component, public IEquipmentReadiness {
    REFLECTED(DressedFigure, Component)
public:
    bool IsReady() const override { return true; }

protected:
    void OnEnable() override { EquipmentReadiness::Register(*this); }
    void OnDisable() override { EquipmentReadiness::Unregister(*this); }
};

}  // namespace game
