#pragma once
// This panel shows what the water's shader computes, by the "_DebugView" of its materials, and hides scene objects. When
// it is disabled, it puts everything back. It works in release builds too.
#include <string>
#include <vector>

#include "engine/debug_gui/debug_panel.h"
#include "engine/render/renderer.h"
#include "game/names.h"

namespace game {

class WaterDebugOverlay : public DebugPanel {
    REFLECTED(WaterDebugOverlay, DebugPanel)
    static void Describe(Fields<WaterDebugOverlay>& fields);

public:
    std::vector<Ref<Renderer>> waterRenderers;  // empty: all below this component, also inactive ones
    std::vector<Ref<Material>> extraMaterials;
    std::vector<Ref<SceneObject>> sceneObjects;  // what is hidden; empty: the objects of the water renderers
    bool expanded = true;
    float uiScale = 1;

    // Finds the materials anew, and gives them the selected view.
    void ApplyMode();
    // An overlay that would hide itself hands its work over to a new one on an object of its own.
    void DisableSceneObjects();
    void RestoreSceneObjects();

protected:
    void OnEnable() override;
    void OnDisable() override;

    float GetGuiScale(glm::vec2 screenSize) const override;
    void OnGui(DebugGui& gui) override;

private:
    using Objects = std::vector<Ref<SceneObject>>;

    std::vector<Ref<Renderer>> GetRenderers() const;
    void RefreshTargets();
    void AddTarget(const Ref<Material>& material);
    Objects CollectObjects() const;
    void MoveOverlayAndDisable(Objects objects);
    void DrawControls(DebugGui& gui);

    size_t mode = 0;
    std::vector<Ref<Material>> targets;
    std::vector<std::pair<Ref<Material>, float>> originalValues;
    std::vector<std::pair<Ref<SceneObject>, bool>> objectStates;  // whether each was active before it was hidden
    bool objectsDisabled = false;
    std::string objectStatus;
};

}  // namespace game
