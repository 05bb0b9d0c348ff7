/*
 * Checks how text is broken into lines, sized, coloured and drawn, with one font that GameFont()
 * builds on first use and the tests share. The layout tests fill a TextLayout with SetText, call
 * Arrange with a format and a box, and then read the placed glyphs or the size that came out.
 * Lines() turns the glyphs back into a string, so expected breaks can be written as plain text.
 * The font test looks at the pixels of single glyph pictures instead.
 */
#include "engine/text/text_layout.h"

#include <gtest/gtest.h>

#include "engine/base/utf8.h"
#include "engine/render/texture.h"

namespace engine {

const Font& GameFont() {
    static const Font font({.regular = "Lato-Heavy.ttf", .bold = "Lato-Black.ttf", .fallbacks = {"wqy-microhei.ttc"}});
    return font;
}

// The text as it stands on its lines, "|" between them.
std::string Lines(std::string_view text, TextFormat format, glm::vec2 box) {
    TextLayout layout;
    layout.SetText(GameFont(), text, Regular);
    layout.Arrange(GameFont(), format, box);
    // Placed glyphs refer to characters, not bytes, so the text is decoded first. Decoding empties
    // the view, which is why SetText has to come before it.
    std::vector<char32_t> plain;
    while (!text.empty()) plain.push_back(TakeCharacter(text));
    std::string lines;
    float y = 0;
    for (const auto& placed : layout.GetPlaced()) {
        // Another height of the pen means another line. An empty line holds no glyph, so
        // "Build\n\nwall " gives one bar and not two.
        if (!lines.empty() && placed.pen.y != y) lines += '|';
        y = placed.pen.y;
        AppendCharacter(lines, placed.index < plain.size() && placed.glyph != &GameFont().GetGlyph(0x2026)
                                   ? plain[placed.index]
                                   : 0x2026);
    }
    return lines;
}

TEST(TextLayout, BreaksLinesWhereReadersExpectIt) {
    struct Case {
        const char* text;
        float width;
        const char* lines;
    };
    // Two ideographs fit into 85, but then the comma would begin the second line, so 闘 moves down
    // with it. At 125 all three fit.
    for (const auto& [text, width, lines] : {
             Case{"Build your wall", 150, "Build|your|wall"},
             Case{"Build your wall", 200, "Buildyour|wall"},
             Case{"Build\n\nwall ", 1000, "Build|wall"},
             Case{"Unbreakable", 130, "Unbre|akable"},
             Case{"決闘、はじめ", 85, "決|闘、|はじ|め"},
             Case{"決闘、はじめ", 125, "決闘、|はじめ"},
         })
        EXPECT_EQ(Lines(text, {}, {width, 500}), lines) << width;
}

TEST(TextLayout, ShowsWhatFits) {
    EXPECT_EQ(Lines("Build your wall", {.overflow = Overflow::Cut}, {130, 100}), "Build|your");
    EXPECT_EQ(Lines("Build your wall", {.wraps = false, .overflow = Overflow::Dots}, {115, 100}), "Buil…");
}

TEST(TextLayout, FindsTheGreatestSizeThatFits) {
    TextLayout layout;
    layout.SetText(GameFont(), "Reinforced", Regular);
    const TextFormat format{.size = 60, .minSize = 10};
    const float full = layout.Measure(GameFont(), format).x;
    // Width grows with the size, so half the width of size 60 calls for about 30. A width of 10 is
    // too narrow even for size 10, and there the minimum wins.
    layout.Arrange(GameFont(), format, {full / 2, 100});
    EXPECT_NEAR(layout.GetSize(), 30, 0.5);
    layout.Arrange(GameFont(), format, {full, 100});
    EXPECT_EQ(layout.GetSize(), 60);
    layout.Arrange(GameFont(), format, {10, 100});
    EXPECT_EQ(layout.GetSize(), 10);
}

TEST(TextLayout, ReadsTags) {
    TextLayout layout;
    layout.SetText(GameFont(),
                   "a<color=#FF0000>b<alpha=#00><#00FF00>c</color></alpha>d</color><size=50%>e</size> < <no>", Regular);
    // A lone bracket and an unknown tag stay as text: five letters, two spaces, "<" and the four
    // of "<no>" make 12. The spaces get no glyph, which leaves 10.
    EXPECT_EQ(layout.GetCharacterCount(), 12);
    layout.Arrange(GameFont(), {.size = 40, .wraps = false}, {100, 100});
    const auto& placed = layout.GetPlaced();
    ASSERT_EQ(placed.size(), 10u);
    EXPECT_FALSE(placed[0].color);
    EXPECT_EQ(placed[1].color, *Color::FromHex("FF0000"));
    EXPECT_EQ(placed[2].color, *Color::FromHex("00FF00"));
    EXPECT_EQ(placed[2].alpha, 0);  // what is hidden stays so in every colour
    EXPECT_EQ(placed[3].color, *Color::FromHex("FF0000"));
    EXPECT_EQ(placed[3].alpha, 1);
    EXPECT_EQ(placed[4].size, 20);
}

TEST(TextLayout, AlignsInItsBox) {
    TextLayout layout;
    layout.SetText(GameFont(), "H", Regular);
    const float width = layout.Measure(GameFont(), {.size = 40}).x;
    layout.Arrange(GameFont(), {.size = 40, .align = TextAlign::Right, .place = TextPlace::Middle}, {100, 60});
    const auto& placed = layout.GetPlaced().at(0);
    EXPECT_NEAR(placed.pen.x, 100 - width, 0.01);
    // Capitals stand in the middle.
    EXPECT_NEAR(placed.pen.y + GameFont().GetCapHeight() * 20, -30, 0.1);
}

TEST(TextLayout, MirrorsLinesThatRunToTheLeft) {
    TextLayout layout;
    layout.SetText(GameFont(), "שלום 12", Regular);
    layout.Arrange(GameFont(), {.rightToLeft = true}, {500, 60});
    const auto& placed = layout.GetPlaced();
    ASSERT_EQ(placed.size(), 6u);
    // The letters run leftwards and the number stands to their left, but its own digits still run
    // rightwards.
    EXPECT_GT(placed[0].pen.x, placed[3].pen.x);
    EXPECT_GT(placed[3].pen.x, placed[5].pen.x);
    EXPECT_LT(placed[4].pen.x, placed[5].pen.x);
}

TEST(Font, DrawsWhatEveryLanguageNeeds) {
    for (char32_t character : {U'A', U'Ж', U'Ω', U'闘', U'한', U'斗'}) {
        const GlyphPicture& picture = GameFont().GetPicture(GameFont().GetGlyph(character));
        ASSERT_TRUE(picture.texture) << uint32_t(character);
        const glm::vec2 size(picture.texture->GetWidth(), picture.texture->GetHeight());
        const glm::ivec2 min = picture.uvMin * size, max = picture.uvMax * size;
        int inside = 0;
        for (int y = min.y; y < max.y; ++y)
            for (int x = min.x; x < max.x; ++x) inside += picture.texture->GetPixel(x, y).a > 128;
        const float share = float(inside) / float((max.x - min.x) * (max.y - min.y));
        // An empty picture would give 0 and a filled block 1.
        EXPECT_GT(share, 0.1);
        EXPECT_LT(share, 0.6);
        EXPECT_LT(picture.texture->GetPixel(min.x, min.y).a, 10);
    }
}

}  // namespace engine
