/*
 * Chooses the rectangle of the atlas that textures a surface of a block wall. PickRegion takes a
 * list of regions from the block's preset or the configuration, measures how far the aspect of
 * each is from the surface's, and lets the seed choose among those close to the best fit. ToCell
 * then shrinks the chosen region by a padding. Configuration and texture size are shared state:
 * SetConfig replaces the first and forgets the second.
 */
#include "game/walls/mesh/wall_atlas.h"

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/render/material.h"
#include "engine/render/texture.h"
#include "engine/scene/container.h"
#include "game/walls/blocks/wall_block_preset.h"
#include "game/walls/blocks/wall_hash.h"
#include "game/walls/mesh/wall_assets.h"

namespace game {

namespace {

constexpr vec2 AssumedTextureSize{1024, 512};
constexpr float ShortestSide = 1e-4f;
constexpr float LargestPadding = 0.45f;  // as a part of the region

}  // namespace

REGISTER(WallAtlas)

WallAtlas& WallAtlas::Current() { return Application::Current().container->GetOrRegister<WallAtlas>(); }

WallAtlasConfig& WallAtlas::Config() {
    WallAtlas& atlas = Current();
    if (atlas._config) return *atlas._config;
    if (!atlas._defaultConfig) {
        atlas._defaultConfig = std::make_unique<WallAtlasConfig>();
        atlas._defaultConfig->ResetToGrid();
    }
    return *atlas._defaultConfig;
}

void WallAtlas::SetConfig(WallAtlasConfig* config) {
    Current()._config = config;
    Current()._textureSize = vec2(0);
}

void WallAtlas::ResetStatics() { SetConfig(nullptr); }

ColorBytes WallAtlas::Tint(WallMaterial material) {
    const WallAtlasConfig& config = Config();
    if (material == WallMaterial::Wood) return config.woodTint.WithAlpha(1);
    return (material == WallMaterial::Brick ? config.brickTint : config.metalTint).WithAlpha(1);
}

vec2 WallAtlas::TextureSize() {
    vec2& size = Current()._textureSize;
    if (size.x > 0) return size;
    const Texture* texture = WallAssets::BlockMaterial()->GetTexture("_MainTex");
    // The assumed size is not stored, so a texture that turns up later is still measured.
    if (!texture) return AssumedTextureSize;
    size = vec2(texture->GetWidth(), texture->GetHeight());
    return size;
}

AtlasCell WallAtlas::PickRegion(WallMaterial material, bool cap, float width, float height, int seed,
                                const WallBlockPreset* preset, bool isEnd) {
    const WallAtlasConfig& config = Config();
    const std::vector<AtlasRegion>& regions = ResolveRegions(config, material, cap, preset);
    if (regions.empty()) return Cell(material, seed & 3, cap);

    const vec2 textureSize = TextureSize();
    // Logarithms weigh too wide and too narrow alike: for a square surface, aspects 2 and 0.5 both
    // miss by ln 2, about 0.69. ShortestSide keeps a side of zero out of the division and the
    // logarithm.
    const float target = std::log(std::max(width, ShortestSide) / std::max(height, ShortestSide));
    const auto misfit = [&](const AtlasRegion& region) {
        return std::abs(std::log(Aspect(region, textureSize)) - target);
    };
    float best = std::numeric_limits<float>::max();
    for (const AtlasRegion& region : regions) best = std::min(best, misfit(region));

    const bool presetDecides = isEnd && preset && preset->endVariantTolerance >= 0;
    const float tolerance =
        presetDecides ? Clamp01(preset->endVariantTolerance) : std::max(config.variantTolerance, 0.f);
    // The tolerance is a ratio, so it is added as a logarithm: with 0.1 and an exact best fit,
    // regions that miss by up to ln 1.1, about 0.095, still count.
    const float worst = best + std::log(1 + tolerance);
    const auto isCandidate = [&](const AtlasRegion& region) { return misfit(region) <= worst; };

    const auto count = static_cast<uint32_t>(std::ranges::count_if(regions, isCandidate));
    // If each region has zero width, each misfit is infinite and count is 0. The 1 then prevents a
    // modulo by zero, and the last return takes the first region.
    uint32_t toSkip = static_cast<uint32_t>(WallHash::Mix(seed)) % std::max(count, 1u);
    // toSkip only drops at candidates: if these are regions 0, 2 and 5 and toSkip is 1, region 2
    // is taken.
    for (const AtlasRegion& region : regions)
        if (isCandidate(region) && toSkip-- == 0) return ToCell(region, textureSize, config.paddingPixels);
    return ToCell(regions.front(), textureSize, config.paddingPixels);
}

AtlasCell WallAtlas::Cell(WallMaterial material, int variant, bool cap) {
    const int index = static_cast<int>(material);
    const AtlasRegion region =
        cap ? WallAtlasConfig::GridCell(index, 3) : WallAtlasConfig::GridCell(variant & 3, index);
    // The far corner replaces width and height: {0.25, 0, 0.25, 0.25} becomes {0.254, 0.004,
    // 0.496, 0.246}.
    return {region.x + AtlasPad, region.y + AtlasPad, region.x + region.z - AtlasPad, region.y + region.w - AtlasPad};
}

const std::vector<AtlasRegion>& WallAtlas::ResolveRegions(const WallAtlasConfig& config, WallMaterial material,
                                                          bool cap, const WallBlockPreset* preset) {
    if (preset && cap && !preset->endRegions.empty()) return preset->endRegions;
    // The preset's faces also serve its caps, ahead of the configuration's cap regions.
    if (preset && !preset->faceRegions.empty()) return preset->faceRegions;
    return config.Regions(material, cap);
}

float WallAtlas::Aspect(const AtlasRegion& region, vec2 textureSize) {
    // The shape is judged in pixels: a 0.25 by 0.25 region of a 1024 by 512 texture covers 256 by
    // 128, so its aspect is 2.
    return region.w <= 0 ? 1 : region.z * textureSize.x / (region.w * textureSize.y);
}

AtlasCell WallAtlas::ToCell(const AtlasRegion& region, vec2 textureSize, float padding) {
    const vec2 corner(region.x, region.y), size(region.z, region.w);
    // Limiting the inset to 0.45 of the size on each side leaves a tenth of the region, so a large
    // padding cannot turn a small cell inside out.
    const vec2 inset = glm::min(padding / glm::max(textureSize, vec2(1)), LargestPadding * size);
    return {corner + inset, corner + size - inset};
}

}  // namespace game
