#include "engine/render/graphics.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/render/camera.h"
#include "engine/render/draw_list.h"
#include "engine/render/frustum.h"
#include "engine/render/gpu.h"
#include "engine/render/mesh_shape.h"
#include "engine/render/render_texture.h"
#include "engine/render/shadow_fit.h"
#include "engine/scene/scene_object.h"

namespace engine {

namespace {

// As content/shaders/common.glsl lays it out.
struct ViewBlock {
    mat4 viewProjection{1}, fromClip{1};
    mat4 shadows[MaxShadowMaps];
    vec4 cameraPosition, cameraRight, cameraUp, cameraForward;
    vec4 sunDirection, sunColor, shadowColor, shadowBias;
    vec4 ambientSky, ambientEquator, ambientGround;
    vec4 fogColor, fogRange;
    vec4 time, screenSize;
};

vec4 ToLight(const Color& color, float intensity = 1) {
    return vec4(vec3(color.r * color.r, color.g * color.g, color.b * color.b) * intensity, 0);
}

}  // namespace

// All that exists only while there is a context.
struct Graphics::Drawing {
    explicit Drawing(const std::filesystem::path& shaders) : gpu(shaders) {
        for (Material* material : {&copy, &finish, &bright, &blur}) material->testsDepth = false;
        bright.Switch("BRIGHT", true);
    }

    Gpu gpu;
    RenderTexture picture;        // what a camera that clears the screen draws into
    RenderTexture glow, blurred;  // a quarter of its size
    Material sky{"sky"}, copy{"copy"}, finish{"finish"}, bright{"glow"}, blur{"glow"};
    DrawList list;
    ViewBlock view;

