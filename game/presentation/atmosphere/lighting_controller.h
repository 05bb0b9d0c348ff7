#pragma once
// Gives the materials with the switch LEVEL_LIGHT their tints, their colour correction and the fog of war. A camera looks
// down on the level and sees what reveals it; all that it has ever seen stays revealed, and Save keeps it across runs.
#include <filesystem>
#include <future>

#include "engine/render/material.h"
#include "engine/render/render_texture.h"
#include "engine/scene/component.h"
#include "game/names.h"

namespace engine {
class Camera;
}

namespace game {

struct LightingParams {
    Color color = Color::White;
    float saturation = 1, brightness = 1, contrast = 1;

    static void Describe(Fields<LightingParams>& fields);
};

class LightingController : public Component {
    REFLECTED(LightingController, Component)
    static void Describe(Fields<LightingController>& fields);

public:
    const Color& FogColor() const { return fogColor; }
    // The file holds the fog's pixels as they are, 4 bytes each, from the bottom row upwards.
    static std::filesystem::path SaveFilePath();

    // Hands all values to the shaders. The fog covers the square that the camera sees at this moment.
    void Apply();
    // Waits for the GPU, but not for the file. A write that fails is logged.
    void Save();
    // Deletes the file. What is revealed in this run stays revealed.
    void ClearSaveData();
    static void ClearRenderTexture(RenderTexture& texture, const Color& color);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void ReadSaveFile();
    void FillTextures();
    void OnEndCameraRendering(const Camera& rendered);
    void FinishWriting();

    bool fogEnable = true;
    Color fogColor = Color::Black;
    Ref<Material> maxColorBlendMaterial;
    Ref<Material> edgeDistortionMaterial;  // may be none
    Ref<Camera> camera;                    // orthographic, with a texture as its target
    Ref<Texture> levelMask;                // none: white
    LightingParams lightParams, shadowParams;

    RenderTexture _mediatorTexture;  // the fog of the last frame
    RenderTexture _fogOfWarTexture;
    RenderTexture _distortionTexture;
    Texture _saveLoadTexture;  // the fog as it was last loaded or saved
    std::future<void> _writing;
};

}  // namespace game
