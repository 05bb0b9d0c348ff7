/*
 * Draws a frame one camera at a time. For each camera FillView computes the block of values the
 * shaders share, FindRenderers uses it to list what is seen and what casts shadows, and
 * DrawShadows draws the casters into the shadow maps; these three must run in this order.
 * DrawCamera then draws the picture in layers, raising events between them, and FinishPicture
 * carries a camera's private picture to the screen. What lives and dies with the context is in
 * Drawing, and the public drawing calls draw nothing while it is null.
 */
#include "engine/render/graphics.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/render/camera.h"
#include "engine/render/draw_list.h"
#include "engine/render/frustum.h"
#include "engine/render/gpu.h"
#include "engine/render/mesh_shape.h"
#include "engine/render/part_merger.h"
#include "engine/render/render_texture.h"
#include "engine/render/shadow_fit.h"
#include "engine/scene/scene_object.h"

namespace engine {

namespace {

// As content/shaders/common.glsl lays it out.
struct ViewBlock {
    // Matrices and vectors of four floats leave no padding, so the struct can be handed over as
    // plain bytes. A lone float or vec3 would shift what follows it.
    mat4 viewProjection{1}, fromClip{1};
    mat4 shadows[MaxShadowMaps];
    vec4 cameraPosition, cameraRight, cameraUp, cameraForward;
    vec4 sunDirection, sunColor, shadowColor, shadowBias;
    vec4 ambientSky, ambientEquator, ambientGround;
    vec4 fogColor, fogRange;
    vec4 time, screenSize;
};

// Squares each channel, a cheap way from stored colours to linear light: 0.5 becomes 0.25. The
// intensity is applied after that. The fourth component is 0, and FillView overwrites it where it
// carries something else.
vec4 ToLight(const Color& color, float intensity = 1) {
    return vec4(vec3(color.r * color.r, color.g * color.g, color.b * color.b) * intensity, 0);
}

// `detail` is into how many steps the height of its picture is divided.
DrawList::Eye GetEye(const Camera& camera, float detail) {
    const Transform& place = camera.GetTransform();
    DrawList::Eye eye{place.GetPosition(), place.GetRight(), place.GetUp(), place.GetForward()};
    // An orthographic picture covers the same height at any distance, so its tolerance is fixed.
    // In perspective the height grows with distance: 60 degrees and a detail of 1920 allow 2 *
    // 0.577 / 1920 = 0.0006 per metre, which is 6 cm at 100 m.
    if (camera.orthographic)
        eye.leastTolerance = 2 * camera.orthographicSize / detail;
    else
        eye.tolerancePerMetre = 2 * std::tan(glm::radians(camera.fieldOfView) / 2) / detail;
    return eye;
}

bool HasLayerOf(const Camera& camera, const Renderer& renderer) {
    return camera.layers >> renderer.GetObject().GetLayer() & 1;
}

bool ClearsColor(const Camera& camera) { return camera.background <= Camera::Background::Color; }

}  // namespace

REGISTER(DrawingQuality)

// All that exists only while there is a context.
struct Graphics::Drawing {
    explicit Drawing(const std::filesystem::path& shaders) : gpu(shaders) { bright.Switch("BRIGHT", true); }

    Gpu gpu;
    RenderTexture picture;        // what a camera that clears the screen draws into
    RenderTexture glow, blurred;  // a quarter of its size
    Material sky{"sky"}, copy{"copy"}, finish{"finish"}, bright{"glow"}, blur{"glow"};
    DrawList list, shadowLists[MaxShadowMaps];
    PartMerger merger;
    ViewBlock view{};
    bool canReadDepth = false;
    uint64_t preparedRenderers = 0;  // their version

