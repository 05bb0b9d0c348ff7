#pragma once
// Draws the game: everything that cameras see, each frame, with the sun's shadows, sky, fog and effects. Without a
// screen it knows the same cameras, renderers and values, and drawing does nothing.
#include <memory>
#include <vector>

#include "engine/base/event.h"
#include "engine/render/environment.h"
#include "engine/render/renderer.h"
#include "engine/render/shader_values.h"

namespace engine {

class Camera;
class RenderTexture;
class UiBatch;

struct DrawingQuality {
    int shadowResolution = 1024;  // pixels of one shadow map each way; 0: no shadows
    int shadowMaps = 3;           // 1 to 4
    float shadowDistance = 400;   // metres from the camera
    int samples = 4;              // 1 leaves the borders of things rough
    float glow = 0.5f;            // 0 to 1 around bright things
    float vignette = 0.35f;       // how much darker the corners are
};

class Graphics {
public:
    static Graphics& Current();

    Graphics();
    ~Graphics();

    Environment environment;
    DrawingQuality quality;
    ShaderValues values;  // for all shaders, where neither renderer nor material has one

    // Between these there is a context to draw with. Open needs it to be current.
    void Open();
    void Close();
    bool IsOpen() const { return _gpu != nullptr; }

    // All enabled cameras, and what belongs on top of them. Into the screen's framebuffer.
    void DrawFrame();
    // What the screen shows, or nothing but black without a screen.
    std::unique_ptr<Texture> TakePicture();

    // ---- places for later passes; whoever subscribes draws there with the calls below

    Event<Camera&> OnBeforeSky{Failures::Logged};      // opaque things are drawn
    Event<Camera&> OnBeforeEffects{Failures::Logged};  // all is drawn, glow and vignette follow
    Event<Camera&> OnAfterCamera{Failures::Logged};
    Event<> OnOverlay{Failures::Logged};  // after all cameras, on the screen

    void Draw(Mesh& mesh, const mat4& matrix, Material& material, size_t submesh = 0);
    // What a renderer shows, with another material.
    void Draw(Renderer& renderer, Material& material);
    void Draw(const UiBatch& batch);
    // Covers all with the material; `source` becomes its _MainTex.
    void Fill(Material& material, Texture* source = nullptr);
    // Copies what the current camera has drawn so far. It copies nothing for a camera that draws over others.
    void CopyPicture(RenderTexture& copy);

    // ---- render textures, at any time

    void Clear(RenderTexture& target, const Color& color);
    void Copy(Texture& source, RenderTexture& target);
    // The following draws go there until SetTarget is called again; none goes back to where the camera draws.
    void SetTarget(RenderTexture* target);
    // Waits for the GPU; then the texture's pixels can be read.
    void ReadBack(RenderTexture& source);

    // 1 m each way, around its origin.
    Mesh& GetCube() { return _cube; }

    // ---- what there is

    const std::vector<Camera*>& GetCameras() const { return _cameras; }  // enabled ones
    DirectionalLight* GetSun() const;

private:
    friend class Camera;
    friend class Renderer;
    friend class DirectionalLight;
    struct Drawing;

    void DrawNow(Camera& camera);
    void DrawCamera(Camera& camera);
    void FillView(const Camera& camera);
    void DrawShadows(const Camera& camera);
    void FinishPicture(bool hasEffects);

    std::vector<Camera*> _cameras;  // in the order in which they were enabled
    std::vector<Renderer*> _renderers;
    std::vector<DirectionalLight*> _lights;
    Mesh _cube;
    std::unique_ptr<Drawing> _gpu;
};

}  // namespace engine
