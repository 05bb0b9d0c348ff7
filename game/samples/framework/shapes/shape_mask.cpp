/*
 * Fills the texture from its mounds once it has been read, and samples its alpha between pixels.
 * The pixels are white throughout; only their alpha varies.
 */
#include "game/samples/framework/shapes/shape_mask.h"

#include "engine/base/numbers.h"
#include "engine/base/register.h"

namespace game {

REGISTER(ShapeMask)
void ShapeMask::Describe(Fields<ShapeMask>& fields) { FIELDS(_name, _mounds); }
void ShapeMask::Mound::Describe(Fields<Mound>& fields) { FIELDS(at, radius); }

void ShapeMask::AfterRead() {
    constexpr int Size = 128;  // pixels each way
    Resize(Size, Size);
    for (int y = 0; y < Size; ++y)
        for (int x = 0; x < Size; ++x) {
            float bare = 1;
            for (const Mound& mound : _mounds) {
                const float distance = glm::distance((vec2(x, y) + 0.5f) / float{Size}, mound.at) / mound.radius;
                // The distance is 1 at the rim, where 2^-1 gives an alpha of one half; the middle
                // gives 1. Where two rims cross, bare is 0.5 * 0.5 = 0.25, so alpha rises to 0.75
                // and the mounds join.
                bare *= 1 - std::exp2(-distance * distance * distance);
            }
            SetPixel(x, y, Color::White.WithAlpha(1 - bare));
        }
}

float ShapeMask::SampleAlpha(const vec2& place) const {
    // Pixel centres lie at halves. On 128 pixels, place 0.5 becomes 63.5, which blends pixels 63
    // and 64 equally.
    const vec2 pixel = place * vec2(GetWidth(), GetHeight()) - 0.5f, corner = glm::floor(pixel), share = pixel - corner;
    const auto alpha = [&](int right, int up) {
        return Color(GetPixel(ToInteger(corner.x) + right, ToInteger(corner.y) + up)).a;
    };
    return glm::mix(glm::mix(alpha(0, 0), alpha(1, 0), share.x), glm::mix(alpha(0, 1), alpha(1, 1), share.x), share.y);
}

}  // namespace game
