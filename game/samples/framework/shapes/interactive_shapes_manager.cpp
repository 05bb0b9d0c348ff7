/*
 * Pairs shapes with units once per frame and runs delayed digs. OnUpdate first tells each shape
 * whether a unit overlaps it, then lets each unit work on the incomplete shapes below it and slows
 * the unit if one of them refuses it. Digging takes a separate path: when a unit loses its move
 * effect it calls TryDig, which asks the shapes below and starts the Dig sequence. Both lists
 * change through ShapesMember as shapes and units are enabled and disabled.
 */
#include "game/samples/framework/shapes/interactive_shapes_manager.h"

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/scene/transform.h"
#include "engine/tasks/waits.h"
#include "game/combat/combat_attributes.h"
#include "game/combat/unit_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/figures/effects.h"
#include "game/samples/framework/shapes/interactive_shape_controller.h"

namespace game {

REGISTER(InteractiveShapesManager)

void InteractiveShapesManager::Construct(DataManager& dataManager) { dataManager.SetData(DataID, this); }

void InteractiveShapesManager::Add(InteractiveShapeController& shape) { _shapesList.emplace_back(&shape); }
void InteractiveShapesManager::Add(ShapeAbsorptionController& absorber) { _absorbersList.emplace_back(&absorber); }

// Entries are matched by address. Nothing happens when the shape isn't listed.
void InteractiveShapesManager::Remove(InteractiveShapeController& shape) {
    std::erase_if(_shapesList, [&](const auto& listed) { return listed.Get() == &shape; });
}
void InteractiveShapesManager::Remove(ShapeAbsorptionController& absorber) {
    std::erase_if(_absorbersList, [&](const auto& listed) { return listed.Get() == &absorber; });
}

static bool Overlap(const InteractiveShapeController& shape, const ShapeAbsorptionController& absorber) {
    return absorber.AbsorptionBounds().Intersects(shape.Bounds());
}

// The loops use indices, because a listener of a shape may take shapes and units off the lists.
void InteractiveShapesManager::OnUpdate() {
    for (size_t index = 0; index < _shapesList.size(); ++index) {
        InteractiveShapeController& shape = *_shapesList[index];
        // This is called in every frame, also with false, so a shape learns here that its last
        // unit has left. With no units listed the answer is false.
        shape.SetActive(std::ranges::any_of(_absorbersList, [&](const auto& unit) { return Overlap(shape, *unit); }));
    }
    for (size_t unit = 0; unit < _absorbersList.size(); ++unit) {
        // This copy still refers to the same unit when the list shrinks during the loop. It is
        // tested before each shape and once more at the end, because a listener may have ended the
        // unit by then.
        const Ref<ShapeAbsorptionController> absorber = _absorbersList[unit];
        bool isSlowed = false;
        for (size_t index = 0; absorber && index < _shapesList.size(); ++index) {
            InteractiveShapeController& shape = *_shapesList[index];
            // Complete shapes are skipped because Process returns false for them, which would slow
            // the unit on bare ground. Process still runs for the remaining shapes after one has
            // refused: results of false and then true leave isSlowed true, yet the second shape is
            // absorbed.
            if (!shape.IsComplete() && Overlap(shape, *absorber)) isSlowed |= !shape.Process(*absorber);
        }
        if (absorber) absorber->SetSlowed(isSlowed);
    }
}

std::vector<Ref<InteractiveShapeController>> InteractiveShapesManager::GetShapesBelow(
    const ShapeAbsorptionController& absorber) const {
    // The result is a copy, so a shape that leaves the list during a dig doesn't disturb the
    // caller's loop.
    auto shapes = _shapesList;
    std::erase_if(shapes, [&](const auto& shape) { return !Overlap(*shape, absorber); });
    return shapes;
}

void InteractiveShapesManager::TryDig(ShapeAbsorptionController& absorber) {
    bool canDig = false;
    for (const auto& shape : GetShapesBelow(absorber)) canDig = shape->CheckDig(absorber);
    if (!canDig) return;
    StopSequence(_digRoutine);
    _digRoutine = StartSequence(Dig(&absorber));
}

Task<> InteractiveShapesManager::Dig(Ref<ShapeAbsorptionController> absorber) {
    constexpr float Delay = 0.5f;  // seconds
    co_await Seconds(Delay);
    if (!absorber) co_return;
    float total = 0;
    // The shapes are looked up again, because the unit may have moved during the delay and shapes
    // may have come or gone.
    for (const auto& shape : GetShapesBelow(*absorber)) total += shape->Dig(*absorber);
    Log::Info(Format("Dig amount: {0}", total));
}

// ---- ShapeAbsorptionController

REGISTER(ShapeAbsorptionController)
void ShapeAbsorptionController::Describe(Fields<ShapeAbsorptionController>& fields) {
    FIELDS(_attributable, radius, offset);
}

Bounds ShapeAbsorptionController::AbsorptionBounds() const {
    const vec3 unit = GetTransform().GetPosition();
    // The offset turns with the unit. With the default offset, an unrotated unit at (5, 7, 5) has
    // its box around (5, 0, 7).
    return Bounds::Around(vec3(unit.x, 0, unit.z) + GetTransform().GetRotation() * offset, {2 * radius, 1, 2 * radius});
}

void ShapeAbsorptionController::OnEnable() {
    ShapesMember::OnEnable();
    // The end of the move effect is the signal to dig. The manager is tested at that moment, since
    // a data update may have changed it after OnEnable.
    WhileEnabled(_attributable->OnAttributeRemoved.Subscribe([this](const Type& tag, Attribute& attribute) {
        if (_interactiveShapesManager && IsEffect<MoveEffectAttribute>(tag, attribute))
            _interactiveShapesManager->TryDig(*this);
    }));
}

void ShapeAbsorptionController::OnDisable() {
    ShapesMember::OnDisable();
    // Off the list, the unit gets no more calls from OnUpdate, so its speed must be restored here.
    SetSlowed(false);
}

void ShapeAbsorptionController::SetSlowed(bool isSlowed) {
    // Only the change from slowed to free goes on to write 1. An unslowed unit keeps its
    // multiplier as it is, and a slowed one keeps the value that its shape has set.
    if (std::exchange(_isSlowed, isSlowed) == isSlowed || isSlowed) return;
    if (auto* multiplier = _attributable->GetAttribute<VariablesTag, SpeedMultiplierAttribute>())
        multiplier->SetValue(1);
}

}  // namespace game
