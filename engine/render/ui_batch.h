#pragma once
// The triangles of the screen layer. The UI fills a batch whenever something changed; it is drawn in the order in which
// pieces were added, blended by alpha, without depth. A batch may be kept and drawn again for many frames.
#include <glm/vec2.hpp>
#include <span>
#include <vector>

#include "engine/base/object.h"
#include "engine/space/color.h"

namespace engine {

class Material;
class Texture;

struct UiVertex {
    glm::vec2 position;  // pixels of what is drawn on; (0, 0) is its lower left corner
    glm::vec2 uv;        // (0, 0) is the lower left corner of the texture
    ColorBytes color;    // multiplies the texture
    // Only for textures of distances (glyphs), in their values of 0..1: how far the shape's border moves outwards (an
    // outline), and half the width over which it fades (a shadow); 0 is as sharp as the screen allows.
    float growth = 0;
    float softness = 0;
};

// The rectangle is in pixels, like positions. Nothing outside is drawn.
struct UiClip {
    glm::vec2 min{-1e9f};
    glm::vec2 max{1e9f};

    friend bool operator==(const UiClip&, const UiClip&) = default;
};

class UiBatch {
public:
    // How a piece is drawn. Neighbouring pieces with the same look share a draw call.
    struct Look {
        Ref<Texture> texture;    // a picture, an atlas or a page of glyphs; none is plain white
        Ref<Material> material;  // none for texture times colour
        UiClip clip;

        friend bool operator==(const Look&, const Look&) = default;
    };
    struct Draw {
        Look look;
        uint32_t firstIndex;
        uint32_t indexCount;
    };

    void Clear();
    // Indices count from the first of these vertices; three make a triangle, whose winding doesn't matter.
    void Add(const Look& look, std::span<const UiVertex> vertices, std::span<const uint16_t> indices);
    // A rectangle between two corners, with the part of the texture between two corners.
    void AddRectangle(const Look& look, glm::vec2 min, glm::vec2 max, glm::vec2 uvMin, glm::vec2 uvMax,
                      ColorBytes color);

    // Adds all of another batch. `change` returns the new vertex for each of its vertices, and `clip` replaces its clips.
    template <class Change>
    void Append(const UiBatch& other, const UiClip& clip, const Change& change) {
        const uint32_t first = uint32_t(_vertices.size());
        for (const UiVertex& vertex : other._vertices) _vertices.push_back(change(vertex));
        for (const Draw& draw : other._draws) {
            if (_draws.empty() || _draws.back().look.texture != draw.look.texture ||
                _draws.back().look.material != draw.look.material || _draws.back().look.clip != clip)
                _draws.push_back({{draw.look.texture, draw.look.material, clip}, uint32_t(_indices.size()), 0});
            _draws.back().indexCount += draw.indexCount;
            for (uint32_t i = draw.firstIndex; i < draw.firstIndex + draw.indexCount; ++i)
                _indices.push_back(first + other._indices[i]);
        }
    }

    const std::vector<UiVertex>& GetVertices() const { return _vertices; }
    const std::vector<uint32_t>& GetIndices() const { return _indices; }
    const std::vector<Draw>& GetDraws() const { return _draws; }

private:
    std::vector<UiVertex> _vertices;
    std::vector<uint32_t> _indices;
    std::vector<Draw> _draws;
};

}  // namespace engine
