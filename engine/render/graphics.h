#pragma once
// Graphics draws what the cameras see in each frame, with the sun's shadows, sky, fog and effects. Without a screen the
// same objects exist, and drawing does nothing. docs/drawing.md tells more.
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
    int samples = 4;              // for each pixel; more of them make edges smoother
    float glow = 0.5f;            // 0 to 1 around bright things
    float vignette = 0.35f;       // how much darker the corners are
    // A simplified mesh may stray by the picture's height divided by this, which is about one pixel of a phone.
    float detail = 1920;
};

class Graphics {
public:
    static Graphics& Current();

    Graphics();
    ~Graphics();

    Environment environment;
    DrawingQuality quality;
    Ref<DrawingQuality> qualityOverride;  // replaces `quality` unless it is empty
    // Open turns this off when the driver lacks them. Whatever reads _CameraDepth is then left out.
    bool hasDepthTextures = true;
    ShaderValues values;  // for all shaders, where neither renderer nor material has one

    DrawingQuality& GetQuality() { return qualityOverride ? *qualityOverride : quality; }

    // Drawing works between these two calls. Open needs a current context.
    void Open();
    void Close();
    bool IsOpen() const { return _gpu != nullptr; }
    // Render textures are empty in a new context, so their owners draw them again.
    Event<> OnOpened{Failures::Logged};

    static constexpr const char* Api = "OpenGL ES 3.0";
    // True when there is a shader of this name. With a context it must also compile.
    bool SupportsShader(const std::string& shader);

    // Draws all enabled cameras, and the overlays, on the screen.
    void DrawFrame();
    // Returns a copy of the screen, which is black without one.
    std::unique_ptr<Texture> TakePicture();
    // The draw calls of the last frame, and of all that was drawn into textures since the frame before it.
    const DrawCounts& GetCounts() const { return _counts; }

    // A subscriber may call HideCamerasBelow.
    Event<> OnBeforeFrame{Failures::Logged};
    // Leaves out the screen's cameras of a smaller depth in this frame, because something opaque covers them.
    void HideCamerasBelow(float depth) { _hiddenBelow = depth; }

    // ---- Subscribers of these events draw their own passes with the calls below.

    Event<Camera&> OnBeforeSky{Failures::Logged};      // after the opaque things
    Event<Camera&> OnAfterSky{Failures::Logged};       // before the transparent things
    Event<Camera&> OnBeforeEffects{Failures::Logged};  // after everything but glow and vignette
    Event<Camera&> OnAfterCamera{Failures::Logged};
    Event<> OnOverlay{Failures::Logged};  // after all cameras, on the screen

    // Whether shaders can read _CameraDepth now.
    bool CanReadDepth() const;

    // `pass` is one of the material's passes.
    void Draw(Mesh& mesh, const mat4& matrix, Material& material, size_t submesh = 0, int pass = 0);
    // Draws what the renderers show with another material. Simplified meshes may stray by `tolerance` metres, or by as
    // much as the present camera allows.
    void Draw(std::span<Renderer* const> renderers, Material& material, int pass = 0,
              std::optional<float> tolerance = {});
    void Draw(const UiBatch& batch);
    // These hand a texture, or the shader and the textures of a material, to the GPU before they are drawn. Call them
    // behind a loading screen, and no picture of a duel has to wait. `isSkinned` is for meshes with bones.
    void Prepare(Texture& texture);
    void Prepare(Material& material, int pass = 0, bool isSkinned = false);
    // Covers the whole picture with the material, whose _MainTex is `source`.
    void Fill(Material& material, Texture* source = nullptr, int pass = 0);
    // Copies what the current camera has drawn so far. It copies nothing for a camera that draws over others.
    void CopyPicture(RenderTexture& copy);

    // ---- render textures, at any time

    void Clear(RenderTexture& target, const Color& color);
    void Copy(Texture& source, RenderTexture& target);
    // Fills the target with a pass of the material, whose _MainTex is `source`. No target means the camera's picture.
    void Blit(Texture* source, RenderTexture* target, Material& material, int pass = 0);
    // All further calls draw into this texture. Null goes back to the camera's picture.
    void SetTarget(RenderTexture* target);
    // Waits for the GPU and copies the picture, so that the texture's pixels can be read.
    void ReadBack(RenderTexture& source);

    // A cube with a side of 1 m around its origin.
    Mesh& GetCube() { return _cube; }

    // ---- cameras, renderers and lights

    const std::vector<Camera*>& GetCameras() const { return _cameras; }  // enabled ones
    // False when no enabled camera can see it.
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
