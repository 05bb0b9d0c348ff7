#pragma once
// The water's shader reads the camera's depth. On a device that has no depth textures, or is known to get them wrong,
// this component gives the water a shader without them for as long as it is enabled.
#include <memory>
#include <string>
#include <vector>

#include "engine/render/renderer.h"
#include "game/names.h"

namespace game {

class WaterDepthFallback : public Component {
    REFLECTED(WaterDepthFallback, Component)
    static void Describe(Fields<WaterDepthFallback>& fields);

public:
    enum class Selection : int32_t { Auto, ForceNoDepth, ForceDepth };

    // Only materials with exactly this shader are water.
    static constexpr std::string_view WaterShader = "water";

    Selection mode = Selection::Auto;
    std::string noDepthShader;
    std::vector<Ref<Renderer>> waterRenderers;  // empty: all below this component, also inactive ones
    // A device's model matches when it contains an entry, apart from spaces, hyphens and letter case.
    std::vector<std::string> noDepthDeviceModels{"HONOR 400 Lite", "HONOR400Lite"};
    float fallbackOpacity = 0.95f;

    void Apply();
    // Slots that somebody else has changed meanwhile stay as they are.
    void Restore();

protected:
    void OnEnable() override { Apply(); }
    void OnDisable() override { Restore(); }

private:
    struct Copy {
        Ref<Material> source;
        std::unique_ptr<Material> material;
    };
    struct Original {
        Ref<Renderer> renderer;
        std::vector<Ref<Material>> materials;
    };

    bool NeedsFallback() const;
    static std::string Normalize(std::string_view text);
    void Swap(Renderer& renderer);
    Material* FindCopy(const Material* source) const;
    Material& MakeCopy(Material& source);

    std::vector<Copy> copies;  // one for each source, which all renderers share
    std::vector<Original> originals;
};

}  // namespace game
