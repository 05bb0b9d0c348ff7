/*
 * Fills a square texture with two scales of noise that tile. AfterRead does the work, since the
 * size and the number of spots must be read first.
 */
#include "engine/render/noise_texture.h"

#include "engine/base/register.h"
#include "engine/space/math.h"

namespace engine {

REGISTER(NoiseTexture)
void NoiseTexture::Describe(Fields<NoiseTexture>& fields) {
    fields("pixels", &NoiseTexture::_size);
    fields("spots", &NoiseTexture::_spots);
}

namespace {

// Four pieces of noise that fade into each other towards the borders, as contrasty as one.
float SeamlessNoise(vec2 place, float spots) {
    float sum = 0, squares = 0;
    // At the left border only the pieces without a shift in x have weight, and at place.x = 1 only
    // the shifted ones, which sample the same points there, so the borders meet.
    for (const vec2 shift : {vec2(0, 0), vec2(1, 0), vec2(0, 1), vec2(1, 1)}) {
        const vec2 weights = glm::mix(1.0f - place, place, shift);
        const float weight = weights.x * weights.y;
        const vec2 point = (place - shift) * spots + 50.0f;
        sum += weight * (GradientNoise(point.x, point.y) - 0.5f);
        squares += weight * weight;
    }
    // Blending flattens noise. In the middle, four weights of 0.25 give squares = 0.25, so the sum
    // is doubled.
    return Clamp01(0.5f + sum / std::sqrt(squares));
}

}  // namespace

void NoiseTexture::AfterRead() {
    filter = Filter::Mipmaps;
    wrap = Wrap::Repeat;
    Resize(_size, _size);
    for (int y = 0; y < _size; ++y)
        for (int x = 0; x < _size; ++x) {
            const vec2 place = vec2(x, y) / float(_size);
            const float large = SeamlessNoise(place, float(_spots)), small = SeamlessNoise(place, _spots * 4.f);
            SetPixel(x, y, Color{large, small, 0, 1});
        }
}

}  // namespace engine
