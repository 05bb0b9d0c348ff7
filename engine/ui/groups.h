#pragma once
// Groups change all elements on and below their object.
#include "engine/ui/ui_component.h"

namespace engine {

// Fades elements together, and can disable them for fingers.
class AlphaGroup : public UiComponent {
    REFLECTED(AlphaGroup, UiComponent)
    static void Describe(Fields<AlphaGroup>& fields);

public:
    // False when a group on or above the object disables its controls.
    static bool IsInteractable(const SceneObject& object);

    float GetAlpha() const { return _alpha; }
    void SetAlpha(float alpha);

    // While this is off, the controls in the group look and act disabled.
    bool IsInteractable() const { return _isInteractable; }
    void SetInteractable(bool isInteractable);
    // While this is off, fingers reach what lies behind the group.
    bool CatchesPointers() const { return _catchesPointers; }
    void SetCatchesPointers(bool catches);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    float _alpha = 1;
    bool _isInteractable = true, _catchesPointers = true;
};

// Hides the parts of the elements below that lie outside of its rectangle.
class RectMask : public UiComponent {
    REFLECTED(RectMask, UiComponent)

public:
    void OnRectChanged() override;

protected:
    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace engine