    RenderTexture* cameraTarget = nullptr;  // of the present camera; none: the screen
    RenderTexture* target = nullptr;        // where draws go now
    std::vector<Renderer*> casters;         // of the present camera
    // Parallel to `casters`; the indices that FitShadowMaps returns are used for both.
    std::vector<Bounds> casterBounds;
};

Graphics::Graphics() : _cube(MeshShape().Build()) {}
// Defined here because deleting `_gpu` needs the complete Drawing, which the header only declares.
Graphics::~Graphics() = default;

Graphics& Graphics::Current() { return *Application::Current().graphics; }

void Graphics::Open() {
    _gpu = std::make_unique<Drawing>(Application::Current().settings.content / "shaders");
    _gpu->gpu.BeginFrame();
    _gpu->gpu.globals = &values;
    _gpu->gpu.SetView(&_gpu->view, sizeof _gpu->view);
    // Can only turn the setting off: if it was false before, it stays so whatever the driver
    // supports.
    hasDepthTextures = hasDepthTextures && _gpu->gpu.SupportsDepthTextures();
    FindCover();
    OnOpened.Raise();
}
void Graphics::Close() { _gpu.reset(); }

bool Graphics::SupportsShader(const std::string& shader) {
    if (!std::filesystem::exists(Application::Current().settings.content / "shaders" / (shader + ".glsl")))
        return false;
    return !_gpu || _gpu->gpu.FindProgram(shader, {}, Gpu::Pass::Picture, false);
}

DirectionalLight* Graphics::GetSun() const {
    if (environment.sun && environment.sun->IsActiveAndEnabled()) return environment.sun.Get();
    return _lights.empty() ? nullptr : _lights.front();
}

bool Graphics::IsVisible(const Renderer& renderer) const {
    return std::ranges::any_of(GetCamerasToDraw(), [&](const Camera* camera) {
        return HasLayerOf(*camera, renderer) && camera->Sees(renderer.GetBounds());
    });
}

// ---- one camera

// The sun's shadow maps for what this camera sees.
void Graphics::DrawShadows(const Camera& camera) {
    Drawing& d = *_gpu;
    const DirectionalLight* sun = camera.studioLight ? camera.studioLight.Get() : GetSun();
    // A neutral sun for the early returns below: a valid direction, no light, and 0 in w, which
    // later holds the number of shadow maps. Without this reset the previous camera's sun would
    // remain.
    d.view.sunDirection = vec4(0, 1, 0, 0);
    d.view.sunColor = vec4(0);
    if (!sun) return;
    const vec3 towardsSun = -sun->GetTransform().GetForward();
    d.view.sunDirection = vec4(towardsSun, 0);
    d.view.sunColor = ToLight(sun->color, sun->intensity);
    const DrawingQuality& chosen = GetQuality();
    const int pixels = chosen.shadowResolution;
    if (!sun->castsShadow || !chosen.hasShadows || chosen.shadowDistance <= 0 || d.casters.empty()) return;

    const ShadowView view{vec3(d.view.cameraPosition), vec3(d.view.cameraForward), d.view.fromClip, camera.nearPlane,
                          std::min(camera.farPlane, chosen.shadowDistance)};
    const auto maps = FitShadowMaps(d.casterBounds, view, towardsSun, chosen.shadowMaps, pixels);
    // The loop uploads the block with each map's matrix as viewProjection, so the camera's own
    // values are kept here and put back afterwards.
    const ViewBlock picture = d.view;
    for (size_t i = 0; i < maps.size(); ++i) {
        d.gpu.SetShadowTarget(pixels, std::clamp(chosen.shadowMaps, 1, MaxShadowMaps), int(i));
        d.gpu.Clear(nullptr, true);
        DrawList::Eye eye = d.list.GetEye();
        // Detail finer than one pixel of the map can't show in it, so meshes may be simplified at
        // least that far, even where the picture needs more.
        eye.leastTolerance = std::max(eye.leastTolerance, maps[i].pixelSize);
        DrawList& list = d.shadowLists[i];
        list.Begin(DrawList::Kind::Shadow, eye, Frustum(maps[i].matrix));
        for (const size_t caster : maps[i].casters)
            if (list.MaySee(d.casterBounds[caster])) d.casters[caster]->Collect(list);
        list.Sort();
        d.merger.Merge(list.GetOpaque(), PartMerger::Look::IsIgnored);
        d.merger.JoinSmallThings(list.GetOpaque());
        d.view.viewProjection = maps[i].matrix;
        d.gpu.SetView(&d.view, sizeof d.view);
        for (const DrawList::Item& item : list.GetOpaque()) d.gpu.DrawMesh(item.draw, Gpu::Pass::Shadow);
    }
    d.view = picture;
    d.view.sunDirection.w = float(maps.size());
    // Maps clip space from -1..1 to the 0..1 of a texture. The scale applies first: -1 becomes
    // -0.5 and then 0, while 1 becomes 0.5 and then 1.
    const mat4 toTexture = glm::translate(mat4(1), vec3(0.5f)) * glm::scale(mat4(1), vec3(0.5f));
    for (size_t i = 0; i < maps.size(); ++i) {
        d.view.shadows[i] = toTexture * maps[i].matrix;
        d.view.shadowBias[int(i)] = maps[i].pixelSize * 1.5f;
    }
}

void Graphics::FillView(const Camera& camera) {
    ViewBlock& view = _gpu->view;
    const Transform& transform = camera.GetTransform();
    const vec2 size = camera.GetSize();
    view.viewProjection = camera.GetProjectionMatrix() * camera.GetViewMatrix();
    view.fromClip = glm::inverse(view.viewProjection);
    view.cameraPosition = vec4(transform.GetPosition(), 1);
    view.cameraRight = vec4(transform.GetRight(), 0);
    view.cameraUp = vec4(transform.GetUp(), 0);
    view.cameraForward = vec4(transform.GetForward(), camera.orthographic);
    view.screenSize = vec4(size, 1.0f / size);
    // Wrapped every hour, because a float loses precision as it grows; just below 3600 it still
    // resolves a quarter of a millisecond. 3725 seconds become 125.
    const float time = float(std::fmod(Clock::Current().GetTime(), 3600));
    view.time = vec4(time, std::sin(time), std::cos(time), 0);

    const Environment studio;
    const Environment& e = camera.studioLight ? studio : environment;
    Color sky = e.ambientSky, equator = e.ambientEquator, ground = e.ambientGround;
    if (e.ambientMode == AmbientMode::Color) equator = ground = sky;
    const Material* lightingSky = e.GetLightingSky();
    // Such a sky material replaces two of the three colours: its middle lights from above, and the
    // horizon takes the fog's colour if there is fog. The ground keeps the colour that was set.
    if (e.ambientMode == AmbientMode::Sky && lightingSky && lightingSky->Has("_Zenith")) {
        sky = lightingSky->GetColor("_Middle");
        equator = e.hasFog ? e.fogColor : sky;
    }
    view.ambientSky = ToLight(sky, e.ambientIntensity);
    view.ambientEquator = ToLight(equator, e.ambientIntensity);
    view.ambientGround = ToLight(ground, e.ambientIntensity);
    view.fogColor = ToLight(e.fogColor);
    // ToLight left 0 in w, which stands for no fog, so this has to come after it.
    view.fogColor.w = e.hasFog ? float(e.fogMode) : 0;
    view.fogRange = vec4(e.fogDensity, e.fogStart, std::max(e.fogStart, e.fogEnd), e.sunGlow);
    view.shadowColor = ToLight(e.shadowColor);
    view.shadowColor.w = 1.0f / GetQuality().shadowResolution;
}

// Fills the list with what the camera sees, and finds all that casts shadows.
void Graphics::FindRenderers(const Camera& camera) {
    Drawing& d = *_gpu;
    d.list.Begin(DrawList::Kind::Picture, GetEye(camera, GetQuality().detail), Frustum(d.view.viewProjection));
    d.casters.clear();
    d.casterBounds.clear();
    for (Renderer* renderer : _renderers) {
        if (renderer->isHidden || !HasLayerOf(camera, *renderer)) continue;
        const Bounds bounds = renderer->GetBounds();
        if (d.list.MaySee(bounds)) renderer->Collect(d.list);
        // Casters are gathered even outside the frustum, since a tower behind the camera can throw
        // its shadow into view.
        if (!renderer->castsShadow) continue;
        d.casters.push_back(renderer);
        d.casterBounds.push_back(bounds);
    }
    d.list.Sort();
    d.merger.Merge(d.list.GetOpaque(), PartMerger::Look::Counts);
    d.merger.JoinNeighbours(d.list.GetOpaque());
    d.merger.JoinSmallThings(d.list.GetOpaque());
    d.merger.JoinNeighbours(d.list.GetTransparent());
}

void Graphics::DrawCamera(Camera& camera) {
    Drawing& d = *_gpu;
    const glm::ivec2 screen = Application::Current().screen.size;
    const bool clearsColor = ClearsColor(camera);
    const bool hasOwnPicture = !camera.target && clearsColor;
    if (hasOwnPicture) {
        const int samples = GetQuality().samples;
        const bool fits = glm::ivec2(d.picture.GetWidth(), d.picture.GetHeight()) == screen &&
                          d.picture.GetSettings().samples == samples;
        if (!fits) d.picture.Reshape(screen.x, screen.y, {.samples = samples});
    }
    d.cameraTarget = hasOwnPicture ? &d.picture : camera.target.Get();

    FillView(camera);
    FindRenderers(camera);
    DrawShadows(camera);

    // DrawShadows may have left a shadow map as the target and a light's matrix in the uploaded
    // block, so both are set again before the picture is drawn.
    SetTarget(nullptr);
    d.gpu.SetView(&d.view, sizeof d.view);
    d.gpu.BindShadows();
    const bool drawsSky = camera.background == Camera::Background::Sky;
    const Color& back = camera.backgroundColor;
    // Multiplied by alpha for a camera's texture, which may be blended over something later: red 1
    // at alpha 0.5 is stored as 0.5.
    const Color weighted{back.r * back.a, back.g * back.a, back.b * back.a, back.a};
    d.gpu.Clear(!clearsColor    ? nullptr
                : hasOwnPicture ? &back
                                : &weighted,
                camera.background != Camera::Background::Nothing);
    for (const DrawList::Item& item : d.list.GetOpaque()) d.gpu.DrawMesh(item.draw, Gpu::Pass::Picture);
    // Depth is offered only from a render texture that has it, so a camera drawing straight to the
    // screen gets none, and its volumes are left out.
    d.canReadDepth = hasDepthTextures && d.cameraTarget && d.cameraTarget->GetSettings().hasDepth;
    d.gpu.OfferDepth(d.canReadDepth ? d.cameraTarget : nullptr);
    if (camera.needsDepth) d.gpu.KeepDepth();
    if (d.canReadDepth)
        for (const DrawList::Item& item : d.list.GetVolumes()) d.gpu.DrawMesh(item.draw, Gpu::Pass::Volume);
    OnBeforeSky.Raise(camera);
    if (drawsSky) d.gpu.DrawScreen(environment.sky ? *environment.sky : d.sky, 0, true);
    OnAfterSky.Raise(camera);
    for (const DrawList::Item& item : d.list.GetTransparent()) d.gpu.DrawMesh(item.draw, Gpu::Pass::Picture);
    OnBeforeEffects.Raise(camera);
    // A multisampled picture can't be sampled like a plain texture until its samples are combined,
    // and FinishPicture reads it next.
    if (d.cameraTarget) d.gpu.Resolve(*d.cameraTarget);
    // Past this point depth counts as readable only if the camera asked for it; subscribers of
    // OnAfterCamera see this through CanReadDepth.
    d.canReadDepth &= camera.needsDepth;
    d.gpu.WithdrawDepth();
    if (hasOwnPicture) {
        d.gpu.DropScratch(d.picture);
        FinishPicture(camera.hasEffects);
    }
    // Unless the camera has a texture, `cameraTarget` is null by now, so subscribers draw on the
    // screen, over the finished picture.
    OnAfterCamera.Raise(camera);
    d.canReadDepth = false;
    d.gpu.OfferDepth(nullptr);
    d.cameraTarget = nullptr;
}

// From the camera's picture to the screen.
void Graphics::FinishPicture(bool hasEffects) {
    Drawing& d = *_gpu;
    const glm::ivec2 screen(d.picture.GetWidth(), d.picture.GetHeight());
    const float glow = hasEffects ? GetQuality().glow : 0;
    if (glow > 0) {
        const glm::ivec2 small = screen / 4;
        for (RenderTexture* texture : {&d.glow, &d.blurred}) texture->Fit(small, {.hasDepth = false});
        const vec2 pixel = 1.0f / vec2(small);
        const auto pass = [&](Material& material, RenderTexture& from, RenderTexture& to, const vec4& step) {
            material.SetVector("_Step", step);
            SetTarget(&to);
            Fill(material, &from);
        };
        pass(d.bright, d.picture, d.glow, vec4(0, 0, 1.0f / vec2(screen)));
        // Blurs across and then down, which takes far fewer samples than a square would, and ends
        // in `glow` each time so that the second round can widen it. With a small picture 480
        // pixels wide the steps across are 1/480 and 2.5/480.
        for (const float width : {1.0f, 2.5f}) {
            pass(d.blur, d.glow, d.blurred, vec4(pixel.x * width, 0, 0, 0));
            pass(d.blur, d.blurred, d.glow, vec4(0, pixel.y * width, 0, 0));
        }
    }
    // Without this, SetTarget would choose the private picture again, and the last pass would read
    // the texture it draws into.
    d.cameraTarget = nullptr;
    SetTarget(nullptr);
    d.finish.SetTexture("_Glow", glow > 0 ? &d.glow : nullptr);
    d.finish.SetVector("_Strength", {glow, hasEffects ? GetQuality().vignette : 0, 0, 0});
    Fill(d.finish, &d.picture);
}

// By depth; those with a texture of their own come first, because others may show it. A camera on the screen is left
// out when something opaque is drawn over all of its picture.
std::vector<Camera*> Graphics::GetCamerasToDraw() const {
    const auto place = [](const Camera* camera) { return std::pair(!camera->target, camera->depth); };
    std::vector<Camera*> sorted, cameras;
    // Inserting after equal keys keeps cameras of the same depth in the order in which they were
    // enabled.
    for (Camera* camera : _cameras) sorted.insert(std::ranges::upper_bound(sorted, place(camera), {}, place), camera);
    for (Camera* camera : sorted) {
        if (!camera->target && _hiddenBelow && camera->depth < *_hiddenBelow) continue;
        // This camera wipes whatever screen cameras drew before it, so they are dropped: of depths
        // 0, 1 and 2, where 2 clears, just 2 remains. Those with a texture stay.
        if (!camera->target && ClearsColor(*camera))
            std::erase_if(cameras, [](const Camera* earlier) { return !earlier->target; });
        cameras.push_back(camera);
    }
    return cameras;
}

void Graphics::FindCover() {
    // A cover holds for one frame; whoever wants it must ask again each time the event is raised.
    _hiddenBelow.reset();
    OnBeforeFrame.Raise();
}

// The GPU gets shaders and meshes while a loading screen covers them, so that the first picture after it isn't late.
void Graphics::PrepareCoveredWorld() {
    Drawing& d = *_gpu;
    const Camera* camera = Camera::GetMain();
    // Goes on only while the main camera is left out by the same test as in GetCamerasToDraw. This
    // comes before the version is stored, so a change in an uncovered world isn't ticked off as
    // prepared.
    if (!camera || !_hiddenBelow || camera->depth >= *_hiddenBelow) return;
    if (std::exchange(d.preparedRenderers, _renderersVersion) == _renderersVersion) return;
    FillView(*camera);
    FindRenderers(*camera);
    for (const DrawList::Item& item : d.list.GetTransparent()) d.gpu.Prepare(item.draw, Gpu::Pass::Picture);
    for (const DrawList::Item& item : d.list.GetVolumes()) d.gpu.Prepare(item.draw, Gpu::Pass::Volume);
    for (const DrawList::Item& item : d.list.GetOpaque()) {
        d.gpu.Prepare(item.draw, Gpu::Pass::Picture);
        if (item.draw.owner->castsShadow) d.gpu.Prepare(item.draw, Gpu::Pass::Shadow);
    }
    for (Material* material : {environment.sky ? environment.sky.Get() : &d.sky, &d.bright, &d.blur, &d.finish})
        Prepare(*material);
}

void Graphics::DrawFrame() {
    if (!_gpu) return;
    _gpu->gpu.BeginFrame();
    FindCover();
    PrepareCoveredWorld();
    const std::vector<Camera*> cameras = GetCamerasToDraw();
    const Screen& screen = Application::Current().screen;
    const auto fillsScreen = [](const Camera* camera) { return !camera->target && ClearsColor(*camera); };
    // Covers the margins around a picture that doesn't start in the corner, or the whole screen
    // when no camera clears it; old contents could show there otherwise.
    if (screen.corner != glm::ivec2(0) || std::ranges::none_of(cameras, fillsScreen)) {
        _gpu->gpu.SetTarget(nullptr, screen);
        _gpu->gpu.Clear(&Color::Black, true);
    }
    for (Camera* camera : cameras) DrawCamera(*camera);
    SetTarget(nullptr);
    OnOverlay.Raise();
    _gpu->merger.EndFrame();
    std::swap(_counts, _gpu->gpu.counts);
    _gpu->gpu.counts.calls.clear();
}

void Graphics::DrawNow(Camera& camera) {
    if (!_gpu) return;
    _gpu->gpu.BeginFrame();
    DrawCamera(camera);
}

std::unique_ptr<Texture> Graphics::TakePicture() {
    const Screen& screen = Application::Current().screen;
    const glm::ivec2 size = screen.size;
    auto picture = std::make_unique<Texture>(size.x, size.y);
    if (_gpu) _gpu->gpu.ReadScreen(screen, *picture);
    // Makes every pixel opaque. In a picture 10 wide, pixel (3, 2) has its alpha at (2 * 10 + 3) *
    // 4 + 3 = 95.
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x) picture->EditPixels()[(size_t(y) * size.x + x) * 4 + 3] = 255;
    return picture;
}

