#pragma once
// Sees the world from its object's place along its forward direction. Enabled cameras are drawn each frame, in the
// order of their `depth`. Everything but drawing works without a screen.
#include "engine/render/gpu_handle.h"
#include "engine/render/render_texture.h"
#include "engine/scene/component.h"
#include "engine/space/color.h"
#include "engine/space/shapes.h"

namespace engine {

class DirectionalLight;

class Camera : public Component {
    REFLECTED(Camera, Component)
    static void Describe(Fields<Camera>& fields);

public:
    // What is there before it draws.
    enum class Background : uint8_t {
        Sky,
        Color,
        Depth,    // what earlier cameras drew; all is nearer than that
        Nothing,  // the same, and their depths count
    };

    bool orthographic = false;
    float fieldOfView = 60;      // from the lower to the upper border, degrees
    float orthographicSize = 5;  // half the height of what an orthographic camera sees, metres
    float nearPlane = 0.3f;      // metres
    float farPlane = 1000;
    float depth = 0;        // greater is drawn later
    uint32_t layers = ~0u;  // bit n: objects of layer n are seen
    Background background = Background::Sky;
    Color backgroundColor{0.19f, 0.3f, 0.47f, 0};
    Ref<RenderTexture> target;  // none: the screen
    bool needsDepth = false;    // _CameraDepth is kept in every frame, not only when a shader asks in time
    bool hasEffects = true;     // glow and vignette, on the screen only
    // A camera with a studio light sees things in that light, even while it is switched off, and in the standard ambient
    // light. It ignores the sun, the ambient light and the fog of the scene.
    Ref<DirectionalLight> studioLight;

    // The camera that shows the game: of those that draw on the screen the one that is drawn first. None without one.
    static Camera* GetMain();

    // Pixels of what it draws on.
    vec2 GetSize() const;
    float GetAspect() const;

    mat4 GetViewMatrix() const;        // from the world into the camera's space, z forward
    mat4 GetProjectionMatrix() const;  // from there to -1..1

    // x and y are pixels from the lower left corner, z is the distance along the view; negative behind the camera.
    vec3 WorldToScreen(const vec3& point) const;
    vec3 ScreenToWorld(const vec3& point) const;
    // The same with 0..1 for pixels.
    vec3 WorldToViewport(const vec3& point) const;
    vec3 ViewportToWorld(const vec3& point) const;
    // From the near plane on.
    Ray ScreenToRay(const vec2& point) const;
    Ray ViewportToRay(const vec2& point) const;

    // Whether a part of the box may be seen.
    bool Sees(const Bounds& bounds) const;

    // Now, also when it is not enabled; nothing without a screen.
    void Draw();

protected:
    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace engine
