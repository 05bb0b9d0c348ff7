/*
 * Lends a camera a texture to draw into for as long as the container is enabled. OnCreate
 * remembers the camera's pose, OnEnable makes the texture, and Release undoes both, whether it is
 * called directly or through OnDisable.
 */
#include "game/ui/previews/object_preview_container.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/render/graphics.h"
#include "engine/scene/scene_object.h"

namespace game {

REGISTER(ObjectPreviewContainer)
void ObjectPreviewContainer::Describe(Fields<ObjectPreviewContainer>& fields) {
    FIELDS(_camera, _spawnPoint, _textureScales);
}

void ObjectPreviewContainer::OnCreate() {
    _position = _camera->GetTransform().GetPosition();
    _rotation = _camera->GetTransform().GetRotation();
}

// A narrow screen shrinks the picture, which smooths it as well, and its phone has less memory.
static int GetSamples() {
    const int width = Application::Current().screen.size.x, most = Graphics::Current().GetQuality().samples;
    // With a quality of 4 samples, a screen 1080 wide gets 4, one of 720 gets 2 and one of 540
    // gets 1.
    return width >= 1080 ? most : std::min(most, width > 540 ? 2 : 1);
}

void ObjectPreviewContainer::OnEnable() {
    const RenderTexture::Settings settings{.samples = GetSamples()};
    _previewTexture = std::make_unique<RenderTexture>(int(_textureScales.x), int(_textureScales.y), settings);
    _camera->target = _previewTexture.get();
}

void ObjectPreviewContainer::ResetPosition() { _camera->GetTransform().SetPositionAndRotation(_position, _rotation); }

void ObjectPreviewContainer::Release() {
    ResetPosition();
    // The camera lets go of the texture before it is destroyed, so that its target doesn't point
    // to freed memory.
    _camera->target = nullptr;
    _previewTexture.reset();
    GetObject().SetActive(false);
    SceneObjectInstance::Release();
}

}  // namespace game
