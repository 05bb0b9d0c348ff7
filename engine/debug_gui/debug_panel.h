#pragma once
// A debug panel is a component that developers operate on the screen. While it is enabled, it describes its controls
// anew in each frame:
//
//     void WindPanel::OnGui(DebugGui& gui) {
//         gui.Box("Wind", gui.GetSafeArea().corner, {300, 120}, [&] {
//             gui.Label("Strength", Format("Strength: {0}", _strength));
//             if (gui.Button("Calm", "Calm it")) _strength = 0;
//         });
//     }
#include <glm/vec2.hpp>
#include <memory>

#include "engine/scene/component.h"

namespace engine {

class DebugGui;

class DebugPanel : public Component {
    REFLECTED(DebugPanel, Component)

public:
    DebugPanel();
    ~DebugPanel() override;

protected:
    // How many pixels one unit of the panel has on a screen of this size.
    virtual float GetGuiScale(glm::vec2 screenSize) const = 0;
    virtual void OnGui(DebugGui& gui) = 0;

    void OnLateUpdate() override;

private:
    std::unique_ptr<DebugGui> _gui;  // made in the first frame
};

}  // namespace engine
