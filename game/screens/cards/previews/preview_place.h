#pragma once
#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

class DataManager;

// Several previews of one template may be shown at once, and none may see the models of another. This component moves
// its object aside to a place that no other has. It must come before the container among the object's components,
// because the container remembers where it was created.
class PreviewPlace : public Component {
    REFLECTED(PreviewPlace, Component)
protected:
    void OnCreate() override;

private:
    void Construct(Needs needs) { needs(_dataManager); }

    DataManager* _dataManager = nullptr;
};

}  // namespace game