    RenderTexture* cameraTarget = nullptr;  // of the present camera; none: the screen
    RenderTexture* target = nullptr;        // where draws go now
    std::vector<Renderer*> seen;            // by the present camera
    std::vector<Bounds> seenBounds;
    std::vector<Renderer*> casters;
    std::vector<Bounds> casterBounds;
};

Graphics::Graphics() : _cube(MeshShape().Build()) {}
Graphics::~Graphics() = default;

Graphics& Graphics::Current() { return *Application::Current().graphics; }

void Graphics::Open() {
    _gpu = std::make_unique<Drawing>(Application::Current().settings.content / "shaders");
    _gpu->gpu.BeginFrame();
}
void Graphics::Close() { _gpu.reset(); }

DirectionalLight* Graphics::GetSun() const {
    if (environment.sun && environment.sun->IsActiveAndEnabled()) return environment.sun.Get();
    return _lights.empty() ? nullptr : _lights.front();
}

// ---- one camera

// The sun's shadow maps for what this camera sees.
void Graphics::DrawShadows(const Camera& camera) {
    Drawing& d = *_gpu;
    const DirectionalLight* sun = camera.studioLight ? camera.studioLight.Get() : GetSun();
    d.view.sunDirection = vec4(0, 1, 0, 0);
    d.view.sunColor = vec4(0);
    if (!sun) return;
    const vec3 towardsSun = -sun->GetTransform().GetForward();
    d.view.sunDirection = vec4(towardsSun, 0);
    d.view.sunColor = ToLight(sun->color, sun->intensity);
    const int pixels = quality.shadowResolution;
    if (!sun->castsShadow || pixels <= 0 || d.casters.empty()) return;

    const ShadowView view{vec3(d.view.cameraPosition), vec3(d.view.cameraForward), d.view.fromClip, camera.nearPlane,
                          std::min(camera.farPlane, quality.shadowDistance)};
    const auto maps = FitShadowMaps(d.casterBounds, view, towardsSun, quality.shadowMaps, pixels);
    const ViewBlock picture = d.view;
    for (size_t i = 0; i < maps.size(); ++i) {
        d.gpu.SetShadowTarget(pixels, std::clamp(quality.shadowMaps, 1, MaxShadowMaps), int(i));
        d.gpu.Clear(nullptr, true);
        d.list.Begin(DrawList::Kind::Shadow, d.list.GetEye());
        const Frustum frustum(maps[i].matrix);
        for (size_t c = 0; c < d.casters.size(); ++c)
            if (frustum.MayHold(d.casterBounds[c])) d.casters[c]->Collect(d.list);
        d.list.Sort();
        d.view.viewProjection = maps[i].matrix;
        d.gpu.SetView(&d.view, sizeof d.view);
        for (const DrawList::Item& item : d.list.GetOpaque()) d.gpu.DrawMesh(item.draw, Gpu::Pass::Shadow);
    }
    d.view = picture;
    d.view.sunDirection.w = float(maps.size());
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
    const float time = float(std::fmod(Clock::Current().GetTime(), 3600));
    view.time = vec4(time, std::sin(time), std::cos(time), 0);

    const Environment studio;
    const Environment& e = camera.studioLight ? studio : environment;
    Color sky = e.ambientSky, equator = e.ambientEquator, ground = e.ambientGround;
    if (e.ambientMode == AmbientMode::Color) equator = ground = sky;
    if (e.ambientMode == AmbientMode::Sky && e.sky && e.sky->Has("_Zenith")) {
        sky = e.sky->GetColor("_Middle");
        equator = e.hasFog ? e.fogColor : sky;
    }
    view.ambientSky = ToLight(sky, e.ambientIntensity);
    view.ambientEquator = ToLight(equator, e.ambientIntensity);
    view.ambientGround = ToLight(ground, e.ambientIntensity);
    view.fogColor = ToLight(e.fogColor);
    view.fogColor.w = e.hasFog ? float(e.fogMode) : 0;
    view.fogRange = vec4(e.fogDensity, e.fogStart, std::max(e.fogStart, e.fogEnd), e.sunGlow);
    view.shadowColor = ToLight(e.shadowColor);
    view.shadowColor.w = quality.shadowResolution > 0 ? 1.0f / quality.shadowResolution : 0;
}

void Graphics::DrawCamera(Camera& camera) {
    Drawing& d = *_gpu;
    const glm::ivec2 screen = Application::Current().screen.size;
    const bool clearsColor = camera.background <= Camera::Background::Color;
    const bool hasOwnPicture = !camera.target && clearsColor;
    if (hasOwnPicture) {
        const bool fits = glm::ivec2(d.picture.GetWidth(), d.picture.GetHeight()) == screen &&
                          d.picture.GetSettings().samples == quality.samples;
        if (!fits) d.picture.Reshape(screen.x, screen.y, {.samples = quality.samples});
    }
    d.cameraTarget = hasOwnPicture ? &d.picture : camera.target.Get();

    FillView(camera);
    const Frustum frustum(d.view.viewProjection);
    d.seen.clear();
    d.seenBounds.clear();
    d.casters.clear();
    d.casterBounds.clear();
    for (Renderer* renderer : _renderers) {
        if (renderer->isHidden || !(camera.layers >> renderer->GetObject().GetLayer() & 1)) continue;
        const Bounds bounds = renderer->GetBounds();
        if (frustum.MayHold(bounds)) d.seen.push_back(renderer);
        if (!renderer->castsShadow) continue;
        d.casters.push_back(renderer);
        d.casterBounds.push_back(bounds);
    }
    const DrawList::Eye eye{vec3(d.view.cameraPosition), vec3(d.view.cameraRight), vec3(d.view.cameraUp),
                            vec3(d.view.cameraForward)};
    d.list.Begin(DrawList::Kind::Picture, eye);
    DrawShadows(camera);

    d.list.Begin(DrawList::Kind::Picture, eye);
    for (Renderer* renderer : d.seen) renderer->Collect(d.list);
    d.list.Sort();

    SetTarget(nullptr);
    d.gpu.SetView(&d.view, sizeof d.view);
    d.gpu.BindShadows();
    const bool drawsSky = camera.background == Camera::Background::Sky;
    const Color& back = camera.backgroundColor;
    const Color weighted{back.r * back.a, back.g * back.a, back.b * back.a, back.a};
    d.gpu.Clear(!clearsColor    ? nullptr
                : hasOwnPicture ? &back
                                : &weighted,
                camera.background != Camera::Background::Nothing);
    for (const DrawList::Item& item : d.list.GetOpaque()) d.gpu.DrawMesh(item.draw, Gpu::Pass::Picture);
    if (d.cameraTarget && (camera.needsDepth || !d.list.GetVolumes().empty())) {
        d.gpu.KeepDepth(*d.cameraTarget);
        for (const DrawList::Item& item : d.list.GetVolumes()) d.gpu.DrawMesh(item.draw, Gpu::Pass::Volume);
    }
    OnBeforeSky.Raise(camera);
    if (drawsSky) d.gpu.DrawScreen(environment.sky ? *environment.sky : d.sky);
    for (const DrawList::Item& item : d.list.GetTransparent()) d.gpu.DrawMesh(item.draw, Gpu::Pass::Picture);
    OnBeforeEffects.Raise(camera);
    if (d.cameraTarget) d.gpu.Resolve(*d.cameraTarget);
    if (hasOwnPicture) {
        d.gpu.DropScratch(d.picture);
        FinishPicture(camera.hasEffects);
    }
    OnAfterCamera.Raise(camera);
}

// From the camera's picture to the screen.
void Graphics::FinishPicture(bool hasEffects) {
    Drawing& d = *_gpu;
    const glm::ivec2 screen(d.picture.GetWidth(), d.picture.GetHeight());
    const float glow = hasEffects ? quality.glow : 0;
    if (glow > 0) {
        const glm::ivec2 small = screen / 4;
        if (glm::ivec2(d.glow.GetWidth(), d.glow.GetHeight()) != small) {
            d.glow.Reshape(small.x, small.y, {.hasDepth = false});
            d.blurred.Reshape(small.x, small.y, {.hasDepth = false});
        }
        const vec2 pixel = 1.0f / vec2(small);
        const auto pass = [&](Material& material, RenderTexture& from, RenderTexture& to, const vec4& step) {
            material.SetVector("_Step", step);
            SetTarget(&to);
            Fill(material, &from);
        };
        pass(d.bright, d.picture, d.glow, vec4(0, 0, 1.0f / vec2(screen)));
        for (const float width : {1.0f, 2.5f}) {
            pass(d.blur, d.glow, d.blurred, vec4(pixel.x * width, 0, 0, 0));
            pass(d.blur, d.blurred, d.glow, vec4(0, pixel.y * width, 0, 0));
        }
    }
    d.cameraTarget = nullptr;
    SetTarget(nullptr);
    d.finish.SetTexture("_Glow", glow > 0 ? &d.glow : nullptr);
    d.finish.SetVector("_Strength", {glow, hasEffects ? quality.vignette : 0, 0, 0});
    Fill(d.finish, &d.picture);
}

void Graphics::DrawFrame() {
    if (!_gpu) return;
    _gpu->gpu.BeginFrame();
    _gpu->gpu.globals = &values;
    // By depth; those with a texture of their own come first, because others may show it.
    const auto place = [](const Camera* camera) { return std::pair(!camera->target, camera->depth); };
    std::vector<Camera*> cameras;
    for (Camera* camera : _cameras) cameras.insert(std::ranges::upper_bound(cameras, place(camera), {}, place), camera);
    if (std::ranges::none_of(cameras, [](const Camera* camera) { return !camera->target; })) {
        _gpu->gpu.SetTarget(nullptr, Application::Current().screen.size);
        _gpu->gpu.Clear(&Color::Black, true);
    }
    for (Camera* camera : cameras) DrawCamera(*camera);
    _gpu->cameraTarget = nullptr;
    SetTarget(nullptr);
    OnOverlay.Raise();
}

void Graphics::DrawNow(Camera& camera) {
    if (!_gpu) return;
    _gpu->gpu.BeginFrame();
    _gpu->gpu.globals = &values;
    DrawCamera(camera);
}

std::unique_ptr<Texture> Graphics::TakePicture() {
    const glm::ivec2 size = Application::Current().screen.size;
    auto picture = std::make_unique<Texture>(size.x, size.y);
    if (_gpu) _gpu->gpu.ReadScreen(size, *picture);
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x) picture->EditPixels()[(size_t(y) * size.x + x) * 4 + 3] = 255;
    return picture;
}

