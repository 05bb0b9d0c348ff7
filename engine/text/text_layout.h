#pragma once
// Computes where each character of a text goes. It reads tags, breaks lines, aligns them, and finds the automatic size.
//
//     TextLayout layout;
//     layout.SetText(font, "Pay <color=#FFD700>20</color>", Regular);
//     glm::vec2 size = layout.Measure(font, format);
//     layout.Arrange(font, format, {300, 80});
//     for (const TextLayout::Placed& placed : layout.GetPlaced()) ...
//
// Tags: <b> <i> <size=40> <size=120%> <color=#RRGGBB> <color=red> <#RRGGBB> <alpha=#80>, each with its end tag, and
// <br>. <alpha> also holds for what is coloured after it. Anything else in angle brackets is text.
#include <optional>
#include <string_view>
#include <vector>

#include "engine/space/color.h"
#include "engine/text/font.h"

namespace engine {

enum class TextAlign : uint8_t { Left, Center, Right };
enum class TextPlace : uint8_t { Top, Middle, Bottom };
enum class Overflow : uint8_t {
    Show,  // beyond the box
    Cut,   // only what fits is there
    Dots,  // the same, and it ends in "…"
};

struct TextFormat {
    float size = 40;    // of the font, in the units of the box
    float minSize = 0;  // above 0 the size is the greatest from here up to `size` at which the text fits its box
    bool wraps = true;
    bool rightToLeft = false;
    TextAlign align = TextAlign::Center;
    TextPlace place = TextPlace::Middle;
    Overflow overflow = Overflow::Show;
    float characterSpacing = 0;  // em
    float lineSpacing = 0;       // em
};

class TextLayout {
public:
    struct Placed {
        const Glyph* glyph;
        glm::vec2 pen;   // on the baseline, from the box's upper left corner; y up, so negative inside
        float size;      // of the font
        uint32_t index;  // which character of the text it is
        std::optional<Color> color;
        float alpha;
    };

    // `cut` applies outside of tags. With `hasTags` off, angle brackets are part of the text.
    void SetText(const Font& font, std::string_view text, FontCut cut, bool hasTags = true);

    // Both leave out the tags. Spaces and line ends count.
    int GetCharacterCount() const { return int(_characters.size()); }
    std::string GetPlainText() const;

    // Returns the size that the text needs when it may be so wide. With an automatic size, this is for the largest font.
    glm::vec2 Measure(const Font& font, const TextFormat& format, float width = Unlimited);
    void Arrange(const Font& font, const TextFormat& format, glm::vec2 box);

    const std::vector<Placed>& GetPlaced() const { return _placed; }  // without blanks
    float GetSize() const { return _size; }                           // the automatic one
    // Returns where a character stands, or where one behind the last would.
    glm::vec2 GetPen(const Font& font, const TextFormat& format, uint32_t index) const;

    static constexpr float Unlimited = 1e9f;

private:
    struct Character {
        char32_t code;
        const Glyph* glyph;
        float advance;  // em, with kerning towards the next
        float size;     // above 0: in units; below: times the text's own, negated
        std::optional<Color> color;
        float alpha;
    };
    struct Line {
        uint32_t first, end;  // characters; blanks at its end are not part of it
        float width;
        float size;  // of its greatest character
        glm::vec2 pen{0};
    };

    float SizeOf(const Character& character, float size) const {
        return character.size > 0 ? character.size : -character.size * size;
    }
    // Fills _lines, and returns the size of the whole block.
    glm::vec2 Wrap(const Font& font, const TextFormat& format, float size, float width);
    float FindSize(const Font& font, const TextFormat& format, glm::vec2 box);
    void PlaceLine(const Font& font, const TextFormat& format, const Line& line, bool hasDots);

    std::vector<Character> _characters;
    std::vector<Line> _lines;
    std::vector<Placed> _placed;
    float _size = 0;
    glm::vec2 _box{0};
};

}  // namespace engine
