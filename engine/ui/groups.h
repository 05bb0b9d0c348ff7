#pragma once
// What holds for all elements below an object.
#include "engine/ui/ui_component.h"

namespace engine {

// Fades elements together, and can take them away from fingers.
class AlphaGroup : public UiComponent {
    REFLECTED(AlphaGroup, UiComponent)
    static void Describe(Fields<AlphaGroup>& fields);

public:
    // Whether the groups on and above an object let controls work.
    static bool IsInteractable(const SceneObject& object);

    float GetAlpha() const { return _alpha; }
    void SetAlpha(float alpha);

    // Off: buttons and other controls in it look and act disabled.
    bool IsInteractable() const { return _isInteractable; }
    void SetInteractable(bool isInteractable);
    // Off: fingers reach what lies behind the group.
    bool CatchesPointers() const { return _catchesPointers; }
    void SetCatchesPointers(bool catches);

    // On: groups above don't count.
    bool IgnoresParents() const { return _ignoresParents; }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    float _alpha = 1;
    bool _isInteractable = true, _catchesPointers = true, _ignoresParents = false;
};

// Cuts off what sticks out of its rectangle.
class RectMask : public UiComponent {
    REFLECTED(RectMask, UiComponent)

public:
    void OnRectChanged() override;

protected:
    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace engine
