#pragma once
// The manager pairs the shapes of a scene with the units that work on them (docs/units.md).
#include <vector>

#include "engine/space/shapes.h"
#include "game/core/attributes/attribute_handler.h"

namespace game {

class DataManager;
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

// The controller lets a unit absorb the shapes that it moves over, and dig where it stops.
class ShapeAbsorptionController : public Component {
    REFLECTED(ShapeAbsorptionController, Component)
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
    void Construct(Needs needs) { needs(_dataManager); }
    void Join(InteractiveShapesManager* manager);

    Ref<IAttributable> _attributable;
    DataManager* _dataManager = nullptr;
    Ref<InteractiveShapesManager> _interactiveShapesManager;
    bool _isSlowed = false;
};

}  // namespace game
