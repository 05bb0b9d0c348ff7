#pragma once
// A picture whose bright parts cut a wall. Lengths are metres on the wall's face: x from its middle, y from its foot.
#include <string>

#include "engine/base/fields.h"
#include "engine/render/texture.h"
#include "game/names.h"

namespace game {

struct CutoutMaskSlot {
    std::string name = "Mask Slot";
    Ref<Texture> maskTexture;
    vec2 sizeInMeters{2};
    vec2 offsetInMeters{0};  // of its middle
    float rotation = 0;      // degrees, clockwise

    bool isArray = false;  // repeated side by side, from the offset on
    vec2 arrayCount{1};
    vec2 arraySpacingInMeters{2.5f};

    bool useRandom = false;     // Each repetition is a little different.
    float randomScale = 0.2f;   // at most
    float randomRotation = 15;  // degrees, at most
    int32_t seed = 12345;

    static void Describe(Fields<CutoutMaskSlot>& fields);
};

// Returns the brightness of one pixel, 0 to 1. Without a texture it is 0.
float GetPixelFromUV(const Texture* texture, const vec2& uv);
// Tells whether the slot's picture is at least so bright at the point.
bool EvaluateSlot(const CutoutMaskSlot& slot, const vec2& point, float threshold);

}  // namespace game
