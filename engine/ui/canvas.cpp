/*
 * Fits canvases to the screen or a camera, settles their sorting and computes the matrix that
 * takes their points to pixels. An enabled canvas is listed in the current Ui, and the setters
 * just store values and mark that Ui as changed. FitToScreen works out size, position and scale,
 * which the pixel matrix then builds on.
 */
#include "engine/ui/canvas.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/ui.h"

namespace engine {

REGISTER(Canvas)

void Canvas::Describe(Fields<Canvas>& fields) {
    fields("place", &Canvas::_place);
    fields("camera", &Canvas::_camera);
    fields("distance", &Canvas::_distance);
    fields("layer", &Canvas::_layer);
    fields("order", &Canvas::_order);
    fields("overridesSorting", &Canvas::_overridesSorting);
    fields("catchesPointers", &Canvas::_catchesPointers);
}

Canvas* Canvas::FindAbove(const SceneObject& object) { return object.GetComponentInParents<Canvas>(); }

// The search starts at the parent because FindAbove would otherwise return this canvas itself.
bool Canvas::IsRoot() const {
    const SceneObject* parent = GetObject().GetParent();
    return !parent || !FindAbove(*parent);
}
const Canvas& Canvas::GetRoot() const {
    const Canvas* root = this;
    while (const SceneObject* parent = root->GetObject().GetParent()) {
        const Canvas* above = FindAbove(*parent);
        if (!above) break;
        root = above;
    }
    return *root;
}

void Canvas::SetCamera(Camera* camera) {
    _camera = camera;
    Ui::Current().MarkChanged();
}
void Canvas::SetSorting(int layer, int order) {
    _layer = layer;
    _order = order;
    _overridesSorting = true;
    Ui::Current().MarkChanged();
}
void Canvas::InheritSorting() {
    _overridesSorting = false;
    Ui::Current().MarkChanged();
}
void Canvas::SetCatchesPointers(bool catches) {
    _catchesPointers = catches;
    Ui::Current().MarkChanged();
}
// A canvas that doesn't override is no root, so the parent and the canvas above it exist. The
// climb ends at the root at the latest.
int Canvas::GetSortingLayer() const {
    return OverridesSorting() ? _layer : FindAbove(*GetObject().GetParent())->GetSortingLayer();
}
int Canvas::GetSortingOrder() const {
    return OverridesSorting() ? _order : FindAbove(*GetObject().GetParent())->GetSortingOrder();
}

void Canvas::OnEnable() {
    Ui& ui = Ui::Current();
    ui._canvases.push_back(this);
    ui.MarkChanged();
    // A canvas that overrides its sorting or lies in another rectangle may belong to a screen that is about to be put
    // below another canvas. It keeps its layout, and the next update fits it if it is still a root then.
    if (IsRoot() && !_overridesSorting && !Is<RectTransform>(GetTransform().GetParent())) FitToScreen();
    // Nothing fits a canvas in the world, so its rectangle and those below it are worked out here.
    if (_place == Place::World) GetRect().SetSizeDelta(GetRect().GetSizeDelta());
}
void Canvas::OnDisable() {
    Ui& ui = Ui::Current();
    std::erase(ui._canvases, this);
    ui.MarkChanged();
}

float Canvas::GetScaleFor(glm::vec2 pixels) {
    // The smaller ratio wins, so the whole reference size fits: 1080 x 2400 pixels give min(1,
    // 1.25) = 1 and thus 1080 x 2400 units. The lower bound keeps FitToScreen from dividing by
    // zero.
    return std::max(0.001f, std::min(pixels.x / ReferenceSize.x, pixels.y / ReferenceSize.y));
}

void Canvas::FitToScreen() {
    if (_place == Place::World) return;
    const glm::vec2 pixels = _camera ? _camera->GetSize() : glm::vec2(Application::Current().screen.size);
    _scaleFactor = GetScaleFor(pixels);
    const glm::vec2 size = pixels / _scaleFactor;
    RectTransform& rect = GetRect();
    glm::vec3 position(pixels * 0.5f, 0);
    glm::quat rotation(1, 0, 0, 0);
    float scale = _scaleFactor;
    if (_camera) {
        if (_camera->orthographic) {
            scale = 1 / UnitsPerWorldUnit;
            _camera->orthographicSize = size.y * scale / 2;
        } else {
            // The height seen at this distance, divided among the units: 60 degrees at distance 10
            // show about 11.55, so 1920 units get a scale of about 0.006.
            scale = 2 * _distance * std::tan(glm::radians(_camera->fieldOfView) / 2) / size.y;
        }
        const Transform& eye = _camera->GetTransform();
        position = eye.GetPosition() + eye.GetForward() * _distance;
        rotation = eye.GetRotation();
    }
    if (rect.GetSize() != size || rect.GetPivot() != glm::vec2(0.5f))
        rect.SetPivot(glm::vec2(0.5f)).SetAnchor(glm::vec2(0.5f)).SetSizeDelta(size);
    if (rect.GetPosition() != position) rect.SetPosition(position);
    if (rect.GetRotation() != rotation) rect.SetRotation(rotation);
    rect.SetLocalScale(glm::vec3(scale));
}

glm::mat4 Canvas::GetWorldToPixels() const {
    const Camera* camera = _camera ? _camera.Get() : _place == Place::World ? Camera::GetMain() : nullptr;
    // A screen canvas without a camera is already laid out in pixels.
    if (!camera) return glm::mat4(1);
    const glm::vec3 half(camera->GetSize() * 0.5f, 1);
    // Works from right to left. Projected x and y run from -w to w; the shift adds w and half the
    // size scales the sum, so at a width of 1080, -1 becomes 0 and 1 becomes 1080.
    return glm::scale(glm::mat4(1), half) * glm::translate(glm::mat4(1), {1, 1, 0}) * camera->GetProjectionMatrix() *
           camera->GetViewMatrix();
}

namespace {
// Points of the plane have z = 0, so the z column adds nothing. The w row stays, since perspective
// needs the division by it.
glm::mat3 InPlane(const glm::mat4& matrix) {
    auto column = [](const glm::vec4& c) { return glm::vec3(c.x, c.y, c.w); };
    return {column(matrix[0]), column(matrix[1]), column(matrix[3])};
}
}  // namespace

glm::mat3 Canvas::GetToPixels(const RectTransform& rect) const {
    return InPlane(GetWorldToPixels() * rect.GetMatrix());
}

}  // namespace engine
