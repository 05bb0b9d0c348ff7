#pragma once
#include <optional>

#include "engine/space/rotation.h"
#include "engine/tween/tween.h"
#include "game/services/assets/asset_contract.h"
#include "game/ui/framework/ui_element.h"
#include "game/ui/previews/object_preview_container.h"

namespace engine {
class RawImage;
}

namespace game {

class AssetsManager;

// The spawner shows one preview container for as long as it is enabled, and moves its camera between poses.
class PreviewSpawner : public UiElement {
    REFLECTED(PreviewSpawner, UiElement)
    static void Describe(Fields<PreviewSpawner>& fields);

public:
    // It is none until the container has arrived, and again once the spawner is disabled.
    game::ObjectPreviewContainer* ObjectPreviewContainer() const { return _previewContainer.Get(); }

    // Shows the preview in this image and brings the camera to a pose in the world. A pose that is asked for before the
    // container has arrived is set at once when it does.
    void SetSetup(RawImage& image, vec3 position, quat rotation, bool instant);
    // Puts the camera back where the container's template has it.
    void ResetPosition();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    struct Pose {
        Ref<RawImage> image;
        vec3 position;
        quat rotation;
    };

    void Construct(Needs needs) { needs(_assetsManager); }
    Task<> Load(CancelToken untilDisabled);

    Ref<RawImage> _renderImage;
    AddressableInstantiateContract<game::ObjectPreviewContainer> _previewContainerContract;
    // The container's place in the world. ResetPosition needs it to be the position of the container's template.
    vec3 _position{0};

    AssetsManager* _assetsManager = nullptr;
    Ref<game::ObjectPreviewContainer> _previewContainer;
    Tween _cameraTween;
    std::optional<Pose> _waitingPose;
};

}  // namespace game
