#pragma once
// Keeps its rectangle off notches, rounded corners and system bars. It stands right below a canvas that fills the
// screen; backgrounds lie beside it, what the player reads and presses lies in it.
#include "engine/ui/ui_component.h"

namespace engine {

class SafeArea : public UiComponent {
    REFLECTED(SafeArea, UiComponent)

protected:
    void OnEnable() override { OnLateUpdate(); }
    void OnLateUpdate() override;
};

}  // namespace engine
