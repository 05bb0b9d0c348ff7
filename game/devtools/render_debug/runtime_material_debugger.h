#pragma once
// This panel measures what rendering choices cost on a device. It shows the frame rate, and switches materials, the sky,
// scene objects and the sun's shadows. It remembers each thing before its first change, so that all can be undone.
//
// An operation with a wrong index or value does nothing.
#include <string>
#include <vector>

#include "engine/base/map.h"
#include "engine/debug_gui/debug_panel.h"
#include "engine/render/renderer.h"
#include "game/names.h"

namespace engine {
class DrawingQuality;
}

namespace game {

class RuntimeMaterialDebugger : public DebugPanel {
    REFLECTED(RuntimeMaterialDebugger, DebugPanel)
    static void Describe(Fields<RuntimeMaterialDebugger>& fields);

public:
    static constexpr int32_t NoPreset = -1;

    struct ObjectToggle {
        std::string label = "Object";
        Ref<SceneObject> target;

        static void Describe(Fields<ObjectToggle>& fields);
    };
    struct SkyboxPreset {
        std::string label = "Sky variant";
        Ref<Material> material;

        static void Describe(Fields<SkyboxPreset>& fields);
    };
    struct MaterialPair {
        Ref<Material> original, replacement;

        static void Describe(Fields<MaterialPair>& fields);
    };
    struct Preset {
        std::string label = "Low cost";
        Ref<Material> overrideAllSlots;  // With it, the mappings don't count.
        std::vector<MaterialPair> mappings;

        Ref<Material> GetReplacement(const Ref<Material>& original) const;
        static void Describe(Fields<Preset>& fields);
    };
    struct TargetGroup {
        std::string label = "Environment";
        std::vector<Ref<SceneObject>> roots;  // The group takes the mesh renderers below them, skinned ones too.
        std::vector<Ref<Renderer>> extraRenderers;
        std::vector<Preset> presets;
        int32_t activePreset = NoPreset;
        std::vector<Ref<Renderer>> targets;  // found by RebuildTargets

        static void Describe(Fields<TargetGroup>& fields);
    };

    std::vector<ObjectToggle> objectToggles;
    std::vector<TargetGroup> groups;
    std::vector<SkyboxPreset> skyboxPresets;
    bool updateSkyboxEnvironment = false;  // whether the ambient light follows another sky
    bool showShadowSettings = true;
    float maxShadowDistanceSlider = 2000;  // metres
    bool developmentBuildsOnly = true;
    bool showPanelAtStart = true;
    bool restoreOnDisable = true;
    float uiScale = 1;

    bool PanelOpen() const { return isPanelOpen; }
    void SetPanelOpen(bool open) { isPanelOpen = open; }
    // Other input handling ignores the pointer while this is true.
    bool PointerOverUI() const { return isPointerOverUi; }

    // Restores everything, and then finds the renderers of each group. The first group that has a renderer owns it.
    void RebuildTargets();
    // Presets don't stack: each starts from the remembered materials.
    void ApplyPreset(int32_t groupIndex, int32_t presetIndex);
    void RestoreGroup(int32_t groupIndex);

    void ApplySkyboxPreset(int32_t index);
    void RestoreSkybox();

    void SetObjectEnabled(int32_t index, bool enabled);
    void RestoreObjects();

    // These change the drawing quality that is in force.
    void SetShadowResolution(int32_t size);
    void SetShadowCascadeCount(int32_t count);
    void SetShadowDistance(float metres);
    void RestoreShadowSettings();

    void RestoreAll();

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override;
    void OnDestroy() override { RestoreShadowSettings(); }

    float GetGuiScale(glm::vec2 screenSize) const override;
    void OnGui(DebugGui& gui) override;

private:
    struct OriginalMaterials {
        Ref<Renderer> renderer;
        std::vector<Ref<Material>> materials;
    };
    struct ObjectState {
        Ref<SceneObject> object;
        bool isActive;
    };
    struct ShadowSnapshot {
        Ref<DrawingQuality> asset;
        int32_t main;
        int32_t cascades;
        float distance;
    };

    static constexpr const char* Collecting = "Collecting frame times...";

    void AddTarget(Renderer* renderer, size_t groupIndex);
    void SetSkybox(Material* material);
    bool IsValidTarget(const SceneObject* target) const;
    void CaptureObject(SceneObject& object);
    DrawingQuality& CaptureShadows();
    void Report(std::string message);
    void RestartMeasurement();

    void DrawPanel(DebugGui& gui);
    void DrawGroup(DebugGui& gui, int32_t index);
    void DrawSkyboxes(DebugGui& gui);
    void DrawObjects(DebugGui& gui);
    void DrawShadows(DebugGui& gui);

    Map<const Renderer*, OriginalMaterials> originals;
    Map<const Renderer*, size_t> owners;  // the index of the group
    std::vector<ObjectState> originalObjectStates;
    std::vector<ShadowSnapshot> originalShadows;
    Ref<Material> originalSkybox;
    bool skyboxCaptured = false;
    int32_t activeSkyboxPreset = NoPreset;

    float elapsed = 0;  // seconds of the running measurement
    int32_t frames = 0;
    std::string status = "Ready";
    std::string counter = Collecting;
    bool allowed = false;
    bool isPanelOpen = false;
    bool isPointerOverUi = false;
};

}  // namespace game
