/*
 * Renders a wall into a texture and converts between slots, pans and points of that picture.
 * Create builds a rig with a disabled camera, a floor and a texture; Rebuild then replaces the
 * wall under the rig and brings its meshes into the preview's space. FitCanonical derives the
 * camera's place from the shown slots and the texture's aspect, and leaves the _fit values that
 * the view and viewport calculations use together with _zoom and _pan. Changes of the view go
 * through ShowFraming, which moves the camera, raises FramingChanged and draws. The previews share
 * the number of shown columns through WallPreviewReach.
 */
#include "game/screens/wall/preview/wall_preview.h"

#include <limits>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/render/camera.h"
#include "engine/render/graphics.h"
#include "engine/scene/container.h"
#include "engine/scene/scene_object.h"
#include "game/core/layers.h"
#include "game/screens/wall/preview/wall_preview_meshes.h"
#include "game/wall_meta/wall_build_state.h"
#include "game/wall_meta/wall_layout.h"
#include "game/walls/blocks/block_wall.h"
#include "game/walls/mesh/wall_assets.h"

namespace game {

// What the previews of a run share.
class WallPreviewReach : public Object {
    REFLECTED(WallPreviewReach, Object)

public:
    // The object lives in the application's container and is made at the first call.
    static WallPreviewReach& Get() { return Application::Current().container->GetOrRegister<WallPreviewReach>(); }

