#pragma once
#include <memory>

#include "engine/render/camera.h"
#include "game/core/scene_object_instance.h"

namespace game {

// A camera and a spawn point somewhere out of sight. The camera draws whatever stands at the spawn point into a texture,
// which a screen shows in a RawImage. Containers come from the asset service; content/ui/preview_container.json is the
// template to start from.
class ObjectPreviewContainer : public SceneObjectInstance {
    REFLECTED(ObjectPreviewContainer, SceneObjectInstance)
    static void Describe(Fields<ObjectPreviewContainer>& fields);

public:
    // The container makes a new texture each time it is enabled, and has none while it is disabled.
    RenderTexture* PreviewTexture() const { return _previewTexture.get(); }
    engine::Camera& Camera() const { return *_camera; }
    Transform& SpawnPoint() const { return *_spawnPoint; }

    // Puts the camera back where it stood in the world when the container was created.
    void ResetPosition();
    // A container that is disabled releases itself.
    void Release() override;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { Release(); }

private:
    Ref<engine::Camera> _camera;
    Ref<Transform> _spawnPoint;
    glm::vec2 _textureScales{512, 512};  // width and height of the texture in pixels

    std::unique_ptr<RenderTexture> _previewTexture;
    glm::vec3 _position{0};
    glm::quat _rotation{1, 0, 0, 0};
};

}  // namespace game
