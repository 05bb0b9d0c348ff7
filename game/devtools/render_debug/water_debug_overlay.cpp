/*
 * Drives a debug view of the water shader and can hide scene objects so that the water is seen
 * alone. ApplyMode collects the materials that have the debug property, remembers each one's first
 * value and writes the selected mode to them. Hiding works on its own list of recorded states,
 * which RestoreSceneObjects plays back. Disabling the component undoes both, so the remembered
 * values must be read before the first write. If hiding would also switch off the overlay's own
 * object, a new overlay on a separate object takes over.
 */
#include "game/devtools/render_debug/water_debug_overlay.h"

#include <algorithm>
#include <array>

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/debug_gui/debug_gui.h"
#include "engine/scene/scene_object.h"

namespace game {

namespace {

constexpr std::string_view DebugView = "_DebugView";

// The index of a mode is the value that the shader gets.
constexpr std::array Modes{"Off / Normal Water", "Scene Eye Depth", "Water Thickness",
                           "Shoreline Mask",     "Foam Mask",       "Solid Coverage (Magenta)"};

// Keeps the order of first appearance and leaves out null references, so callers can dereference
// what they find in the set.
template <class T>
void AddOnce(std::vector<Ref<T>>& set, const Ref<T>& one) {
    if (one && std::ranges::find(set, one) == set.end()) set.push_back(one);
}

}  // namespace

REGISTER(WaterDebugOverlay)
void WaterDebugOverlay::Describe(Fields<WaterDebugOverlay>& fields) {
    FIELDS(waterRenderers, extraMaterials, sceneObjects, expanded, uiScale);
}

void WaterDebugOverlay::OnEnable() {
    // Each enabling starts at the normal view. ApplyMode reads the original values before it
    // writes this 0.
    mode = 0;
    ApplyMode();
}

void WaterDebugOverlay::OnDisable() {
    RestoreSceneObjects();
    for (const auto& [material, value] : originalValues)
        if (material) material->SetFloat(DebugView, value);
    // The next enabling must read the values afresh, because the materials may have been changed
    // in the meantime.
    originalValues.clear();
    targets.clear();
}

// ---- materials

std::vector<Ref<Renderer>> WaterDebugOverlay::GetRenderers() const {
    if (!waterRenderers.empty()) return waterRenderers;
    const std::vector<Renderer*> below = GetObject().GetComponentsInChildren<Renderer>(Inactive::Include);
    return {below.begin(), below.end()};
}

void WaterDebugOverlay::RefreshTargets() {
    targets.clear();
    for (const Ref<Renderer>& renderer : GetRenderers())
        if (renderer)
            for (const Ref<Material>& material : renderer->GetSharedMaterials()) AddTarget(material);
    for (const Ref<Material>& material : extraMaterials) AddTarget(material);
}

// The original value is read only when a material is first seen, since a later reading would
// return the overlay's own mode. RefreshTargets empties the targets but not this list, so a
// material that is no longer a target still gets its value back.
void WaterDebugOverlay::AddTarget(const Ref<Material>& material) {
    if (!material || !material->Has(DebugView)) return;
    AddOnce(targets, material);
    if (std::ranges::none_of(originalValues, [&](const auto& known) { return known.first == material; }))
        originalValues.emplace_back(material, material->GetFloat(DebugView));
}

void WaterDebugOverlay::ApplyMode() {
    RefreshTargets();
    for (const Ref<Material>& material : targets) material->SetFloat(DebugView, float(mode));
}

// ---- scene objects

WaterDebugOverlay::Objects WaterDebugOverlay::CollectObjects() const {
    Objects objects;
    for (const Ref<SceneObject>& object : sceneObjects) AddOnce(objects, object);
    // The configured list decides, not the result: a list that holds nothing but null references
    // hides nothing.
    if (sceneObjects.empty())
        for (const Ref<Renderer>& renderer : GetRenderers())
            if (renderer) AddOnce<SceneObject>(objects, &renderer->GetObject());
    return objects;
}

void WaterDebugOverlay::DisableSceneObjects() {
    if (objectsDisabled) return;
    const Objects objects = CollectObjects();
    // Hiding an object above the overlay would disable the overlay too, and OnDisable would show
    // everything again at once.
    if (std::ranges::any_of(objects, [this](const Ref<SceneObject>& object) { return GetObject().IsBelow(*object); }))
        return MoveOverlayAndDisable(objects);

    // An object without a scene is a template, which all its later copies would take after.
    for (const Ref<SceneObject>& object : objects)
        if (object->GetScene()) objectStates.emplace_back(object, object->IsActiveSelf());
    // If nothing could be hidden, this stays false, and the button still offers to disable the
    // objects.
    objectsDisabled = !objectStates.empty();
    for (const auto& [object, wasActive] : objectStates)
        if (object) object->SetActive(false);

    objectStatus = Format("Disabled: {0}", objectStates.size());
    // With five objects of which one is a template, the status reads "Disabled: 4 | Skipped: 1"
    // and the reason.
    if (const size_t skipped = objects.size() - objectStates.size(); skipped > 0)
        objectStatus += Format(" | Skipped: {0} (overlay hierarchy / non-scene object)", skipped);
}

void WaterDebugOverlay::MoveOverlayAndDisable(Objects objects) {
    SceneObject& host = SceneObject::Create("Water Debug Overlay (Runtime)", *GetObject().GetScene());
    // The host stays inactive until the fields are filled and the old overlay has let go of the
    // materials.
    host.SetActive(false);
    auto& overlay = host.AddComponent<WaterDebugOverlay>();
    // The resolved renderers are passed on, because an empty list would make the new overlay
    // search below its own host.
    overlay.waterRenderers = GetRenderers();
    overlay.extraMaterials = extraMaterials;
    overlay.sceneObjects = std::move(objects);
    overlay.expanded = expanded;
    overlay.uiScale = uiScale;

    // This one restores the materials first, so that the new one remembers their true values.
    SetEnabled(false);
    host.SetActive(true);
    // This follows the activation because OnEnable sets the mode back to 0.
    overlay.mode = mode;
    overlay.ApplyMode();
    overlay.DisableSceneObjects();
}

void WaterDebugOverlay::RestoreSceneObjects() {
    // The list is emptied before any object wakes, so a call that arrives meanwhile finds nothing
    // to restore twice.
    for (const auto& [object, wasActive] : std::exchange(objectStates, {}))
        if (object) object->SetActive(wasActive);
    objectStatus = "Original object states restored";
    objectsDisabled = false;
}

// ---- the panel

float WaterDebugOverlay::GetGuiScale(glm::vec2 screenSize) const {
    constexpr float ReferenceWidth = 600, ReferenceHeight = 700, SmallestScale = 0.25f;
    // The tighter side decides: 1200 by 700 gives min(2, 1) = 1, times uiScale. A width of 120
    // would give 0.2 and is raised to 0.25.
    return std::max(SmallestScale, uiScale * std::min(screenSize.x / ReferenceWidth, screenSize.y / ReferenceHeight));
}

void WaterDebugOverlay::OnGui(DebugGui& gui) {
    constexpr float Margin = 8, Width = 360, ExpandedHeight = 530, CollapsedHeight = 58;
    const DebugGui::Place safe = gui.GetSafeArea();
    const glm::vec2 size(Width, expanded ? ExpandedHeight : CollapsedHeight);
    // The box shrinks to fit between the margins: a safe area 300 wide leaves 300 - 16 = 284
    // instead of 360.
    gui.Box("WaterDebug", safe.corner + Margin, glm::min(size, safe.size - 2 * Margin), [&] {
        if (gui.Button("Toggle", expanded ? "Water Debug  [Hide]" : "Water Debug  [Show]")) expanded = !expanded;
        if (expanded) gui.ScrollView(0, [&] { DrawControls(gui); });
    });
}

void WaterDebugOverlay::DrawControls(DebugGui& gui) {
    constexpr float RefreshHeight = 40;
    if (gui.Button("Objects", objectsDisabled ? "Restore Scene Objects" : "Disable Scene Objects")) {
        if (objectsDisabled) {
            RestoreSceneObjects();
            ApplyMode();
        } else {
            DisableSceneObjects();
        }
    }
    if (!objectStatus.empty()) gui.Label("Status", objectStatus);

    // The mode is only ever 0, an index from the loop below or another overlay's mode, so it is a
    // valid index here.
    gui.Label("Mode", Format("Mode: {0}", Modes[mode]));
    for (size_t index = 0; index < Modes.size(); ++index) {
        if (!gui.Button(Modes[index], Format(index == mode ? "> {0}" : "{0}", Modes[index]))) continue;
        mode = index;
        ApplyMode();
    }
    if (gui.Button("Refresh", "Refresh Water Materials", RefreshHeight)) ApplyMode();
    gui.Label("Materials", targets.empty() ? "No compatible materials. Check targets and use the depth shader."
                                           : Format("Materials: {0} | White = stronger / deeper", targets.size()));
}

}  // namespace game
