/*
 * Remembers what one camera has seen as a texture of revealed fog and hands it to the shaders as
 * global values. After that camera has rendered, its picture is blended with the fog of the last
 * frame into _fogOfWarTexture, which is then copied to _mediatorTexture for the next blend.
 * _saveLoadTexture is the copy on the CPU side: the file is read into it, Save refreshes it from
 * the GPU, and the GPU textures are filled from it whenever the graphics open. Values changed
 * between two enablings reach the shaders through another call of Apply.
 */
#include "game/presentation/atmosphere/lighting_controller.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/files.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/render/camera.h"
#include "engine/render/graphics.h"
#include "engine/scene/transform.h"
#include "game/services/saves/database_manager.h"

namespace game {

void LightingParams::Describe(Fields<LightingParams>& fields) { FIELDS(color, saturation, brightness, contrast); }

REGISTER(LightingController)
void LightingController::Describe(Fields<LightingController>& fields) {
    FIELDS(fogEnable, fogColor, maxColorBlendMaterial, edgeDistortionMaterial, camera, levelMask);
    FIELDS(lightParams, shadowParams);
    fields.Call<&LightingController::Save>("Save").Call<&LightingController::ClearSaveData>("ClearSaveData");
}

std::filesystem::path LightingController::SaveFilePath() {
    return Application::Current().settings.data / "Fog.database";
}

// The camera and its target must be set by now, since the fog textures take their size from the
// target. Sizes come first, then the file, then the copy to the GPU, because each step uses the
// result of the one before.
void LightingController::OnCreate() {
    constexpr int DistortionPixels = 512;
    const RenderTexture& seen = *camera->target;
    for (RenderTexture* texture : {&_mediatorTexture, &_fogOfWarTexture})
        texture->Reshape(seen.GetWidth(), seen.GetHeight(), seen.GetSettings());
    if (maxColorBlendMaterial) maxColorBlendMaterial->SetTexture("_SecondTex", &_mediatorTexture);
    _saveLoadTexture.Resize(seen.GetWidth(), seen.GetHeight());
    ReadSaveFile();
    _distortionTexture.Reshape(DistortionPixels, DistortionPixels, {.hasDepth = false});
    FillTextures();
    // Textures are filled again when the graphics open later. The fog then goes back to what was
    // last loaded or saved.
    WhileAlive(Graphics::Current().OnOpened.Subscribe([this] { FillTextures(); }));
}

void LightingController::ReadSaveFile() {
    if (!std::filesystem::exists(SaveFilePath())) return;
    try {
        const std::string bytes = ReadFile(SaveFilePath());
        const std::span<uint8_t> pixels = _saveLoadTexture.EditPixels();
        // The file has no header, so its length is the one check. A target of 256 by 256 pixels
        // needs 256 * 256 * 4 = 262144 bytes; a file of another length is logged and left unread,
        // and the pixels stay as they were.
        if (bytes.size() != pixels.size())
            throw std::runtime_error(Format("it has {0} bytes instead of {1}", bytes.size(), pixels.size()));
        std::ranges::copy(bytes, pixels.begin());
        _saveLoadTexture.Changed();
    } catch (const std::exception& error) {
        Log::Warning(Format("[Fog] Fog.database is not loaded: {0}", error.what()));
    }
}

// The fog's own texture gets the saved pixels too, so that a Save before the camera's first picture loses nothing.
void LightingController::FillTextures() {
    ClearRenderTexture(*camera->target, Color::Clear);
    Graphics::Current().Copy(_saveLoadTexture, _mediatorTexture);
    Graphics::Current().Copy(_saveLoadTexture, _fogOfWarTexture);
    // Without an edgeDistortionMaterial nothing draws here later, so the shaders go on reading
    // plain white.
    ClearRenderTexture(_distortionTexture, Color::White);
}

void LightingController::OnEnable() {
    // This overrides the described value of fogEnable: enabling the component turns the fog on.
    fogEnable = true;
    Apply();
}

void LightingController::OnStart() {
    // The subscription lasts as long as the component lives, not just while it is enabled. Areas
    // seen while the fog is switched off are therefore revealed when it comes back.
    WhileAlive(Graphics::Current().OnAfterCamera.Subscribe([this](Camera& one) { OnEndCameraRendering(one); }));
}

void LightingController::OnDisable() {
    fogEnable = false;
    Apply();
}

void LightingController::OnDestroy() {
    Graphics::Current().values.SetFloat("_FogOfWarEnable", 0);
    FinishWriting();
}

void LightingController::Apply() {
    constexpr vec4 Untiled(1, 1, 0, 0);
    ShaderValues& globals = Graphics::Current().values;
    globals.SetFloat("_FogOfWarEnable", fogEnable ? 1 : 0);
    globals.SetColor("_FogColor", fogColor);
    globals.SetColor("_LightMultiplyColor", lightParams.color);
    globals.SetColor("_ShadowColor", shadowParams.color);
    globals.SetVector("_FogMaskMap_ST", Untiled);
    globals.SetTexture("_FogMaskMap", &_fogOfWarTexture);
    globals.SetVector("_DistortionMap_ST", Untiled);
    globals.SetTexture("_DistortionMap", &_distortionTexture);
    if (camera) {
        const vec3 middle = camera->GetTransform().GetPosition();
        const float size = camera->orthographicSize;
        // The lower corner of the square in x and z, then the length of its side. A camera at x
        // 10, z 20 with the size 30 gives -20, -10 and 60.
        globals.SetVector("_FogOfWarParams", {middle.x - size, middle.z - size, 0, 2 * size});
    }
    globals.SetVector("_ColorCorrectionParams", {shadowParams.saturation, lightParams.saturation, shadowParams.contrast,
                                                 shadowParams.brightness});
    globals.SetTexture("_LevelLightingMask", levelMask.Get());
    globals.SetVector("_LightingMask_ST", Untiled);
}

void LightingController::OnEndCameraRendering(const Camera& rendered) {
    // The event comes for other cameras too, and their pictures must not reveal anything.
    if (!maxColorBlendMaterial || camera != &rendered) return;
    Graphics& graphics = Graphics::Current();
    if (edgeDistortionMaterial)
        graphics.Blit(edgeDistortionMaterial->GetTexture("_MainTex"), &_distortionTexture, *edgeDistortionMaterial);
    graphics.Blit(camera->target.Get(), &_fogOfWarTexture, *maxColorBlendMaterial);
    // The blend reads _mediatorTexture while it writes _fogOfWarTexture, so the two have to be
    // separate. Without this copy the next blend would start from older fog and lose what this
    // frame revealed.
    graphics.Copy(_fogOfWarTexture, _mediatorTexture);
}

// Without a screen nothing has been revealed, so the fog is saved as it was loaded.
void LightingController::Save() {
    if (DatabaseManager::IsClosed()) return;
    if (Graphics& graphics = Graphics::Current(); graphics.IsOpen()) {
        // The read-back has to come before GetPixels, which would otherwise return older pixels.
        // Both textures have the size of the camera's target, so the copy fits.
        graphics.ReadBack(_fogOfWarTexture);
        std::ranges::copy(_fogOfWarTexture.GetPixels(), _saveLoadTexture.EditPixels().begin());
        _saveLoadTexture.Changed();
    }
    FinishWriting();
    const std::span<const uint8_t> pixels = _saveLoadTexture.GetPixels();
    // The task owns its copies of the path and the bytes, so _saveLoadTexture may change while the
    // file is being written. It catches its errors itself, so that FinishWriting has none to
    // rethrow.
    _writing =
        std::async(std::launch::async, [path = SaveFilePath(), bytes = std::string(pixels.begin(), pixels.end())] {
            try {
                ReplaceFile(path, bytes);
            } catch (const std::exception& error) {
                Log::Error(Format("[Fog] Fog.database is not saved: {0}", error.what()));
            }
        });
}

// A write that is still under way must not overtake a later one, or bring a deleted file back.
void LightingController::FinishWriting() {
    // The future is not valid before the first Save or after get(), so calling this repeatedly
    // does no harm.
    if (_writing.valid()) _writing.get();
}

void LightingController::ClearSaveData() {
    FinishWriting();
    // A file that does not exist is no error here. A later Save writes it again.
    std::filesystem::remove(SaveFilePath());
}

void LightingController::ClearRenderTexture(RenderTexture& texture, const Color& color) {
    Graphics::Current().Clear(texture, color);
}

}  // namespace game
