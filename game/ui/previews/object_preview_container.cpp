#include "game/ui/previews/object_preview_container.h"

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

void ObjectPreviewContainer::OnEnable() {
    const RenderTexture::Settings settings{.samples = Graphics::Current().GetQuality().samples};
    _previewTexture = std::make_unique<RenderTexture>(int(_textureScales.x), int(_textureScales.y), settings);
    _camera->target = _previewTexture.get();
}

void ObjectPreviewContainer::ResetPosition() { _camera->GetTransform().SetPositionAndRotation(_position, _rotation); }

void ObjectPreviewContainer::Release() {
    ResetPosition();
    _camera->target = nullptr;
    _previewTexture.reset();
    GetObject().SetActive(false);
    SceneObjectInstance::Release();
}

}  // namespace game
