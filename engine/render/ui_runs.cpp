/*
 * Walks through the draws of a batch in order, lets each join the last run if clip and texture
 * slots allow it, and notes the slot for each vertex it uses.
 */
#include "engine/render/ui_runs.h"

#include <algorithm>

#include "engine/base/type.h"
#include "engine/render/material.h"
#include "engine/render/render_texture.h"

namespace engine {

namespace {

// The slot that has this texture or is still free; MaxTextures when all have other ones.
size_t FindSlot(const UiRuns::Run& run, const Texture* texture) {
    // Slots fill from the front, so a texture that already has one is found before the first free
    // one.
    const auto isUsable = [=](const Texture* one) { return !one || one == texture; };
    return size_t(std::ranges::find_if(run.textures, isUsable) - run.textures.begin());
}

}  // namespace

UiRuns::UiRuns(const UiBatch& batch) : slots(batch.GetVertices().size()) {
    for (const UiBatch::Draw& draw : batch.GetDraws()) {
        Texture* texture = draw.look.texture.Get();
        Material* material = draw.look.material.Get();
        const bool isMixed = !material && !Is<RenderTexture>(texture);
        // With four textures in a run, a draw with a fifth starts a new run, while plain colour
        // needs no slot and still joins.
        const bool joins = isMixed && !runs.empty() && runs.back().isMixed && runs.back().clip == draw.look.clip &&
                           (!texture || FindSlot(runs.back(), texture) < MaxTextures);
        if (!joins) runs.push_back({material, draw.look.clip, isMixed, draw.firstIndex});

        Run& run = runs.back();
        const uint8_t slot = texture ? uint8_t(FindSlot(run, texture)) : NoTexture;
        if (texture) run.textures[slot] = texture;
        // Adding the count is enough, because the draws of a batch follow each other without gaps
        // in the indices.
        run.indexCount += draw.indexCount;
        for (const uint32_t vertex : std::span(batch.GetIndices()).subspan(draw.firstIndex, draw.indexCount))
            slots[vertex] = slot;
    }
}

}  // namespace engine