// ---- later passes

bool Graphics::CanReadDepth() const { return _gpu && _gpu->canReadDepth; }

void Graphics::Draw(Mesh& mesh, const mat4& matrix, Material& material, size_t submesh, int pass) {
    Gpu::Draw draw{&mesh, int(submesh), &matrix, &material};
    draw.materialPass = pass;
    if (_gpu) _gpu->gpu.DrawMesh(draw, Gpu::Pass::Picture);
}

void Graphics::Draw(std::span<Renderer* const> renderers, Material& material, int pass,
                    std::optional<float> tolerance) {
    if (!_gpu) return;
    DrawList list;
    list.Begin(DrawList::Kind::Alone, tolerance ? DrawList::Eye{.leastTolerance = *tolerance} : _gpu->list.GetEye());
    for (Renderer* renderer : renderers) renderer->Collect(list);
    std::vector<DrawList::Item>& items = list.GetOpaque();
    _gpu->merger.Merge(items, PartMerger::Look::IsIgnored);
    // All items get the same material below, which is why the merge may ignore looks. The
    // transparent ones are added after it, so they are drawn unmerged and last.
    items.insert(items.end(), list.GetTransparent().begin(), list.GetTransparent().end());
    for (DrawList::Item& item : items) {
        item.draw.material = &material;
        item.draw.materialPass = pass;
        _gpu->gpu.DrawMesh(item.draw, Gpu::Pass::Picture);
    }
}

