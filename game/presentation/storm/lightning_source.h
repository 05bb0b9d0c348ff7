#pragma once
// An arena is built long after the scene that has the lightning, so the two meet in the DataManager.
#include "game/presentation/storm/lightning_controller.h"
#include "game/services/scene_data/data_providers.h"

namespace game {

class LightningProvider : public DataProvider<LightningController> {
    REFLECTED(LightningProvider, DataProvider<LightningController>)
};

// Gives the sun on its object to the controller that is published as "Lightning", and tells it whether a storm rages
// here. It does nothing in a scene without one, such as the menu.
class LightningSource : public Component {
    REFLECTED(LightningSource, Component)
    static void Describe(Fields<LightningSource>& fields);

protected:
    void OnStart() override;

private:
    void Construct(Needs needs) { needs.IfThere(_dataManager); }

    bool _isStormy = false;
    DataManager* _dataManager = nullptr;
};

}  // namespace game
