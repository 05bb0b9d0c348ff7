/*
 * Converts between world, viewport and pixel coordinates from the object's transform and the lens
 * fields. Nothing is cached, so each call reflects the current transform, fields and target size.
 * The pixel methods scale the viewport ones, and enabling or disabling a camera edits the list in
 * Graphics.
 */
#include "engine/render/camera.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/render/frustum.h"
#include "engine/render/graphics.h"
#include "engine/scene/transform.h"

namespace engine {

REGISTER(Camera)
void Camera::Describe(Fields<Camera>& fields) {
    FIELDS(orthographic, fieldOfView, orthographicSize, nearPlane, farPlane, depth, layers, background);
    FIELDS(backgroundColor, target, needsDepth, hasEffects, studioLight);
}

// Cameras with a target are passed over; at equal depth the earlier one in the list wins.
Camera* Camera::GetMain() {
    Camera* first = nullptr;
    for (Camera* camera : Graphics::Current().GetCameras())
        if (!camera->target && (!first || camera->depth < first->depth)) first = camera;
    return first;
}

vec2 Camera::GetSize() const {
    if (target) return {target->GetWidth(), target->GetHeight()};
    return Application::Current().screen.size;
}

float Camera::GetAspect() const {
    const vec2 size = GetSize();
    return size.y > 0 ? size.x / size.y : 1;
}

// The conjugate inverts a unit quaternion; the object's scale plays no part.
mat4 Camera::GetViewMatrix() const {
    const Transform& transform = GetTransform();
    return glm::translate(glm::mat4_cast(glm::conjugate(transform.GetRotation())), -transform.GetPosition());
}

mat4 Camera::GetProjectionMatrix() const {
    if (!orthographic) return glm::perspectiveLH_NO(glm::radians(fieldOfView), GetAspect(), nearPlane, farPlane);
    const float width = orthographicSize * GetAspect();
    return glm::orthoLH_NO(-width, width, -orthographicSize, orthographicSize, nearPlane, farPlane);
}

vec3 Camera::WorldToViewport(const vec3& point) const {
    const vec4 seen = GetViewMatrix() * vec4(point, 1);
    const vec4 clip = GetProjectionMatrix() * seen;
    // In perspective, w equals the view distance, so a point level with the camera would divide by
    // zero; it gets the centre, 0.5, 0.5.
    const vec2 place = clip.w == 0 ? vec2(0) : vec2(clip) / clip.w;
    return {place * 0.5f + 0.5f, seen.z};
}

vec3 Camera::ViewportToWorld(const vec3& point) const {
    const mat4 projection = GetProjectionMatrix();
    // Undoes the projection's scale without inverting the matrix. In perspective, the offset also
    // grows with distance: with a 60 degree view, y = 1 and z = 10 give 1 / 1.732 * 10, about 5.77
    // m up.
    vec2 place = (vec2(point) * 2.0f - 1.0f) / vec2(projection[0][0], projection[1][1]);
    if (!orthographic) place *= point.z;
    return GetTransform().GetPosition() + GetTransform().GetRotation() * vec3(place, point.z);
}

vec3 Camera::WorldToScreen(const vec3& point) const { return WorldToViewport(point) * vec3(GetSize(), 1); }

Ray Camera::ViewportToRay(const vec2& point) const {
    // Two points one metre apart in depth give the direction, so orthographic rays come out
    // parallel.
    const vec3 start = ViewportToWorld(vec3(point, nearPlane));
    return {start, Normalize(ViewportToWorld(vec3(point, nearPlane + 1)) - start)};
}
Ray Camera::ScreenToRay(const vec2& point) const { return ViewportToRay(point / GetSize()); }

bool Camera::Sees(const Bounds& bounds) const {
    return Frustum(GetProjectionMatrix() * GetViewMatrix()).MayHold(bounds);
}

void Camera::Draw() { Graphics::Current().DrawNow(*this); }

void Camera::OnEnable() { Graphics::Current()._cameras.push_back(this); }
void Camera::OnDisable() { std::erase(Graphics::Current()._cameras, this); }

}  // namespace engine
