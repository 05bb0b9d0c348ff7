/*
 * Places and turns a marker in the late update, from its target's visibility state and the
 * camera's view. GetScreenPosition finds a pixel position within the limits of Dimensions, and
 * GetAngles derives the turn from that position. Nothing moves until Initialize has run and both a
 * camera and a visibility handler are set. The limits are worked out anew each time, so a new
 * screen size counts at once, but the marker's own size stays as Initialize measured it.
 */
#include "game/presentation/markers/marker.h"

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/render/camera.h"
#include "engine/space/rotation.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"

namespace game {

static vec2 GetScreenSize() { return Application::Current().screen.size; }

REGISTER(Marker)
void Marker::Describe(Fields<Marker>& fields) {
    FIELDS(_rectTransform, _iconTransform, _iconImage, _image, _angleWhenVisible, _deltaAngle);
}

vec2 Marker::Dimensions::Min() const {
    // The larger of half the picture and the indent counts on each axis: a width of 100 gives 50
    // with a left indent of 30, but 80 with one of 80.
    return glm::max(vec2(ImageWidth, ImageHeight) / 2.f, vec2(ScreenLimits->LeftIndent(), ScreenLimits->DownIndent()));
}

vec2 Marker::Dimensions::Max() const {
    const vec2 indents(ScreenLimits->RightIndent(), ScreenLimits->UpIndent());
    return GetScreenSize() - glm::max(vec2(ImageWidth, ImageHeight) / 2.f, indents);
}

void Marker::Initialize(Camera* camera, std::shared_ptr<IScreenLimits> screenLimits) {
    const vec2 pixels = _rectTransform->GetSize() * Canvas::FindAbove(GetObject())->GetScaleFactor();
    _camera = camera;
    _dimensions = {pixels.x, pixels.y, std::move(screenLimits)};
    _initialized = true;
}

void Marker::SetMarkerColor(const Color& color) { _image->SetColor(color); }
void Marker::SetIconActive(bool isActive) { _iconImage->GetObject().SetActive(isActive); }
void Marker::SetIconColor(const Color& color) { _iconImage->SetColor(color); }
void Marker::SetIconSprite(Sprite* sprite) { _iconImage->SetSprite(sprite); }

void Marker::OnLateUpdate() {
    if (!_camera || !_targetVisibilityHandler || !_initialized) return;
    const VisibilityState state = _targetVisibilityHandler->GetState();
    const vec2 position = GetScreenPosition(state);
    _rectTransform->SetPosition(_rectTransform->GetParentRect()->ScreenToWorld(position));
    _rectTransform->SetEulerAngles(GetAngles(state, position));
    // This sets the icon upright again after the marker has turned, so it must follow the line
    // above.
    if (!_rotateIcon) _iconTransform->SetRotation(NoRotation);
}

vec2 Marker::GetScreenPosition(VisibilityState state) const {
    const vec2 min = _dimensions.Min(), max = _dimensions.Max();
    const vec3 point = _targetVisibilityHandler->CheckedPoint().GetPosition();
    if (state != VisibilityState::BehindCamera) return glm::clamp(vec2(_camera->WorldToScreen(point)), min, max);

    // The point is mirrored through the camera's plane, so that it keeps its side wherever the camera looks.
    const Transform& view = _camera->GetTransform();
    const float depth = Plane::Through(view.GetPosition(), view.GetForward()).DistanceTo(point);
    // The depth is negative behind the camera: at -3 the point moves 6 along the view direction
    // and ends 3 in front.
    const vec3 mirrored = _camera->WorldToScreen(point - 2 * depth * view.GetForward());
    // The marker goes to the nearer side border, and only its height follows the target.
    const bool isLeft = std::abs(mirrored.x - min.x) <= std::abs(mirrored.x - max.x);
    return {isLeft ? min.x : max.x, glm::clamp(mirrored.y, min.y, max.y)};
}

vec3 Marker::GetAngles(VisibilityState state, vec2 position) const {
    if (state == VisibilityState::Visible) return _angleWhenVisible;
    const vec2 direction = position - GetScreenSize() / 2.f;
    // A position straight to the right of the centre gives 0 degrees, and one straight above it
    // gives 90.
    return _deltaAngle + vec3(0, 0, glm::degrees(std::atan2(direction.y, direction.x)));
}

}  // namespace game
