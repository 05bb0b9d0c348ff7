#pragma once
// A typeface as the game's texts use it: one family in four cuts, and other fonts for the scripts that it lacks.
// Characters are measured without drawing them; their pictures are drawn into textures at first sight.
#include <glm/vec2.hpp>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/object.h"

namespace engine {

class Texture;

enum FontCut : uint8_t { Regular = 0, Bold = 1, Italic = 2, BoldItalic = 3 };

// All lengths are in em: multiply by the font size.
struct Glyph {
    float advance = 0;
    uint32_t index = 0;  // in its face
    uint8_t face = 0;
};

struct GlyphPicture {
    Texture* texture = nullptr;  // none for a blank
    glm::vec2 min{0}, max{0};    // from the pen on the baseline, with the room that outlines need around it
    glm::vec2 uvMin{0}, uvMax{0};
};

class Font : public Object {
    REFLECTED(Font, Object)
    static void Describe(Fields<Font>& fields);

public:
    // Names of files in content/fonts or in the system's font folders. Empty cuts are drawn with the regular.
    struct Files {
        std::string regular = "Lato-Heavy.ttf", bold = "Lato-Black.ttf";
        std::string italic = "Lato-HeavyItalic.ttf", boldItalic = "Lato-BlackItalic.ttf";
        std::vector<std::string> fallbacks{"wqy-microhei.ttc"};
        float fallbackWeight = 0.012f;  // em by which strokes of the fallbacks grow to match the family

        static void Describe(Fields<Files>& fields);
    };

    Font();
    explicit Font(Files files);
    ~Font() override;

    float GetLineHeight() const;
    float GetAscent() const;     // of a line, above the baseline: capitals stand in the middle of their line
    float GetCapHeight() const;  // of a capital letter and of a digit

    // A character that no font has gives that of U+FFFD, or a blank. The glyph lives as long as the font.
    const Glyph& GetGlyph(char32_t character, FontCut cut = Regular) const;
    // To be added between two neighbours.
    float GetKerning(const Glyph& left, const Glyph& right) const;
    const GlyphPicture& GetPicture(const Glyph& glyph) const;

    // Widest outline or shadow that the pictures have room for.
    static constexpr float MaxGrowth = 0.14f;
    // How much of a texture's value range one em is: UiVertex::growth of an outline that is `em` thick.
    static float ToGrowth(float em) { return em * 0.5f / Spread; }

private:
    static constexpr int PictureSize = 64;       // pixels an em
    static constexpr float Spread = 10.0f / 64;  // em
    struct Faces;
    struct Page;

    Faces& GetFaces() const;  // opens the files at first use
    Glyph MakeGlyph(char32_t character, FontCut cut) const;
    GlyphPicture DrawPicture(const Glyph& glyph) const;

    Files _files;
    mutable std::unique_ptr<Faces> _faces;
};

}  // namespace engine
