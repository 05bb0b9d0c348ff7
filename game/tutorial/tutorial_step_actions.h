#pragma once
// What the anchors of tutorials can do while their step is played. The actions that dim the screen are in
// dim_screen_steps.h.
#include "engine/tween/tween.h"
#include "engine/ui/rect_transform.h"
#include "game/tutorial/tutorial_step_anchor.h"

namespace engine {
class AlphaGroup;
class Label;
class NavMeshAgent;
class ScrollView;
}  // namespace engine

namespace game {

class AbstractHandler;
class AttributableSceneObjectInstance;
class Attribute;
class UiManager;

// An action leaves its change in place after the step, unless it overrides Deactivate.
class TutorialStepAction : public Object, public ITutorialStepBehavior {
    REFLECTED(TutorialStepAction, Object, ITutorialStepBehavior)

public:
    void Deactivate() override {}
};

// ---- objects, handlers and attributes

// Shows something that isn't there otherwise.
class TutorialStepEnableObjects : public TutorialStepAction {
    REFLECTED(TutorialStepEnableObjects, TutorialStepAction)
    static void Describe(Fields<TutorialStepEnableObjects>& fields);

public:
    void Activate() override;
    void Deactivate() override;

private:
    std::vector<Ref<SceneObject>> _objects;
    bool _autoDeactive = false;  // The objects are hidden after the step.
};

class TutorialStepDisableObjects : public TutorialStepAction {
    REFLECTED(TutorialStepDisableObjects, TutorialStepAction)
    static void Describe(Fields<TutorialStepDisableObjects>& fields);

public:
    void Activate() override;
    void Deactivate() override;

private:
    std::vector<Ref<SceneObject>> _objects;
    bool _autoDeactive = false;  // The objects are shown after the step.
};

class TutorialStepActivateHandlers : public TutorialStepAction {
    REFLECTED(TutorialStepActivateHandlers, TutorialStepAction)
    static void Describe(Fields<TutorialStepActivateHandlers>& fields);

public:
    void Activate() override;

private:
    std::vector<Ref<AbstractHandler>> _abstractHandlers;
};

class TutorialStepDeactivateHandlers : public TutorialStepAction {
    REFLECTED(TutorialStepDeactivateHandlers, TutorialStepAction)
    static void Describe(Fields<TutorialStepDeactivateHandlers>& fields);

public:
    void Activate() override;

private:
    std::vector<Ref<AbstractHandler>> _abstractHandlers;
};

// The base of the actions that change the attributes of an object.
class TutorialStepAttributeAction : public TutorialStepAction {
    REFLECTED(TutorialStepAttributeAction, TutorialStepAction)
    static void Describe(Fields<TutorialStepAttributeAction>& fields);

protected:
    Ref<AttributableSceneObjectInstance> _attributable;
    const Type* _tag = nullptr;
    std::shared_ptr<Attribute> _attribute;
};

class TutorialStepAddAttribute : public TutorialStepAttributeAction {
    REFLECTED(TutorialStepAddAttribute, TutorialStepAttributeAction)

public:
    void Activate() override;
};

class TutorialStepRemoveAttribute : public TutorialStepAttributeAction {
    REFLECTED(TutorialStepRemoveAttribute, TutorialStepAttributeAction)

public:
    void Activate() override;
};

// Changes how fast a character walks.
class TutorialStepSetNavMeshSpeed : public TutorialStepAction {
    REFLECTED(TutorialStepSetNavMeshSpeed, TutorialStepAction)
    static void Describe(Fields<TutorialStepSetNavMeshSpeed>& fields);

public:
    void Activate() override;

private:
    Ref<NavMeshAgent> _agent;
    float _speed = 0;  // metres a second
};

// ---- elements of screens

// Moves an element below another parent, where it keeps its place on the screen.
class TutorialStepChangeTransform : public TutorialStepAction {
    REFLECTED(TutorialStepChangeTransform, TutorialStepAction)
    static void Describe(Fields<TutorialStepChangeTransform>& fields);

public:
    void Activate() override;
    void Deactivate() override;

private:
    Ref<RectTransform> _target;
    Ref<SceneObject> _container;
    bool _autoDeactivate = false;  // The element returns after the step.
    Ref<SceneObject> _lastParent;
    glm::vec2 _startPosition{0};
};

// Writes a text as it stands, without translating it.
class TutorialStepSetText : public TutorialStepAction {
    REFLECTED(TutorialStepSetText, TutorialStepAction)
    static void Describe(Fields<TutorialStepSetText>& fields);

public:
    void Activate() override;
    void Deactivate() override;

private:
    Ref<Label> _label;
    std::string _text;
    bool _autoReset = false;  // The earlier text returns after the step.
    std::string _cachedText;
};

class TutorialStepHideUiElement : public TutorialStepAction {
    REFLECTED(TutorialStepHideUiElement, TutorialStepAction)
    static void Describe(Fields<TutorialStepHideUiElement>& fields);

public:
    void Activate() override;

private:
    void Construct(Needs needs) { needs(_uiManager); }

