#pragma once
#include <string>

#include "game/ui/framework/ui_element.h"

namespace game {

class InputManager;
class OfferRewardPreview;

// The rotator lies over a preview and lets a finger turn its model. The model swings on when the finger is lifted, and
// after a while it turns back to its initial rotation.
class InteractableRotator : public UiElement {
    REFLECTED(InteractableRotator, UiElement)
    static void Describe(Fields<InteractableRotator>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    void Construct(Needs needs, DataManager& dataManager);
    Task<> ListenForRelease();
    void SetModel(Transform* model);
    void ResetModel();
    void TurnModel(float degrees);

    std::string _previewTransformKey;  // under which the DataManager has the model's transform
    float _rotationSpeed = 10;         // degrees for each pixel that the finger moves
    float _maxSpeed = 3;               // degrees a frame
    float _inertiaDecay = 0.95f;       // the share of the swing that is left after a frame
    float _returnSpeed = 2;
    float _delayToReturns = 2;                    // seconds
    bool _autoRotate = false;                     // The model spins without end and ignores the finger.
    float _autoRotateSpeed = 2;                   // degrees a frame
    vec3 _initialRotation{0};                     // Euler angles in degrees
    Ref<OfferRewardPreview> _offerRewardPreview;  // It keeps its weapon while the finger is down; may be unset.

    InputManager* _inputManager = nullptr;
    Ref<Transform> _previewPlayerTransform;
    Subscription _onModelChanged;
    vec3 _currentVelocity{0};  // x is the turn in degrees a frame
    float _timer = 0;          // seconds until the model turns back
    bool _touch = false;
    bool _isConstructed = false;
};

}  // namespace game