    // Holds until the first Rebuild overwrites it.
    int shownDistance = 2;
};

REGISTER(WallPreviewReach)
REGISTER(WallPreview)

namespace {

constexpr float HalfViewTan = 0.28674537f;  // of 16 degrees
constexpr vec2 FramedShare{0.93f, 0.8f};    // of the picture's width and height, which the wall may fill at zoom 1
// SetView and GesturePan raise a zoom to this, since the formulas of the view divide by the zoom.
constexpr float SmallestZoom = 0.01f;
constexpr int SmallestTexture = 16;
constexpr float Infinite = std::numeric_limits<float>::infinity();
// Min lies above max on purpose: the first point given to Including becomes both corners, so (1,
// 2) yields a rect from (1, 2) to (1, 2).
constexpr Rect Nothing{vec2(Infinite), vec2(-Infinite)};

Rect Including(const Rect& rect, vec2 point) { return {glm::min(rect.min, point), glm::max(rect.max, point)}; }

}  // namespace

// Defined here because the header only declares Material and WallPreviewMeshes, and a unique_ptr
// needs the complete type to destroy its object.
WallPreview::WallPreview() = default;
WallPreview::~WallPreview() = default;

Camera& WallPreview::GetCamera() const { return *_camera; }
BlockWall* WallPreview::Wall() const { return _wall.Get(); }

// ---- the rig

WallPreview& WallPreview::Create(int width, int height) {
    SceneObject& rig = SceneObject::Create("WallPreviewRig");
    rig.GetTransform().SetPosition(RigOrigin);
    auto& preview = rig.AddComponent<WallPreview>();
    preview.Init(width, height);
    return preview;
}

// The order matters. The camera takes the texture as its target, and FitCanonical needs both and
// draws the first picture, so the floor that WallPreviewMeshes builds must exist by then.
void WallPreview::Init(int width, int height) {
    CreateTexture(width, height);
    // A copy, so that the light settings below do not reach the block material of WallAssets.
    _material = std::make_unique<Material>(*WallAssets::BlockMaterial());
    _material->SetFloat("_UseCustomLight", 1);
    _material->SetVector("_CustomLightDir", {0.35f, 0.7f, -0.62f, 0});
    _material->SetColor("_CustomLightColor", {1, 0.95f, 0.86f, 1});
    _material->SetColor("_CustomAmbient", {0.5f, 0.56f, 0.68f, 1});
    _material->SetFloat("_ShadowIntensity", 0.55f);
    CreateCamera();
    _meshes = std::make_unique<WallPreviewMeshes>(GetObject());
    FitCanonical();
    // A new graphics context begins with empty render textures.
    WhileAlive(Graphics::Current().OnOpened.Subscribe([this] { Render(); }));
}

void WallPreview::CreateTexture(int width, int height) {
    _texture = std::make_unique<RenderTexture>(width, height, RenderTexture::Settings{.samples = 2});
}

void WallPreview::CreateCamera() {
    SceneObject& object = SceneObject::Create("WallPreviewCam", &GetObject());
    _camera = &object.AddComponent<Camera>();
    // Drawing happens only through Render, which calls Draw itself.
    _camera->SetEnabled(false);
    _camera->background = Camera::Background::Color;
    _camera->backgroundColor = Background;
    // WallPreviewMeshes puts its objects on this layer, which is the only one the camera draws.
    _camera->layers = 1u << CoverLayer;
    _camera->nearPlane = 0.3f;
    _camera->farPlane = 120;
    _camera->target = _texture.get();
    // The wall's material brings its own light. A studio light keeps the menu's fog and shadows out of the picture.
    _camera->studioLight = &object.AddComponent<DirectionalLight>();
    _camera->studioLight->SetEnabled(false);
    _camera->studioLight->castsShadow = false;
}

bool WallPreview::Resize(int width, int height) {
    // Keeps the height that Aspect divides by above zero: a request for 0 by 0 gives 16 by 16.
    width = std::max(width, SmallestTexture);
    height = std::max(height, SmallestTexture);
    if (_texture && _texture->GetWidth() == width && _texture->GetHeight() == height) return false;
    CreateTexture(width, height);
    // CreateTexture has freed the old target, so the camera needs the new one before FitCanonical,
    // which reads the new aspect and draws.
    _camera->target = _texture.get();
    FitCanonical();
    return true;
}

void WallPreview::OnDestroy() {
    // The camera must let go of the texture before it is freed.
    if (_camera) _camera->target = nullptr;
    _texture.reset();
}

void WallPreview::Render() {
    ++_renderCount;
    _camera->Draw();
}

// ---- the wall

int WallPreview::ShownDistance() { return WallPreviewReach::Get().shownDistance; }

bool WallPreview::IsShown(int column) {
    const int distance = WallLayout::Default().Distance[column];
    // A column with a negative distance is not shown at any setting. With a shown distance of 2,
    // the distances 0, 1 and 2 pass.
    return distance >= 0 && distance <= ShownDistance();
}

std::vector<glm::ivec2> WallPreview::ShownSlots() {
    const WallLayout& layout = WallLayout::Default();
    std::vector<glm::ivec2> slots;
    for (int column = 0; column < std::ssize(layout.Columns); ++column)
        for (const int row : {0, 1})
            if (IsShown(column) && layout.IsSlotUsable(column, row)) slots.emplace_back(column, row);
    return slots;
}

Rect WallPreview::PreviewSlotRect(int column, int row) {
    const Rect rect = WallLayout::Default().SlotRect(column, row);
    // Only x shrinks: a slot from x = 2 to 4 in the layout lies from 1 to 2 here.
    const vec2 scale(PresentationWidth, 1);
    return {rect.min * scale, rect.max * scale};
}

// Counts on at least one shown slot; without one, the bounds stay the inverted Nothing.
Rect WallPreview::CanonicalBounds() {
    constexpr float Margin = 0.04f;
    Rect bounds = Nothing;
    for (const glm::ivec2 slot : ShownSlots()) {
        const Rect rect = PreviewSlotRect(slot.x, slot.y);
        bounds = Including(Including(bounds, rect.min), rect.max);
    }
    return {bounds.min - Margin, bounds.max + Margin};
}

float WallPreview::PreviewDepth() { return WallLayout::Default().Depth; }
float WallPreview::FrontDepth() { return -PreviewDepth() / 2 - 0.045f; }

std::vector<Mesh*> WallPreview::WallMeshes() const {
    std::vector<Mesh*> meshes;
    if (!_wall) return meshes;
    for (const MeshRenderer* renderer : _wall->GetObject().GetComponentsInChildren<MeshRenderer>())
        if (renderer->GetMesh()) meshes.push_back(renderer->GetMesh());
    return meshes;
}

void WallPreview::Rebuild(const WallBuildState& state) {
    const WallLayout& layout = WallLayout::Default();
    const int distance = layout.ShownDistance(&state);
    // The exchange stands first so that the shared value is updated even before the first fit,
    // when there is no framing to renew.
    const bool needsRefit = std::exchange(WallPreviewReach::Get().shownDistance, distance) != distance && _fitted;
    // The settling was started on meshes of the wall that is about to go.
    _settling.Stop();
    if (_wall) {
        // Switched off as well as destroyed, so the Render below does not depend on when the
        // object is really removed.
        _wall->GetObject().SetActive(false);
        _wall->GetObject().Destroy();
    }
    _wall = &SceneObject::Create("PreviewWall", &GetObject()).AddComponent<BlockWall>();
    _wall->BuildPresentation(layout, state, _material.get());
    _wall->SetEnabled(false);

    const std::vector<Mesh*> meshes = WallMeshes();
    for (Mesh* mesh : meshes) {
        MeshData& data = mesh->Edit();
        for (vec3& position : data.positions) position = PresentationPoint(position);
        // The frames are already in the preview's space, so they are added after the loop has
        // moved the wall's points. They go into the first mesh only, and before the normals are
        // computed, which halving x has made wrong for slanted faces.
        if (mesh == meshes.front()) WallPreviewMeshes::AddModuleFrames(data, state, ScreenPixel());
        data.RecalculateNormals();
    }
    Render();
    if (needsRefit) FitCanonical();
}

void WallPreview::SyncGhost(WallManager& manager) {
    // Draws only if the glass was really rebuilt, so calling this often is cheap.
    if (_meshes->SyncGhost(manager, ScreenPixel())) Render();
}

// Does not draw; the boxes leave the picture with the next Render.
void WallPreview::ClearGhost() { _meshes->ClearGhost(); }
// Belongs after Rebuild, which stops a running settling and replaces the meshes. OnLateUpdate
// carries it on and draws as long as Advance reports a change.
void WallPreview::SettleClaim(int column, int row) { _settling.Start(WallMeshes(), PreviewSlotRect(column, row)); }

void WallPreview::OnLateUpdate() {
    if (_settling.Advance()) Render();
}

// ---- framing

float WallPreview::Aspect() const { return float(_texture->GetWidth()) / float(_texture->GetHeight()); }

// The camera stands as near as it can while the box around the shown slots fits into the framed share of the picture.
void WallPreview::FitCanonical() {
    _fitted = true;
    const Rect bounds = CanonicalBounds();
    // The box reaches a little beyond the wall so that it encloses what stands before it: the
    // glass at 0.045 and the module frames at 0.075 in front of the wall's face.
    const float front = -PreviewDepth() / 2 - 0.08f, back = PreviewDepth() / 2 + 0.04f;
    _fitRotation = Euler(CameraPitch, CameraYaw, 0);
    _fitCenter = vec3(bounds.GetCenter(), 0);
    _fitTan = HalfViewTan;
    for (int i = 0; i < std::ssize(_fitCorners); ++i) {
        // The bits of i choose right, upper and back, so corner 5 is the lower right one at the
        // back. The inverse rotation then expresses it along the camera's axes.
        const vec3 corner(i & 1 ? bounds.max.x : bounds.min.x, i & 2 ? bounds.max.y : bounds.min.y,
                          i & 4 ? back : front);
        _fitCorners[i] = glm::conjugate(_fitRotation) * (corner - _fitCenter);
    }

    const vec2 slope = vec2(Aspect(), 1) * _fitTan * FramedShare;
    _fitDistance = 0;
    for (const vec3& one : _fitCorners)
        for (const vec3& other : _fitCorners) {
            // At distance d, a corner is in view if it lies within slope * (d + z) of the camera's
            // axis. Adding this condition for one corner at the right edge and another at the left
            // removes the unknown shift and leaves a lower limit for d. Corners at x = 2 and -2
            // with z = 0 and a slope of 0.25 need (4 / 0.25) / 2 = 8 metres.
            const vec2 needed = (vec2(one - other) / slope - one.z - other.z) / 2.f;
            _fitDistance = std::max({_fitDistance, needed.x, needed.y});
        }

    // Each corner allows a range of shifts, and these are the limits common to all. On the axis
    // that decided the distance they meet; on the other there is room left, and the middle centres
    // the box.
    vec2 lowest(-Infinite), highest(Infinite);
    for (const vec3& corner : _fitCorners) {
        const vec2 reach = slope * (_fitDistance + corner.z);
        lowest = glm::max(lowest, vec2(corner) - reach);
        highest = glm::min(highest, vec2(corner) + reach);
    }
    _fitShift = (lowest + highest) / 2.f;
    _zoom = 1;
    _pan = vec2(0);
    MaxZoom = 3;
    ShowFraming();
}

void WallPreview::ApplyCamera() {
    // Zoom narrows the field of view and leaves the camera at its distance, so the perspective
    // stays the same. Zoom 2 turns 32 degrees into about 16.3.
    _camera->fieldOfView = glm::degrees(2 * std::atan(_fitTan / _zoom));
    Transform& eye = _camera->GetTransform();
    eye.SetLocalRotation(_fitRotation);
    eye.SetLocalPosition(_fitCenter + _fitRotation * vec3(_fitShift + _pan, -_fitDistance));
}

void WallPreview::ShowFraming() {
    // The camera is moved first, so that listeners already find the new view.
    ApplyCamera();
    FramingChanged.Raise();
    Render();
}

void WallPreview::SetView(float zoom, vec2 pan) {
    zoom = std::max(zoom, SmallestZoom);
    // An unchanged view neither raises the event nor draws. MaxZoom and ClampPan are not applied
    // here.
    if (zoom == _zoom && pan == _pan) return;
    _zoom = zoom;
    _pan = pan;
    ShowFraming();
}

vec2 WallPreview::ViewSizeAt(float zoom) const { return vec2(Aspect(), 1) * (2 * _fitDistance * _fitTan / zoom); }

// Taken at zoom 1 whatever the current zoom, so lines built with it grow in the picture as the
// view zooms in. A view 5.4 metres wide gives 0.01.
float WallPreview::ScreenPixel() const { return ViewSizeAt(1).x / 540; }

vec2 WallPreview::ClampPan(vec2 pan, float zoom) const {
    if (zoom <= 1) return vec2(0);
    // A pan between `lower` and `upper` shows every corner. When the box is larger than the view, the two change sides,
    // and at each of them an edge of the box meets an edge of the view.
    vec2 lower(-Infinite), upper(Infinite);
    for (const vec3& corner : _fitCorners) {
        const vec2 reach = vec2(Aspect(), 1) * ((corner.z + _fitDistance) * _fitTan / zoom);
        lower = glm::max(lower, vec2(corner) - reach - _fitShift);
        upper = glm::min(upper, vec2(corner) + reach - _fitShift);
    }
    for (const int axis : {0, 1}) {
        // Where the whole box fits, both limits become the allowed pan nearest to 0: limits of 0.3
        // and 1 become 0.3, and -0.5 and 2 become 0.
        if (lower[axis] <= upper[axis]) lower[axis] = upper[axis] = std::clamp(0.f, lower[axis], upper[axis]);
        // The range includes 0 on both axes, which also keeps the bounds of the clamp in order. A
        // lower limit of 2 and an upper one of -2 allow pans from -2 to 2.
        pan[axis] = std::clamp(pan[axis], std::min(upper[axis], 0.f), std::max(lower[axis], 0.f));
    }
    return pan;
}

// This and ToViewport compute in the rig's own space, because floats are coarse at the rig's place in the world.
vec2 WallPreview::GesturePan(vec2 from, vec2 to, float zoom) const {
    const vec2 slope = vec2(Aspect(), 1) * (2 * _fitTan);
    // An offset of 0.5 is the edge of the picture, where the ray's slope is the tangent of half
    // the field of view at the current zoom.
    const Ray ray{_camera->GetTransform().GetLocalPosition(), _fitRotation * Normalize(vec3(from * slope / _zoom, 1))};
    const std::optional<float> distance = Plane::Through({0, 0, FrontDepth()}, WorldForward).Hit(ray);
    if (!distance || *distance <= 0) return vec2(0);
    const vec3 touched = glm::conjugate(_fitRotation) * (ray.At(*distance) - _fitCenter);
    const vec2 seen = slope * (touched.z + _fitDistance) / std::max(zoom, SmallestZoom);
    // The camera has to stand at `touched - to * seen` along its axes; subtracting the shift and
    // the current pan leaves the change.
    return vec2(touched) - to * seen - _fitShift - _pan;
}

vec2 WallPreview::PanToSlot(int column, int row) const {
    // Clamps for the current zoom, so at zoom 1 the result is 0. To zoom in on a slot, set the
    // zoom first.
    return ClampPan(vec2(SlotCameraCenter(column, row)) - _fitShift);
}

// ---- where the slots are

vec3 WallPreview::ToViewport(const vec3& point) const {
    // Undoes what ApplyCamera sets, and so has to change along with it. A point on the camera's
    // axis ends at (0.5, 0.5).
    const vec3 seen = glm::conjugate(_fitRotation) * (point - _fitCenter) - vec3(_fitShift + _pan, -_fitDistance);
    return {vec2(seen) * _zoom / (vec2(Aspect(), 1) * (2 * _fitTan * seen.z)) + 0.5f, seen.z};
}

vec3 WallPreview::SlotCameraCenter(int column, int row) const {
    const vec3 center(PreviewSlotRect(column, row).GetCenter(), -PreviewDepth() / 2);
    return glm::conjugate(_fitRotation) * (center - _fitCenter);
}

vec3 WallPreview::SlotViewportPoint(int column, int row, float x, float y) const {
    const Rect rect = PreviewSlotRect(column, row);
    return ToViewport({rect.min + vec2(Clamp01(x), Clamp01(y)) * rect.GetSize(), FrontDepth()});
}

vec2 WallPreview::SlotFrontViewportSize(int column, int row) const {
    const vec2 size = PreviewSlotRect(column, row).GetSize();
    const float front = FrontDepth();
    // Measured from the origin, not at the slot's own place, so slots of equal size get equal
    // results despite the perspective.
    const vec3 origin = ToViewport({0, 0, front});
    return {std::abs(ToViewport({size.x, 0, front}).x - origin.x),
            std::abs(ToViewport({0, size.y, front}).y - origin.y)};
}

vec3 WallPreview::SlotViewportCorner(int column, int row, int corner) const {
    const Rect rect = PreviewSlotRect(column, row);
    return ToViewport({corner & 1 ? rect.max.x : rect.min.x, corner & 2 ? rect.max.y : rect.min.y,
                       corner & 4 ? PreviewDepth() / 2 : FrontDepth()});
}

Rect WallPreview::SlotViewportRect(int column, int row) const {
    Rect rect = Nothing;
    // Takes the four front corners only. The turned camera makes the front a skewed shape, and
    // this is the upright box around it.
    for (int corner = 0; corner < 4; ++corner) rect = Including(rect, SlotViewportCorner(column, row, corner));
    return rect;
}

}  // namespace game
