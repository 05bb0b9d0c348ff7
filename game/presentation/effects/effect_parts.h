#pragma once
// Small components from which content builds effects.
#include <string>

#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/names.h"

namespace engine {
class Camera;
class Decal;
class ParticleEffect;
}  // namespace engine

namespace game {

class DataManager;

// The decal fades out during the last part of a particle effect's duration.
class DecalFadeOut : public Component {
    REFLECTED(DecalFadeOut, Component)
    static void Describe(Fields<DecalFadeOut>& fields);

protected:
    void OnUpdate() override;

private:
    Ref<Decal> _decal;
    Ref<ParticleEffect> _particle;
    float _startFadeTime = 0;  // The part of the duration, 0 to 1, after which the fade begins.
};

// A caller can wait for the end of this particle effect's duration.
class AwaitableParticleSystem : public Component {
    REFLECTED(AwaitableParticleSystem, Component)
    static void Describe(Fields<AwaitableParticleSystem>& fields);

public:
    // These return false, without starting it again, when the effect is being played for another caller.
    Task<bool> TryPlayOnce();
    Task<bool> TryPlay(int times);

protected:
    void OnEnable() override;

private:
    Ref<ParticleEffect> _particleSystem;  // It stands before this component, or it would begin after the stop.
    bool _stopOnEnable = false;
    bool _isPlaying = false;
};

// The object faces the same way as a camera of the scene-object registry.
class CameraLooker : public Component {
    REFLECTED(CameraLooker, Component)
    static void Describe(Fields<CameraLooker>& fields);

protected:
    void OnLateUpdate() override;

private:
    void Construct(DataManager& dataManager);
    void OnCameraChangedHandler(const Camera* camera);

    std::string _cameraKey;
    Ref<Transform> _transform;
    Ref<Transform> _cameraTransform;  // It is none until the camera is known.
    Subscription _onCameraChanged;
};

}  // namespace game