// ---- later passes

void Graphics::Draw(Mesh& mesh, const mat4& matrix, Material& material, size_t submesh) {
    if (_gpu) _gpu->gpu.DrawMesh({&mesh, int(submesh), &matrix, &material}, Gpu::Pass::Picture);
}

void Graphics::Draw(Renderer& renderer, Material& material) {
    if (!_gpu) return;
    DrawList list;
    list.Begin(DrawList::Kind::Picture, _gpu->list.GetEye());
    renderer.Collect(list);
    for (const auto* items : {&list.GetOpaque(), &list.GetTransparent()}) {
        for (const DrawList::Item& item : *items) {
            Gpu::Draw draw = item.draw;
            draw.material = &material;
            _gpu->gpu.DrawMesh(draw, Gpu::Pass::Picture);
        }
    }
}

void Graphics::Draw(const UiBatch& batch) {
    if (!_gpu) return;
    const RenderTexture* target = _gpu->target;
    const glm::ivec2 size =
        target ? glm::ivec2(target->GetWidth(), target->GetHeight()) : Application::Current().screen.size;
    _gpu->gpu.DrawUi(batch, size);
}

void Graphics::Fill(Material& material, Texture* source) {
    if (!_gpu) return;
    if (source) material.SetTexture("_MainTex", source);
    _gpu->gpu.DrawScreen(material);
}

void Graphics::Clear(RenderTexture& target, const Color& color) {
    if (!_gpu) return;
    _gpu->gpu.SetTarget(&target, {});
    _gpu->gpu.Clear(&color, false);
    SetTarget(nullptr);
}

void Graphics::Copy(Texture& source, RenderTexture& target) {
    if (!_gpu) return;
    if (auto* drawn = Cast<RenderTexture>(&source)) _gpu->gpu.Resolve(*drawn);
    SetTarget(&target);
    Fill(_gpu->copy, &source);
    SetTarget(nullptr);
}

void Graphics::CopyPicture(RenderTexture& copy) {
    if (_gpu && _gpu->cameraTarget) Copy(*_gpu->cameraTarget, copy);
}

void Graphics::SetTarget(RenderTexture* target) {
    if (!_gpu) return;
    _gpu->target = target ? target : _gpu->cameraTarget;
    _gpu->gpu.SetTarget(_gpu->target, Application::Current().screen.size);
}

void Graphics::ReadBack(RenderTexture& source) {
    if (!_gpu) return;
    _gpu->gpu.ReadBack(source);
    SetTarget(nullptr);
}

}  // namespace engine
