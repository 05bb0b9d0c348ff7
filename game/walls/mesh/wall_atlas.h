#pragma once
// All block walls are textured from one atlas. This class holds its configuration and picks a region for each surface.
#include <memory>

#include "game/walls/mesh/wall_atlas_config.h"

namespace game {

class WallBlockPreset;

class WallAtlas : public Object {
    REFLECTED(WallAtlas, Object)

public:
    // This cell marks untextured surfaces. The atlas is white there.
    static constexpr AtlasCell WhiteCell{0.8f, 0.05f, 0.95f, 0.2f};
    static constexpr float AtlasPad = 0.004f;

    // Until a configuration is installed, a default one with the plain grid stands in.
    static WallAtlasConfig& Config();
    static void SetConfig(WallAtlasConfig* config);
    static void ResetStatics();

    static float SeamWidth() { return std::max(Config().seamWidth, 0.f); }
    static float SeamDepth() { return std::max(Config().seamDepth, 0.f); }
    static ColorBytes Tint(WallMaterial material);
    static vec2 TextureSize();

    // The seed chooses among the regions whose shape fits a surface of this size best. The preset may be none.
    static AtlasCell PickRegion(WallMaterial material, bool cap, float width, float height, int seed,
                                const WallBlockPreset* preset, bool isEnd);
    static AtlasCell Pick(WallMaterial material, bool cap, float width, float height, int seed,
                          const WallBlockPreset* preset) {
        return PickRegion(material, cap, width, height, seed, preset, cap);
    }
    static AtlasCell PickFace(WallMaterial material, bool cap, float width, float height, int seed,
                              const WallBlockPreset* preset) {
        return PickRegion(material, cap, width, height, seed, preset, false);
    }
    // Returns a cell of the plain grid, which serves a material that has no regions.
    static AtlasCell Cell(WallMaterial material, int variant, bool cap);

    static const std::vector<AtlasRegion>& ResolveRegions(const WallAtlasConfig& config, WallMaterial material,
                                                          bool cap, const WallBlockPreset* preset);
    static float Aspect(const AtlasRegion& region, vec2 textureSize);
    static AtlasCell ToCell(const AtlasRegion& region, vec2 textureSize, float padding);

private:
    static WallAtlas& Current();

    Ref<WallAtlasConfig> _config;
    std::unique_ptr<WallAtlasConfig> _defaultConfig;
    vec2 _textureSize{0};  // 0 until it is known
};

}  // namespace game
