#pragma once
#include "engine/scene/container.h"
#include "game/names.h"

namespace game {

// Reads all formulas at the start, so that their mistakes show then and no number has to wait for one later.
class AttributeFormulaManager : public Object, public IInitializable {
    REFLECTED(AttributeFormulaManager, Object, IInitializable)
public:
    bool FormulasReady() const { return _formulasReady; }
    void Initialize() override;

private:
    bool _formulasReady = false;
};

}  // namespace game