    const Type* _screenType = nullptr;
    UiManager* _uiManager = nullptr;
};

// Fades a group of elements.
class TutorialStepCanvasAlpha : public TutorialStepAction {
    REFLECTED(TutorialStepCanvasAlpha, TutorialStepAction)
    static void Describe(Fields<TutorialStepCanvasAlpha>& fields);

public:
    void Activate() override;

private:
    Ref<AlphaGroup> _group;
    float _alpha = 0;
    float _duration = 0;  // seconds
};

// Places a rectangle as the fields say. With a parent it stretches the rectangle over that one instead.
class TutorialRectSettings : public TutorialStepAction {
    REFLECTED(TutorialRectSettings, TutorialStepAction)
    static void Describe(Fields<TutorialRectSettings>& fields);

public:
    void Activate() override;

private:
    Ref<RectTransform> _parent, _rect;
    glm::vec2 _anchorMin{0}, _anchorMax{0}, _pivot{0}, _anchoredPosition{0}, _sizeDelta{0};
};

// Lets an element swell a few times to catch the eye.
class TutorialStepBounce : public TutorialStepAction {
    REFLECTED(TutorialStepBounce, TutorialStepAction)
    static void Describe(Fields<TutorialStepBounce>& fields);

public:
    void Activate() override;
    void Deactivate() override;

private:
    Ref<Transform> _target;
    float _delay = 0.15f;  // seconds before each bounce
    float _punch = 0.25f;
    float _duration = 0.5f;
    int32_t _vibrato = 6;
    float _interval = 0.6f;  // seconds after each bounce
    int32_t _loops = 3;      // It bounces at least once, and never for ever.
    Tween _sequence;
    glm::vec3 _scale{1};
    bool _hasScale = false;
};

// Scrolls a list up or down to an element.
class TutorialStepSetScreenPosition : public TutorialStepAction {
    REFLECTED(TutorialStepSetScreenPosition, TutorialStepAction)
    static void Describe(Fields<TutorialStepSetScreenPosition>& fields);

public:
    void Activate() override { Scroll().Forget(); }

private:
    Task<> Scroll();

    Ref<ScrollView> _scrollView;
    Ref<RectTransform> _target;
    float _zone = 0.5f;  // Where the element's middle comes to lie: 0 is the top of the visible area, and 1 its bottom.
};

// Scrolls the shop a fixed way down, after the shop has chosen its own position.
class TutorialABTestGoldCase : public TutorialStepAction {
    REFLECTED(TutorialABTestGoldCase, TutorialStepAction)
    static void Describe(Fields<TutorialABTestGoldCase>& fields);

public:
    void Activate() override { Scroll().Forget(); }

private:
    Task<> Scroll();

    Ref<ScrollView> _scrollView;
};

}  // namespace game
