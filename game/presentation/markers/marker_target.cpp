/*
 * Works out where a point of the world lies for a camera, and whether a target wants a marker for
 * that. GetState returns exactly one flag, which MustConsider tests against the target's set.
 */
#include "game/presentation/markers/marker_target.h"

#include "engine/base/register.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/sprite.h"

namespace game {

REGISTER(VisibilityHandler)
void VisibilityHandler::Describe(Fields<VisibilityHandler>& fields) { FIELDS(_checkedPoint); }

void VisibilityHandler::Activate(Camera* camera) {
    _camera = camera;
    _activated = true;
}

VisibilityState VisibilityHandler::GetState() const {
    if (!_activated || !_camera) return VisibilityState::Inactive;
    const vec3 point = _camera->WorldToViewport(_checkedPoint->GetPosition());
    // This test comes first, since a point behind the camera can also have x and y between 0 and
    // 1.
    if (point.z < 0) return VisibilityState::BehindCamera;
    const bool isInView = 0 < point.x && point.x < 1 && 0 < point.y && point.y < 1;
    return isInView ? VisibilityState::Visible : VisibilityState::Invisible;
}

REGISTER(MarkerTarget)
void MarkerTarget::Describe(Fields<MarkerTarget>& fields) {
    FIELDS(_visibilityHandler, _id, _consideredStates, _markerColor, _showIcon, _rotateIcon, _iconColor, _iconSprite);
}

bool MarkerTarget::MustConsider() const {
    // The default set is 4 + 8 = 12: BehindCamera gives 12 & 8 = 8, so true, and Visible gives 12
    // & 2 = 0, so false.
    return GetObject().IsActive() && (_consideredStates & static_cast<uint32_t>(_visibilityHandler->GetState()));
}

}  // namespace game
