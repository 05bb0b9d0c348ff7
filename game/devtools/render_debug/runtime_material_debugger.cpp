/*
 * Lets a developer change rendering settings from an on-screen panel and compare the frame times.
 * The Draw methods run inside OnGui and hand a press to the public operations, which check their
 * arguments, change the scene and restart the measurement that OnUpdate runs. OnCreate captures
 * the sky, the shadows and the object states before it calls RebuildTargets, because that method
 * starts by restoring them. Materials are remembered per renderer in originals, while owners tells
 * which group a renderer belongs to.
 */
#include "game/devtools/render_debug/runtime_material_debugger.h"

#include <algorithm>
#include <array>

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/debug_gui/debug_gui.h"
#include "engine/render/graphics.h"
#include "engine/render/skinned_mesh_renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/space/math.h"

namespace game {

namespace {

#ifdef NDEBUG
// With NDEBUG defined, OnCreate disables the component unless developmentBuildsOnly is switched
// off.
constexpr bool IsDevelopmentBuild = false;
#else
constexpr bool IsDevelopmentBuild = true;
#endif

// Sizes and labels run in parallel: the grid returns a label's index, which then picks the size.
// SetShadowResolution accepts only these sizes.
constexpr std::array shadowSizes{256, 512, 1024, 2048, 4096};
constexpr std::array shadowLabels{"256", "512", "1024", "2048", "4096"};
// The number of labels is also the upper limit in SetShadowCascadeCount.
constexpr std::array cascadeLabels{"1", "2", "3", "4"};
// These must stay in step with distanceLabels. The first value, 0, is the one shown as "Off".
constexpr std::array distanceValues{0.f, 25.f, 50.f, 100.f, 200.f, 500.f, 1000.f, 2000.f};
constexpr std::array distanceLabels{"Off", "25 m", "50 m", "100 m", "200 m", "500 m", "1000 m", "2000 m"};

constexpr float SectionSpace = 10;

bool IsIndexOf(int32_t index, const auto& list) { return index >= 0 && index < std::ssize(list); }

std::string MarkActive(const std::string& text, bool isActive) { return isActive ? "[Active] " + text : text; }

}  // namespace

REGISTER(RuntimeMaterialDebugger)
void RuntimeMaterialDebugger::Describe(Fields<RuntimeMaterialDebugger>& fields) {
    FIELDS(objectToggles, groups, skyboxPresets, updateSkyboxEnvironment, showShadowSettings, maxShadowDistanceSlider);
    FIELDS(developmentBuildsOnly, showPanelAtStart, restoreOnDisable, uiScale);
}
void RuntimeMaterialDebugger::ObjectToggle::Describe(Fields<ObjectToggle>& fields) { FIELDS(label, target); }
void RuntimeMaterialDebugger::SkyboxPreset::Describe(Fields<SkyboxPreset>& fields) { FIELDS(label, material); }
void RuntimeMaterialDebugger::MaterialPair::Describe(Fields<MaterialPair>& fields) { FIELDS(original, replacement); }
void RuntimeMaterialDebugger::Preset::Describe(Fields<Preset>& fields) { FIELDS(label, overrideAllSlots, mappings); }
void RuntimeMaterialDebugger::TargetGroup::Describe(Fields<TargetGroup>& fields) {
    // activePreset and targets are left out, since they are run-time state that RebuildTargets
    // sets anew.
    FIELDS(label, roots, extraRenderers, presets);
}

void RuntimeMaterialDebugger::OnCreate() {
    allowed = !developmentBuildsOnly || IsDevelopmentBuild;
    // This returns before anything is captured, so a later RestoreAll has no sky, object or shadow
    // setting to write back.
    if (!allowed) return SetEnabled(false);

    originalSkybox = Graphics::Current().environment.sky;
    // The flag is separate because the original sky may be null, and null must still count as
    // remembered.
    skyboxCaptured = true;
    isPanelOpen = showPanelAtStart;
    CaptureShadows();
    for (const ObjectToggle& toggle : objectToggles)
        if (IsValidTarget(toggle.target.Get())) CaptureObject(*toggle.target);
    RebuildTargets();
}

void RuntimeMaterialDebugger::OnDisable() {
    // If the panel is disabled while the pointer is on it, a stale true would make other input
    // handling go on ignoring the pointer.
    isPointerOverUi = false;
    if (restoreOnDisable) RestoreAll();
}

// The remembered values are kept, so presets can be applied and undone again afterwards. Report
// comes last because RestoreSkybox writes a status of its own, which would otherwise be the one
// shown.
void RuntimeMaterialDebugger::RestoreAll() {
    for (const auto& [key, original] : originals)
        if (original.renderer) original.renderer->SetSharedMaterials(original.materials);
    for (TargetGroup& group : groups) group.activePreset = NoPreset;
    RestoreSkybox();
    RestoreObjects();
    RestoreShadowSettings();
    Report("Original materials and object states restored");
}

// ---- frame rate

void RuntimeMaterialDebugger::OnUpdate() {
    // The average covers at least one second of unscaled time, so slowed or paused game time
    // doesn't distort it. For example, 51 frames in 1.02 seconds give 50.0 FPS and 20.00 ms.
    constexpr float MeasuredSeconds = 1;
    elapsed += Clock::Current().GetUnscaledDelta();
    ++frames;
    if (elapsed < MeasuredSeconds) return;
    const float fps = float(frames) / elapsed, milliseconds = elapsed * 1000 / float(frames);
    counter = Format("{0:F1} FPS | {1:F2} ms/frame (CPU frame interval)", fps, milliseconds);
    elapsed = 0;
    frames = 0;
}

void RuntimeMaterialDebugger::RestartMeasurement() {
    // The old figure is hidden until a full second has been measured under the new settings.
    counter = Collecting;
    elapsed = 0;
    frames = 0;
}

// The frames before an action say nothing about its cost, so the measurement begins again.
void RuntimeMaterialDebugger::Report(std::string message) {
    status = std::move(message);
    RestartMeasurement();
}

// ---- materials

void RuntimeMaterialDebugger::RebuildTargets() {
    // The restore must come before the maps are cleared. AddTarget reads the materials that are on
    // the renderers now, so an active preset's replacements would otherwise be remembered as the
    // originals.
    RestoreAll();
    originals.clear();
    owners.clear();
    for (size_t index = 0; index < groups.size(); ++index) {
        TargetGroup& group = groups[index];
        group.targets.clear();
        for (const Ref<SceneObject>& root : group.roots) {
            if (!root) continue;
            // Inactive objects are included, so that an object switched on later already has its
            // remembered materials. Other kinds of renderer below a root are skipped; they can
            // join through extraRenderers, which isn't filtered by kind.
            for (Renderer* renderer : root->GetComponentsInChildren<Renderer>(Inactive::Include))
                if (Is<MeshRenderer>(renderer) || Is<SkinnedMeshRenderer>(renderer)) AddTarget(renderer, index);
        }
        for (const Ref<Renderer>& renderer : group.extraRenderers) AddTarget(renderer.Get(), index);
    }
    Report(Format("Cached {0} renderers", originals.size()));
}

void RuntimeMaterialDebugger::AddTarget(Renderer* renderer, size_t groupIndex) {
    if (!renderer) return;
    // Only the first sighting of a renderer is stored. A second one in the same group, say through
    // nested roots, is ignored silently. One in a later group gives a warning, and the renderer
    // stays with the earlier group.
    if (owners.Add(renderer, groupIndex)) {
        originals.Add(renderer, {renderer, renderer->GetSharedMaterials()});
        groups[groupIndex].targets.emplace_back(renderer);
    } else if (owners[renderer] != groupIndex) {
        Log::Warning("Material debugger: overlapping groups; first group owns " + renderer->GetObject().GetName());
    }
}

Ref<Material> RuntimeMaterialDebugger::Preset::GetReplacement(const Ref<Material>& original) const {
    if (overrideAllSlots) return overrideAllSlots;
    // The first complete pair that matches wins. A pair with an empty side is skipped, so an empty
    // slot is never matched by a mapping, and a slot without a match keeps its original material.
    for (const MaterialPair& pair : mappings)
        if (pair.original && pair.replacement && pair.original == original) return pair.replacement;
    return original;
}

void RuntimeMaterialDebugger::ApplyPreset(int32_t groupIndex, int32_t presetIndex) {
    if (!allowed || !IsIndexOf(groupIndex, groups) || !IsIndexOf(presetIndex, groups[groupIndex].presets)) return;
    TargetGroup& group = groups[groupIndex];
    const Preset& preset = group.presets[presetIndex];
    int32_t changedSlots = 0;
    for (const Ref<Renderer>& renderer : group.targets) {
        // AddTarget never stores a null key, so an empty reference finds nothing here and is
        // skipped before it is used.
        const OriginalMaterials* original = originals.Find(renderer.Get());
        if (!original) continue;
        std::vector<Ref<Material>> materials;
        // One material is added per remembered slot, in the same order. With slots stone, glass,
        // stone and a mapping from stone to grey, the result is grey, glass, grey and two changed
        // slots. The comparison is with the original, so applying the preset again still reports
        // two.
        for (const Ref<Material>& remembered : original->materials)
            if (materials.emplace_back(preset.GetReplacement(remembered)) != remembered) ++changedSlots;
        renderer->SetSharedMaterials(std::move(materials));
    }
    group.activePreset = presetIndex;
    Report(Format("{0}: {1} / changed slots: {2}", group.label, preset.label, changedSlots));
}

void RuntimeMaterialDebugger::RestoreGroup(int32_t groupIndex) {
    if (!IsIndexOf(groupIndex, groups)) return;
    TargetGroup& group = groups[groupIndex];
    for (const Ref<Renderer>& renderer : group.targets)
        if (const OriginalMaterials* original = originals.Find(renderer.Get()))
            renderer->SetSharedMaterials(original->materials);
    group.activePreset = NoPreset;
    Report(group.label + ": Original");
}

// ---- sky

void RuntimeMaterialDebugger::SetSkybox(Material* material) {
    Environment& environment = Graphics::Current().environment;
    // Without a real change the lighting update is skipped too, as when RestoreAll runs while the
    // original sky is showing.
    if (environment.sky == material) return;
    environment.ChangeSkyOnly(material);
    // This also runs when the original sky comes back, so the lighting follows it in both
    // directions.
    if (updateSkyboxEnvironment) environment.UpdateLighting();
}

void RuntimeMaterialDebugger::ApplySkyboxPreset(int32_t index) {
    // Before the original sky is captured there would be nothing to return to, so the preset is
    // refused.
    if (!allowed || !skyboxCaptured || !IsIndexOf(index, skyboxPresets) || !skyboxPresets[index].material) return;
    SetSkybox(skyboxPresets[index].material.Get());
    activeSkyboxPreset = index;
    Report("Skybox: " + skyboxPresets[index].label);
}

void RuntimeMaterialDebugger::RestoreSkybox() {
    if (!skyboxCaptured) return;
    SetSkybox(originalSkybox.Get());
    activeSkyboxPreset = NoPreset;
    Report("Skybox: Original");
}

// ---- scene objects

// The panel must not switch itself off.
bool RuntimeMaterialDebugger::IsValidTarget(const SceneObject* target) const {
    // Ancestors are refused too, because an inactive parent makes the objects below it inactive.
    return target && !GetObject().IsBelow(*target);
}

void RuntimeMaterialDebugger::CaptureObject(SceneObject& object) {
    // Only the first state of an object is kept. If it starts enabled and is switched off and then
    // captured again, the remembered state is still enabled. The object's own flag is stored, not
    // the effect of its parents.
    if (std::ranges::none_of(originalObjectStates, [&](const ObjectState& state) { return state.object == &object; }))
        originalObjectStates.push_back({&object, object.IsActiveSelf()});
}

void RuntimeMaterialDebugger::SetObjectEnabled(int32_t index, bool enabled) {
    if (!allowed || !IsIndexOf(index, objectToggles) || !IsValidTarget(objectToggles[index].target.Get())) return;
    const ObjectToggle& toggle = objectToggles[index];
    // The capture must come before SetActive. It matters for a target that OnCreate didn't see,
    // such as one assigned later.
    CaptureObject(*toggle.target);
    toggle.target->SetActive(enabled);
    Report(toggle.label + (enabled ? ": Enabled" : ": Disabled"));
}

void RuntimeMaterialDebugger::RestoreObjects() {
    for (const auto& [object, isActive] : originalObjectStates)
        if (IsValidTarget(object.Get())) object->SetActive(isActive);
    // The status text is left alone here; RestoreAll writes its own afterwards.
    RestartMeasurement();
}

// ---- shadows

// Returns the quality that is in force, after it has been remembered.
DrawingQuality& RuntimeMaterialDebugger::CaptureShadows() {
    DrawingQuality& asset = Graphics::Current().GetQuality();
    // There is one snapshot per quality, because another quality may come into force while the
    // game runs. A quality that is already known keeps its first snapshot, so changed values never
    // replace the original ones.
    if (std::ranges::none_of(originalShadows, [&](const ShadowSnapshot& known) { return known.asset == &asset; }))
        originalShadows.push_back({&asset, asset.shadowResolution, asset.shadowMaps, asset.shadowDistance});
    return asset;
}

void RuntimeMaterialDebugger::SetShadowResolution(int32_t size) {
    if (!allowed || std::ranges::find(shadowSizes, size) == shadowSizes.end()) return;
    // The capture happens inside the call, before the assignment changes the value. The other two
    // shadow setters rely on the same order.
    CaptureShadows().shadowResolution = size;
    Report(Format("Main light shadows: {0}", size));
}

void RuntimeMaterialDebugger::SetShadowCascadeCount(int32_t count) {
    if (!allowed || count < 1 || count > std::ssize(cascadeLabels)) return;
    CaptureShadows().shadowMaps = count;
    Report(Format("Shadow cascades: {0}", count));
}

void RuntimeMaterialDebugger::SetShadowDistance(float metres) {
    // The isfinite test is needed for NaN, which would pass the comparison with zero. Zero itself
    // is allowed and there is no upper limit.
    if (!allowed || !std::isfinite(metres) || metres < 0) return;
    CaptureShadows().shadowDistance = metres;
    Report(Format("Shadow distance: {0:F0} m", metres));
}

void RuntimeMaterialDebugger::RestoreShadowSettings() {
    // Each quality that was captured is restored, not just the one in force now.
    for (const ShadowSnapshot& snapshot : originalShadows) {
        if (!snapshot.asset) continue;
        snapshot.asset->shadowResolution = snapshot.main;
        snapshot.asset->shadowMaps = snapshot.cascades;
        snapshot.asset->shadowDistance = snapshot.distance;
    }
    RestartMeasurement();
}

// ---- the panel

float RuntimeMaterialDebugger::GetGuiScale(glm::vec2 screenSize) const {
    constexpr glm::vec2 ReferenceSize{720, 480};
    constexpr float SmallestScale = 0.1f;
    const glm::vec2 fit = screenSize / ReferenceSize;
    // The smaller ratio makes the reference size fit in both directions. A 1440 by 1080 screen
    // gives ratios of 2 and 2.25, so the scale is 2 when uiScale is 1. The lower limit keeps the
    // scale positive even if uiScale is zero or negative.
    return std::max(SmallestScale, uiScale * std::min(fit.x, fit.y));
}

void RuntimeMaterialDebugger::OnGui(DebugGui& gui) {
    if (!allowed) return;
    constexpr glm::vec2 ButtonSize{155, 48};
    constexpr float Margin = 8, PanelTop = ButtonSize.y + Margin;
    constexpr float MostWidth = 560, LeastHeight = 60, MostHeight = 620;
    const DebugGui::Place safe = gui.GetSafeArea();
    const glm::vec2 corner = safe.corner + Margin, room = safe.size - 2 * Margin;

    gui.Area("Materials", corner, ButtonSize, [&] {
        if (gui.Button("Toggle", isPanelOpen ? "Close materials" : "Materials", ButtonSize.y))
            SetPanelOpen(!isPanelOpen);
    });
    if (isPanelOpen) {
        // The panel starts 56 units below the corner, under the button. A safe area of 720 by 480
        // leaves a room of 704 by 464, and so a panel of 560 by 408. On a very low screen the
        // least height of 60 wins, even if the panel then reaches past the room.
        const glm::vec2 size(std::min(MostWidth, room.x), std::clamp(room.y - PanelTop, LeastHeight, MostHeight));
        gui.Box("Panel", corner + glm::vec2(0, PanelTop), size, [&] { DrawPanel(gui); });
    }
    isPointerOverUi = gui.IsPointerOver();
}

void RuntimeMaterialDebugger::DrawPanel(DebugGui& gui) {
    gui.Label("Counter", counter);
    gui.Label("Status", status);
    gui.ScrollView(2, [&] {
        for (int32_t index = 0; index < std::ssize(groups); ++index)
            gui.Group(groups[index].label, [&] { DrawGroup(gui, index); });
        if (!skyboxPresets.empty()) gui.Group("Skybox", [&] { DrawSkyboxes(gui); });
        if (!objectToggles.empty()) gui.Group("Objects", [&] { DrawObjects(gui); });
        if (showShadowSettings) gui.Group("Shadows", [&] { DrawShadows(gui); });
    });
    // These buttons stand outside the scroll view, so a long list can't push them out of reach.
    // They also come after the groups are drawn, so RebuildTargets doesn't clear a target list
    // that is in use.
    if (gui.Button("RestoreAll", "Restore all")) RestoreAll();
    if (gui.Button("Refresh", "Refresh targets (restores originals)")) RebuildTargets();
}

void RuntimeMaterialDebugger::DrawGroup(DebugGui& gui, int32_t index) {
    const TargetGroup& group = groups[index];
    gui.Heading(Format("{0} ({1} renderers)", group.label, group.targets.size()));
    if (gui.Button("Original", MarkActive("Original", group.activePreset == NoPreset))) RestoreGroup(index);
    // A toggle gives a value only when it is used. Switching a preset on replaces the active one,
    // as a group holds a single activePreset; switching the active one off brings the originals
    // back.
    for (int32_t preset = 0; preset < std::ssize(group.presets); ++preset)
        if (const auto isOn = gui.ToggleButton(group.presets[preset].label, group.activePreset == preset))
            *isOn ? ApplyPreset(index, preset) : RestoreGroup(index);
    gui.Space(SectionSpace);
}

void RuntimeMaterialDebugger::DrawSkyboxes(DebugGui& gui) {
    gui.Heading("Skybox");
    if (gui.Button("Original", MarkActive("Original skybox", activeSkyboxPreset == NoPreset))) RestoreSkybox();
    for (int32_t index = 0; index < std::ssize(skyboxPresets); ++index) {
        // A preset without a material gets no button, since ApplySkyboxPreset would refuse it. The
        // index still counts such entries, so it fits the full list.
        if (!skyboxPresets[index].material) continue;
        if (const auto isOn = gui.ToggleButton(skyboxPresets[index].label, activeSkyboxPreset == index))
            *isOn ? ApplySkyboxPreset(index) : RestoreSkybox();
    }
}

void RuntimeMaterialDebugger::DrawObjects(DebugGui& gui) {
    gui.Heading("Scene objects (toggle ON = enabled)");
    for (int32_t index = 0; index < std::ssize(objectToggles); ++index) {
        const auto& [label, target] = objectToggles[index];
        if (!target) continue;
        // SetObjectEnabled would ignore this target, so the panel explains that instead of
        // offering a checkbox without effect.
        if (!IsValidTarget(target.Get())) {
            gui.Label(label, label + ": debugger object/ancestor cannot be disabled");
            continue;
        }
        const std::string name = label.empty() ? target->GetName() : label;
        // The object's own flag is on, but a parent is off. The checkbox shows the own flag, so it
        // stays ticked while the object is hidden, and the added text tells why.
        const bool isHiddenByParent = target->IsActiveSelf() && !target->IsActive();
        const std::string text = isHiddenByParent ? name + " (parent disabled)" : name;
        if (const auto isOn = gui.Checkbox(name, text, target->IsActiveSelf())) SetObjectEnabled(index, *isOn);
    }
    if (gui.Button("Restore", "Restore objects")) RestoreObjects();
}

void RuntimeMaterialDebugger::DrawShadows(DebugGui& gui) {
    constexpr float TwoRows = 88, SliderHeight = 32;
    // This refers to the live quality, so the rows further down already use a value that was
    // picked above them.
    const DrawingQuality& asset = Graphics::Current().GetQuality();
    gui.Space(SectionSpace);
    gui.Heading("Main light shadows");
    gui.Label("Quality", "Active drawing quality: " + asset.name);

    gui.Label("Resolution", Format("Main light resolution: {0}", asset.shadowResolution));
    // A resolution of 2048 gives index 3. One that isn't in the list gives 5, which is past the
    // last label and so stands for no selection.
    const size_t size = std::ranges::find(shadowSizes, asset.shadowResolution) - shadowSizes.begin();
    if (const auto index = gui.SelectionGrid("Resolution", shadowLabels, size, 3, TwoRows))
        SetShadowResolution(shadowSizes[*index]);

    gui.Label("Cascades", Format("Cascades: {0}", asset.shadowMaps));
    // Cells count from zero and cascades from one: two cascades select cell 1, and a press on cell
    // 3 sets four.
    if (const auto index = gui.SelectionGrid("Cascades", cascadeLabels, asset.shadowMaps - 1, 4))
        SetShadowCascadeCount(int32_t(*index) + 1);

    gui.Label("Distance", Format("Shadow distance: {0:F0} m", asset.shadowDistance));
    // The slider can set distances between the listed ones. At 130 m nothing matches, and the
    // index becomes 8, one past the last label.
    const auto isCurrent = [&](float metres) { return NearlyEqual(metres, asset.shadowDistance); };
    const size_t distance = std::ranges::find_if(distanceValues, isCurrent) - distanceValues.begin();
    if (const auto index = gui.SelectionGrid("Distance", distanceLabels, distance, 4, TwoRows))
        SetShadowDistance(distanceValues[*index]);
    // The range grows to hold the current distance: with a maximum of 2000 and a distance of 3000,
    // the slider ends at 3000. The 1 keeps the range from being empty when both are zero.
    const float farthest = std::max({1.f, maxShadowDistanceSlider, asset.shadowDistance});
    if (const auto metres = gui.Slider("Slider", asset.shadowDistance, 0, farthest, SliderHeight))
        SetShadowDistance(float(Round(*metres)));

    if (gui.Button("Restore", "Restore shadow settings")) {
        RestoreShadowSettings();
        // RestoreShadowSettings sets no status, because RestoreAll and OnDestroy call it too, so
        // the button writes the message itself.
        status = "Original shadow settings restored";
    }
}

}  // namespace game
