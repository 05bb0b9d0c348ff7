/*
 * Fills textures on the CPU from content. Describe names the fields that are read, and AfterRead
 * then turns them into pixels: from letters, from a file of raw pixels, or from a computed pattern
 * of blocks. The results stay in the texture's list of pixels, from which Gpu uploads them when
 * the texture is bound. Bad letters, uneven rows and unreadable files throw.
 */
#include "engine/render/drawn_texture.h"

#include <fstream>
#include <stdexcept>

#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/content/content_folder.h"
#include "engine/space/math.h"

namespace engine {

REGISTER(LetterTexture)
void LetterTexture::Describe(Fields<LetterTexture>& fields) {
    fields("rows", &LetterTexture::_rows);
    fields("isMask", &LetterTexture::_isMask);
}

void LetterTexture::AfterRead() {
    const int height = static_cast<int>(_rows.size()), width = height ? static_cast<int>(_rows[0].size()) : 0;
    Resize(width, height);
    for (int y = 0; y < height; ++y) {
        // The last row of the text becomes row 0, as textures begin at the bottom.
        const std::string& row = _rows[height - 1 - y];
        if (static_cast<int>(row.size()) != width) throw std::runtime_error("the rows of a picture have one length");
        for (int x = 0; x < width; ++x) {
            const char letter = row[x];
            if (letter != '#' && letter != '.' && (letter < '1' || letter > '8'))
                throw std::runtime_error(std::string("a picture consists of #, 1 to 8 and ., not of ") + letter);
            // The digits divide the range into ninths: 3 gives 3 * 255 / 9 = 85.
            const auto grey = static_cast<uint8_t>(letter == '#' ? 0 : letter == '.' ? 255 : (letter - '0') * 255 / 9);
            SetPixel(x, y, _isMask ? ColorBytes{255, 255, 255, grey} : ColorBytes{grey, grey, grey, 255});
        }
    }
}

REGISTER(SvgTexture)
void SvgTexture::Describe(Fields<SvgTexture>& fields) { fields("picture", &SvgTexture::_picture); }

void SvgTexture::AfterRead() {
    const std::filesystem::path file = GetSpritesFolder() / "textures" / (_picture + ".rgba");
    std::ifstream stream(file, std::ios::binary);
    int32_t size[2] = {};
    // If the size can't be read, the stream stays failed, so the next read fails too and throws.
    if (stream.read(reinterpret_cast<char*>(size), sizeof(size))) Resize(size[0], size[1]);
    if (!stream.read(reinterpret_cast<char*>(_pixels.data()), static_cast<std::streamsize>(_pixels.size())))
        throw std::runtime_error("can't read " + file.string());
    filter = Filter::Mipmaps;
}

REGISTER(BlocksTexture)
void BlocksTexture::Describe(Fields<BlocksTexture>& fields) {
    using Self = BlocksTexture;
    fields("pixels", &Self::_size);
    fields("columns", &Self::_columns);
    fields("rows", &Self::_rows);
    fields("shift", &Self::_shift);
    fields("gap", &Self::_gap);
    fields("round", &Self::_round);
    fields("edge", &Self::_edge);
    fields("grain", &Self::_grain);
    fields("colors", &Self::_colors);
    fields("gapColor", &Self::_gapColor);
}

void BlocksTexture::AfterRead() {
    filter = Filter::Mipmaps;
    wrap = Wrap::Repeat;
    Resize(_size, _size);

    // The fixed seed gives the same blocks on each load.
    RandomStream random(1);
    std::vector<Color> blocks;
    for (int i = 0; i < _columns * _rows; ++i) {
        const Color& color = random.Pick(_colors);
        const float light = random.Range(0.95f, 1.05f);
        blocks.push_back({color.r * light, color.g * light, color.b * light, 1});
    }

    // One unit is the height of a row.
    const float width = static_cast<float>(_rows) / _columns, pixel = static_cast<float>(_rows) / _size;
    const vec2 half = vec2(width, 1) * 0.5f - _gap * 0.5f;
    for (int y = 0; y < _size; ++y) {
        const float up = (y + 0.5f) * pixel;
        const int row = static_cast<int>(up);
        for (int x = 0; x < _size; ++x) {
            const float along = Repeat((x + 0.5f) * pixel / width - row * _shift, static_cast<float>(_columns));
            const int column = static_cast<int>(along);
            const vec2 place = vec2((along - column - 0.5f) * width, up - row - 0.5f);

            const vec2 corner = glm::abs(place) - half + _round;
            // This is the distance to the rounded outline: positive inside the block, 0 on the
            // outline and negative in the gap.
            const float inside =
                _round - glm::length(glm::max(corner, vec2(0))) - std::min(std::max(corner.x, corner.y), 0.f);
            const vec2 out = corner.x > 0 && corner.y > 0 ? Normalize(corner)
                             : corner.x > corner.y        ? vec2(1, 0)
                                                          : vec2(0, 1);
            const float isUpper = out.y * (place.y > 0 ? 1.f : -1.f);

            // The edge that faces up is lit to 1.22 and the lower one darkened to 0.78, fading to
            // 1 over the edge's width. The least width of 1e-3 avoids a division by 0.
            float light = 1 + isUpper * 0.22f * Clamp01(1 - inside / std::max(_edge, 1e-3f));
            if (_grain > 0) {
                const float streaks = GradientNoise(place.x * 1.5f + row * 7 + column * 3, place.y * 14 + row * 3);
                light *= 1 - _grain * Clamp01((streaks - 0.5f) * 3);
            }
            const Color& block = blocks[row * _columns + column];
            const Color lit{block.r * light, block.g * light, block.b * light, 1};
            // The mix passes from gap to block over one pixel and is half on the outline, which
            // smooths it.
            SetPixel(x, y, Lerp(_gapColor, lit, inside / pixel + 0.5f));
        }
    }
}

}  // namespace engine