void Graphics::Draw(const UiBatch& batch) {
    if (!_gpu) return;
    const RenderTexture* target = _gpu->target;
    const glm::ivec2 size =
        target ? glm::ivec2(target->GetWidth(), target->GetHeight()) : Application::Current().screen.size;
    _gpu->gpu.DrawUi(batch, size);
}

void Graphics::Prepare(Texture& texture) {
    if (_gpu) _gpu->gpu.Prepare(texture);
}

void Graphics::Prepare(Material& material, int pass, bool isSkinned) {
    if (_gpu) _gpu->gpu.Prepare(material, pass, isSkinned);
}

void Graphics::Fill(Material& material, Texture* source, int pass) {
    if (!_gpu) return;
    // The source stays in the material after the draw, and a null source keeps the one set before.
    if (source) material.SetTexture("_MainTex", source);
    _gpu->gpu.DrawScreen(material, pass, false);
}

void Graphics::Clear(RenderTexture& target, const Color& color) {
    if (!_gpu) return;
    _gpu->gpu.SetTarget(&target, {});
    _gpu->gpu.Clear(&color, false);
    // Goes back to the camera's picture, not to a target the caller had set before; Blit and
    // ReadBack do the same.
    SetTarget(nullptr);
}

void Graphics::Copy(Texture& source, RenderTexture& target) {
    if (_gpu) Blit(&source, &target, _gpu->copy);
}

void Graphics::Blit(Texture* source, RenderTexture* target, Material& material, int pass) {
    if (!_gpu) return;
    if (auto* drawn = Cast<RenderTexture>(source)) _gpu->gpu.Resolve(*drawn);
    SetTarget(target);
    Fill(material, source, pass);
    SetTarget(nullptr);
}

void Graphics::CopyPicture(RenderTexture& copy) {
    if (_gpu && _gpu->cameraTarget) Copy(*_gpu->cameraTarget, copy);
}

void Graphics::SetTarget(RenderTexture* target) {
    if (!_gpu) return;
    // Null is stored as the camera's picture, which itself is null for the screen. Drawing a
    // UiBatch takes its size from what is stored here.
    _gpu->target = target ? target : _gpu->cameraTarget;
    _gpu->gpu.SetTarget(_gpu->target, Application::Current().screen);
}

void Graphics::ReadBack(RenderTexture& source) {
    if (!_gpu) return;
    _gpu->gpu.ReadBack(source);
    SetTarget(nullptr);
}

}  // namespace engine
