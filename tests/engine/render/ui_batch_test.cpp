/*
 * Checks when consecutive rectangles in a UI batch share a draw call and when a changed look
 * starts a new one.
 */
#include "engine/render/ui_batch.h"

#include <gtest/gtest.h>

#include "engine/render/material.h"
#include "engine/render/texture.h"

namespace engine {
namespace {

TEST(UiBatch, NeighboursWithOneLookAreOneDrawCall) {
    Texture atlas(4, 4), glyphs(4, 4, Texture::Format::Mask);
    const UiClip left{{0, 0}, {10, 10}};
    UiBatch batch;
    const auto add = [&](const UiBatch::Look& look) { batch.AddRectangle(look, {0, 0}, {1, 1}, {0, 0}, {1, 1}, {}); };
    add({&atlas, nullptr, {}});
    add({&atlas, nullptr, {}});
    add({&glyphs, nullptr, {}});
    add({&atlas, nullptr, {}});  // what was added later stays on top
    add({&atlas, nullptr, left});

    // The first two rectangles merge into 2 * 6 = 12 indices, so the second draw starts at index
    // 12.
    ASSERT_EQ(batch.GetDraws().size(), 4u);
    EXPECT_EQ(batch.GetDraws()[0].indexCount, 12u);
    EXPECT_EQ(batch.GetDraws()[1].firstIndex, 12u);
    // The second rectangle's indices begin after the first one's four vertices.
    EXPECT_EQ(batch.GetIndices()[6], 4u);
}

}  // namespace
}  // namespace engine
