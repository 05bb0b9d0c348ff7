#pragma once
// The step actions that show the tutorials' overlay and lift elements above its dim. All steps share one overlay, which
// stays from step to step until one with _autoDeactivate ends.
#include <utility>
#include <vector>

#include "engine/ui/rect_transform.h"
#include "game/tutorial/tutor_screen.h"
#include "game/tutorial/tutorial_step_anchor.h"

namespace game {

// Where an element was before it was lifted.
struct Placement {
    static Placement Of(RectTransform& element);
    // Nothing happens when the element or its parent is gone.
    void Restore() const;

    Ref<RectTransform> Element;
    Ref<SceneObject> Parent;
    int32_t Sibling = 0;
    glm::vec2 AnchoredPosition{0};
    glm::vec3 LocalScale{1};
    glm::vec2 AnchorMin{0}, AnchorMax{0}, SizeDelta{0};
};

// What the three dimming steps have in common.
class DimStep : public Object, public ITutorialStepBehavior {
    REFLECTED(DimStep, Object, ITutorialStepBehavior)
    static void Describe(Fields<DimStep>& fields);

protected:
    // Shows the overlay if it isn't there. Returns false when the activation of this version has ended meanwhile.
    Task<bool> ObtainScreen(int32_t version);
    // Returns the same after so many frames.
    Task<bool> WaitFrames(int count, int32_t version);
    // Takes the lifted element back from the overlay and puts it below `from`, or below its old parent without one.
    void Return(Placement placement, SceneObject* from);
    void HideIfAuthored();

    std::string _info;             // The key of the text.
    bool _autoDeactivate = false;  // The overlay is hidden when the step ends.
    bool _hideBackGround = false;
    Ref<TutorScreen> _screen;  // It is set only while the step is played.
    int32_t _version = 0;      // It counts activations and deactivations.
    UiManager* _uiManager = nullptr;

private:
    void Construct(Needs needs) { needs(_uiManager); }
};

// What the two steps that name their elements have in common. The player's input is off until the elements are lifted.
class LiftStep : public DimStep {
    REFLECTED(LiftStep, DimStep)
    static void Describe(Fields<LiftStep>& fields);

public:
    void Activate() override { Dim().Forget(); }
    void Deactivate() override;

protected:
    explicit LiftStep(bool withDelay) : _withDelay(withDelay) {}
    virtual void Lift() = 0;
    virtual void PutBack() = 0;

private:
    void Construct(Needs needs) { needs(_inputManager); }
    Task<> Dim();

    bool _withDelay;      // The elements are lifted two frames later, when their layout has settled.
    int32_t _offset = 0;  // The text panel stands so many units higher.
    InputManager* _inputManager = nullptr;
};

// Lifts one element.
class DimScreenStep : public LiftStep {
    REFLECTED(DimScreenStep, LiftStep)
    static void Describe(Fields<DimScreenStep>& fields);

public:
    DimScreenStep() : LiftStep(false) {}

protected:
    void Lift() override;
    void PutBack() override { Return(std::exchange(_placement, {}), _from.Get()); }

private:
    Ref<RectTransform> _uiElement;
    Ref<SceneObject> _from;
    Placement _placement;
};

// Lifts any number of elements. With none it only dims and speaks.
class DimScreenElementsStep : public LiftStep {
    REFLECTED(DimScreenElementsStep, LiftStep)
    static void Describe(Fields<DimScreenElementsStep>& fields);

public:
    DimScreenElementsStep() : LiftStep(true) {}

protected:
    void Lift() override;
    void PutBack() override;

private:
    std::vector<Ref<RectTransform>> _uiElements;
    std::vector<Placement> _placements;
};

}  // namespace game
