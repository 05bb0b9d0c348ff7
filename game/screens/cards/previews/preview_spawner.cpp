/*
 * Loads a preview container while the element is enabled, shows its texture in an image and moves
 * its camera. OnEnable starts the load and OnDisable gives the container back. A pose that is
 * asked for before the container arrives waits in _waitingPose, and Load then hands it to SetSetup
 * as an instant one. SetSetup, ResetPosition and OnDisable share one camera tween and kill it
 * before they go on.
 */
#include "game/screens/cards/previews/preview_spawner.h"

#include "engine/base/register.h"
#include "engine/tween/transform_tweens.h"
#include "engine/ui/image.h"
#include "game/services/assets/assets_manager.h"

namespace game {
namespace {
constexpr float CameraMoveSeconds = 0.5f;
}

REGISTER(PreviewSpawner)
void PreviewSpawner::Describe(Fields<PreviewSpawner>& fields) {
    FIELDS(_renderImage, _previewContainerContract, _position);
}

void PreviewSpawner::OnEnable() {
    UiElement::OnEnable();
    Load(UntilDisabled()).Forget();
}

Task<> PreviewSpawner::Load(CancelToken untilDisabled) {
    _assetsManager->EnqueueContract(_previewContainerContract);
    game::ObjectPreviewContainer* container = co_await _assetsManager->GetAsset(_previewContainerContract);
    if (!container) co_return;
    // The element may have been disabled during the wait. OnDisable found no container then, so it
    // has to be released here.
    if (untilDisabled.IsCancelled()) co_return container->Release();

    _previewContainer = container;
    // Without a parent, the container takes _position as a place in the world.
    container->GetObject().SetParent(nullptr);
    container->GetTransform().SetPosition(_position);
    _renderImage->SetTexture(container->PreviewTexture());
    if (const auto pose = std::exchange(_waitingPose, std::nullopt); pose && pose->image)
        SetSetup(*pose->image, pose->position, pose->rotation, true);
}

void PreviewSpawner::SetSetup(RawImage& image, vec3 position, quat rotation, bool instant) {
    if (!_previewContainer) {
        _waitingPose = Pose{&image, position, rotation};
        return;
    }
    image.SetTexture(_previewContainer->PreviewTexture());
    // A tween left running would pull the camera away from the new pose, even from an instant one.
    _cameraTween.Kill();
    Transform& camera = _previewContainer->Camera().GetTransform();
    if (instant) return camera.SetPositionAndRotation(position, rotation);

    _cameraTween = TweenSequence(*this)
                       .Append(MoveTo(camera, position, CameraMoveSeconds).With(Ease::InOutSine))
                       .Join(RotateTo(camera, rotation, CameraMoveSeconds).With(Ease::InOutSine));
}

void PreviewSpawner::ResetPosition() {
    _cameraTween.Kill();
    // A waiting pose would otherwise undo the reset as soon as the container arrives.
    _waitingPose.reset();
    if (_previewContainer) _previewContainer->ResetPosition();
}

void PreviewSpawner::OnDisable() {
    UiElement::OnDisable();
    _cameraTween.Kill();
    _waitingPose.reset();
    if (!_previewContainer) return;
    _renderImage->SetTexture(nullptr);  // The texture goes with the container.
    std::exchange(_previewContainer, nullptr)->Release();
}

}  // namespace game
