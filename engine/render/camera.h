#pragma once
// A camera shows the world from the place of its object, along the object's forward direction. Enabled cameras are
// drawn in each frame, in the order of their `depth`. Without a screen, everything but the drawing works.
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
    // What its picture begins with.
    enum class Background : uint8_t {
        Sky,
        Color,
        Depth,    // the picture of earlier cameras, in front of which it draws everything
        Nothing,  // the same picture, whose nearer things hide what it draws
    };

    bool orthographic = false;
    float fieldOfView = 60;      // from the lower to the upper border, degrees
    float orthographicSize = 5;  // half the height of what an orthographic camera sees, metres
    float nearPlane = 0.3f;      // metres
    float farPlane = 1000;
    float depth = 0;        // Cameras with a greater depth are drawn later.
    uint32_t layers = ~0u;  // Bit n says whether it shows objects of layer n.
    Background background = Background::Sky;
    Color backgroundColor{0.19f, 0.3f, 0.47f, 0};
    Ref<RenderTexture> target;  // It draws on the screen when this is empty.
    bool needsDepth = false;    // keeps _CameraDepth in every frame, even when no shader asks for it early enough
    bool hasEffects = true;     // glow and vignette, which only the screen gets
    // A camera with a studio light sees things in that light, even while it is switched off, and in the standard
    // ambient light. It ignores the sun, the ambient light and the fog of the scene.
    Ref<DirectionalLight> studioLight;

    // Returns the first camera that draws on the screen, which shows the game's world, or null.
    static Camera* GetMain();

    // The size of its picture in pixels.
    vec2 GetSize() const;
    float GetAspect() const;

    mat4 GetViewMatrix() const;        // from the world into the camera's space, z forward
    mat4 GetProjectionMatrix() const;  // from the camera's space to -1..1

    // x and y are pixels from the lower left corner, z is the distance along the view; negative behind the camera.
    vec3 WorldToScreen(const vec3& point) const;
    // The same with 0..1 for pixels.
    vec3 WorldToViewport(const vec3& point) const;
    vec3 ViewportToWorld(const vec3& point) const;
    // Rays begin at the near plane.
    Ray ScreenToRay(const vec2& point) const;
    Ray ViewportToRay(const vec2& point) const;

    // False when no part of the box can be seen.
    bool Sees(const Bounds& bounds) const;

    // Draws at once, even when the camera is disabled. It does nothing without a screen.
    void Draw();

protected:
    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace engine
