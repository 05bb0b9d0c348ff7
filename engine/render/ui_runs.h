#pragma once
// Gathers the draws of a batch into as few calls as keep their order. Pictures and glyphs alternate all over a screen,
// so one call has several textures, and each vertex says which of them it shows.
#include <array>
#include <vector>

#include "engine/render/ui_batch.h"

namespace engine {

struct UiRuns {
    static constexpr int MaxTextures = 4;
    static constexpr uint8_t NoTexture = MaxTextures;  // the slot of plain colour

    struct Run {
        Material* material;  // none: the usual one
        UiClip clip;
        bool isMixed;  // False for a material of its own and for a camera's picture: these have only one texture.
        uint32_t firstIndex, indexCount = 0;
        std::array<Texture*, MaxTextures> textures{};
    };

    explicit UiRuns(const UiBatch& batch);

    std::vector<Run> runs;
    std::vector<uint8_t> slots;  // for each vertex, its texture among those of its run
};

}  // namespace engine
