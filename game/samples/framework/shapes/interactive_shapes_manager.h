#pragma once
// The manager pairs the shapes of a scene with the units that work on them (docs/units.md).
#include <vector>

#include "engine/base/register.h"
#include "engine/space/shapes.h"
#include "game/core/attributes/attribute_handler.h"
#include "game/services/scene_data/data_manager.h"

namespace game {

class InteractiveShapeController;
class ShapeAbsorptionController;

class InteractiveShapesManager : public Component {
    REFLECTED(InteractiveShapesManager, Component)
public:
    static constexpr std::string_view DataID = "InteractiveShapesManager";

    void Add(InteractiveShapeController& shape);
    void Remove(InteractiveShapeController& shape);
    void Add(ShapeAbsorptionController& absorber);
    void Remove(ShapeAbsorptionController& absorber);

    // The unit digs half a second later, if the last of the shapes below it has enough to dig.
    void TryDig(ShapeAbsorptionController& absorber);

protected:
    void OnUpdate() override;

private:
    void Construct(DataManager& dataManager);
    Task<> Dig(Ref<ShapeAbsorptionController> absorber);
    std::vector<Ref<InteractiveShapeController>> GetShapesBelow(const ShapeAbsorptionController& absorber) const;

    std::vector<Ref<InteractiveShapeController>> _shapesList;
    std::vector<Ref<ShapeAbsorptionController>> _absorbersList;
    SequenceId _digRoutine = 0;
};

// A shape or an absorber is on the list of the scene's manager while it is enabled, whichever of them comes first.
template <class T>
class ShapesMember : public Component {
    REFLECTED_TEMPLATE(ShapesMember, Component)

protected:
    void OnEnable() override {
        using Manager = InteractiveShapesManager;
        Join(_dataManager->GetData<Manager>(Manager::DataID));
        WhileEnabled(_dataManager->SubscribeToDataUpdates<Manager>(Manager::DataID,
                                                                   [this](Manager* manager) { Join(manager); }));
    }
    void OnDisable() override { Join(nullptr); }

    Ref<InteractiveShapesManager> _interactiveShapesManager;

private:
    void Construct(Needs needs) { needs(_dataManager); }
    void Join(InteractiveShapesManager* manager) {
        if (_interactiveShapesManager) _interactiveShapesManager->Remove(static_cast<T&>(*this));
        _interactiveShapesManager = manager;
        if (manager) manager->Add(static_cast<T&>(*this));
    }

    DataManager* _dataManager = nullptr;
};

// The controller lets a unit absorb the shapes that it moves over, and dig where it stops.
class ShapeAbsorptionController : public ShapesMember<ShapeAbsorptionController> {
    REFLECTED(ShapeAbsorptionController, ShapesMember<ShapeAbsorptionController>)
    static void Describe(Fields<ShapeAbsorptionController>& fields);

public:
    float radius = 3;      // metres
    vec3 offset{0, 0, 2};  // from the unit to the middle of its work, along the unit's own axes

    IAttributable& Attributable() const { return *_attributable; }
    // The box ignores how high the unit stands.
    Bounds AbsorptionBounds() const;
    // Whether any shape slows the unit now. It has its full speed again when none does.
    void SetSlowed(bool isSlowed);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<IAttributable> _attributable;
    bool _isSlowed = false;
};

}  // namespace game
