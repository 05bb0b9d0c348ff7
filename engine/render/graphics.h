#pragma once
// Draws the game: everything that cameras see, each frame, with the sun's shadows, sky, fog and effects. Without a
// screen it knows the same cameras, renderers and values, and drawing does nothing.
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/render/draw_counts.h"
#include "engine/render/environment.h"
#include "engine/render/renderer.h"
#include "engine/render/shader_values.h"

namespace engine {

class Camera;
class RenderTexture;
class UiBatch;
class Volume;

class DrawingQuality : public Object {
    REFLECTED(DrawingQuality, Object)

public:
    std::string name = "Standard quality";
    bool hasShadows = true;       // of the sun
    int shadowResolution = 1024;  // pixels of one shadow map each way
    int shadowMaps = 3;           // 1 to 4
    float shadowDistance = 400;   // metres from the camera
    int samples = 4;              // 1 leaves the borders of things rough
    float glow = 0.5f;            // 0 to 1 around bright things
    float vignette = 0.35f;       // how much darker the corners are
    // A mesh may stray from its true form by the picture's height divided by this: by one pixel of a phone.
    float detail = 1920;
};

class Graphics {
public:
    static Graphics& Current();

    Graphics();
    ~Graphics();

    Environment environment;
    DrawingQuality quality;
    Ref<DrawingQuality> qualityOverride;  // counts in place of `quality` while there is one
    // Open turns this off when the driver lacks them. Whatever reads _CameraDepth is then left out.
    bool hasDepthTextures = true;
    ShaderValues values;  // for all shaders, where neither renderer nor material has one

    DrawingQuality& GetQuality() { return qualityOverride ? *qualityOverride : quality; }

    // Between these there is a context to draw with. Open needs it to be current.
    void Open();
    void Close();
    bool IsOpen() const { return _gpu != nullptr; }
    // Render textures are empty in a new context, so their owners draw them again.
    Event<> OnOpened{Failures::Logged};

    static constexpr const char* Api = "OpenGL ES 3.0";
    // Whether there is a shader of this name, and with a context also whether it compiles.
    bool SupportsShader(const std::string& shader);

    // All enabled cameras, and what belongs on top of them. Into the screen's framebuffer.
    void DrawFrame();
    // What the screen shows, or nothing but black without a screen.
    std::unique_ptr<Texture> TakePicture();
    // What the last frame drew, with all that was drawn into textures since the frame before it.
    const DrawCounts& GetCounts() const { return _counts; }

    // A subscriber may call HideCamerasBelow.
    Event<> OnBeforeFrame{Failures::Logged};
    // Something opaque covers the screen in this frame, so the screen's cameras of a smaller depth aren't drawn.
    void HideCamerasBelow(float depth) { _hiddenBelow = depth; }

    // ---- places for later passes; whoever subscribes draws there with the calls below

    Event<Camera&> OnBeforeSky{Failures::Logged};      // opaque things are drawn
    Event<Camera&> OnAfterSky{Failures::Logged};       // transparent things follow
    Event<Camera&> OnBeforeEffects{Failures::Logged};  // all is drawn, glow and vignette follow
    Event<Camera&> OnAfterCamera{Failures::Logged};
    Event<> OnOverlay{Failures::Logged};  // after all cameras, on the screen

    // Whether shaders can read _CameraDepth now.
    bool CanReadDepth() const;

    // `pass` is one of the material's passes.
    void Draw(Mesh& mesh, const mat4& matrix, Material& material, size_t submesh = 0, int pass = 0);
    // What renderers show, with another material. Their meshes may stray by `tolerance` metres; without a tolerance
    // they are as fine as the present camera needs them.
    void Draw(std::span<Renderer* const> renderers, Material& material, int pass = 0,
              std::optional<float> tolerance = {});
    void Draw(const UiBatch& batch);
    // Covers all with the material; `source` becomes its _MainTex.
    void Fill(Material& material, Texture* source = nullptr, int pass = 0);
    // Copies what the current camera has drawn so far. It copies nothing for a camera that draws over others.
    void CopyPicture(RenderTexture& copy);

    // ---- render textures, at any time

    void Clear(RenderTexture& target, const Color& color);
    void Copy(Texture& source, RenderTexture& target);
    // Fills the target with a pass of the material, whose _MainTex is `source`. No target means the camera's picture.
    void Blit(Texture* source, RenderTexture* target, Material& material, int pass = 0);
    // The following draws go there until SetTarget is called again; none goes back to where the camera draws.
    void SetTarget(RenderTexture* target);
    // Waits for the GPU; then the texture's pixels can be read.
    void ReadBack(RenderTexture& source);

    // 1 m each way, around its origin.
    Mesh& GetCube() { return _cube; }

    // ---- what there is

    const std::vector<Camera*>& GetCameras() const { return _cameras; }  // enabled ones
    // Whether a camera that is drawn may see it.
    bool IsVisible(const Renderer& renderer) const;
    // Grows whenever a renderer is enabled.
    uint64_t GetRenderersVersion() const { return _renderersVersion; }
    DirectionalLight* GetSun() const;

private:
    friend class Camera;
    friend class Renderer;
    friend class DirectionalLight;
    friend class DrawList;
    friend class Volume;
    struct Drawing;

    uint64_t TakeNumber() { return ++_lastNumber; }
    void FindCover();
    std::vector<Camera*> GetCamerasToDraw() const;
    void FindRenderers(const Camera& camera);
    void PrepareCoveredWorld();
    void DrawNow(Camera& camera);
    void DrawCamera(Camera& camera);
    void FillView(const Camera& camera);
    void DrawShadows(const Camera& camera);
    void FinishPicture(bool hasEffects);

    std::vector<Camera*> _cameras;  // in the order in which they were enabled
    std::vector<Renderer*> _renderers;
    std::vector<DirectionalLight*> _lights;
    std::vector<Volume*> _volumes;
    Mesh _cube;
    DrawCounts _counts;
    std::optional<float> _hiddenBelow;
    uint64_t _lastNumber = 0, _renderersVersion = 0;
    std::unique_ptr<Drawing> _gpu;
};

}  // namespace engine
