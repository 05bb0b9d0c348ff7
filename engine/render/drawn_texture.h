#pragma once
// These textures are generated from descriptions in content.
#include <string>
#include <vector>

#include "engine/render/texture.h"

namespace engine {

// A small grey picture that content draws with letters: # is black, . is white, and 1 to 8 are greys between them.
class LetterTexture : public Texture {
    REFLECTED(LetterTexture, Texture)
    static void Describe(Fields<LetterTexture>& fields);
    void AfterRead();

    std::vector<std::string> _rows;
    bool _isMask = false;  // The picture is white then, and the letters say how opaque it is.
};

// A picture of content/sprites/textures, which the build draws: { "type": "SvgTexture", "picture": "wall_atlas" }.
class SvgTexture : public Texture {
    REFLECTED(SvgTexture, Texture)
    static void Describe(Fields<SvgTexture>& fields);
    void AfterRead();

    std::string _picture;
};

// Blocks in rows that repeat without a seam, with light from above: bricks, planks, sandbags.
class BlocksTexture : public Texture {
    REFLECTED(BlocksTexture, Texture)
    static void Describe(Fields<BlocksTexture>& fields);
    void AfterRead();

    int _size = 512;  // pixels each way
    int _columns = 4, _rows = 8;
    float _shift = 0.5f;  // how far each row is moved against the one below, in blocks
    // These are shares of a row's height:
    float _gap = 0.1f;
    float _round = 0.1f;                       // the radius of the corners
    float _edge = 0.1f;                        // the width of the lit edges
    float _grain = 0;                          // the strength of streaks along the rows, 0 to 1
    std::vector<Color> _colors{Color::White};  // Each block has one of these.
    Color _gapColor{0.5f, 0.5f, 0.5f, 1};
};

}  // namespace engine
