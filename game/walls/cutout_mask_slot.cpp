/*
 * Tells whether a repetition of a slot's picture is bright enough at a point of the wall.
 * EvaluateSlot carries the point into each repetition's own frame, rather than the picture onto
 * the wall, and stops at the first pixel that reaches the threshold. Nothing is kept between
 * calls.
 */
#include "game/walls/cutout_mask_slot.h"

#include <cmath>

#include "engine/base/random.h"

namespace game {

namespace {

// Counter-clockwise.
vec2 RotatePoint(const vec2& point, float degrees) {
    const float sine = std::sin(glm::radians(degrees)), cosine = std::cos(glm::radians(degrees));
    return {point.x * cosine - point.y * sine, point.x * sine + point.y * cosine};
}

}  // namespace

void CutoutMaskSlot::Describe(Fields<CutoutMaskSlot>& fields) {
    FIELDS(name, maskTexture, sizeInMeters, offsetInMeters, rotation, isArray, arrayCount, arraySpacingInMeters);
    FIELDS(useRandom, randomScale, randomRotation, seed);
}

float GetPixelFromUV(const Texture* texture, const vec2& uv) {
    if (!texture) return 0;
    const vec2 pixel = glm::floor(uv * vec2(texture->GetWidth(), texture->GetHeight()));
    const Color color = texture->GetPixel(static_cast<int>(pixel.x), static_cast<int>(pixel.y));
    // The weights add up to 1, so white gives 1 and pure green 0.587; alpha plays no part.
    return 0.299f * color.r + 0.587f * color.g + 0.114f * color.b;
}

bool EvaluateSlot(const CutoutMaskSlot& slot, const vec2& point, float threshold) {
    if (!slot.maskTexture) return false;
    const vec2 count = slot.isArray ? slot.arrayCount : vec2(1);
    for (int i = 0; i < count.x; ++i)
        for (int j = 0; j < count.y; ++j) {
            float rotation = slot.rotation, scale = 1;
            if (slot.useRandom) {
                // Seeded by its indices, a repetition gets the same scale and rotation for each
                // point asked about.
                RandomStream random(slot.seed + 31 * i + 97 * j);
                scale += slot.randomScale * random.Range(-1.f, 1.f);
                rotation += slot.randomRotation * random.Range(-1.f, 1.f);
            }
            const vec2 size = slot.sizeInMeters * scale;
            if (size.x <= 1e-4f || size.y <= 1e-4f) continue;
            const vec2 center = slot.offsetInMeters + vec2(i, j) * slot.arraySpacingInMeters;
            // Turning the point counter-clockwise turns the picture clockwise: at size 2 and 90
            // degrees, a point 0.5 right of the centre reads uv (0.5, 0.75).
            const vec2 uv = RotatePoint(point - center, rotation) / size + 0.5f;
            const bool isInside = uv.x >= 0 && uv.x <= 1 && uv.y >= 0 && uv.y <= 1;
            if (isInside && GetPixelFromUV(slot.maskTexture.Get(), uv) >= threshold) return true;
        }
    return false;
}

}  // namespace game
