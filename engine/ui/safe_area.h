#pragma once
// Keeps its rectangle clear of notches, rounded corners and system bars. Its parent is a canvas that fills the screen.
// Put what the player reads and presses below it, and backgrounds beside it.
#include "engine/ui/ui_component.h"

namespace engine {

class SafeArea : public UiComponent {
    REFLECTED(SafeArea, UiComponent)

protected:
    void OnEnable() override { OnLateUpdate(); }
    void OnLateUpdate() override;
};

}  // namespace engine
