/*
 * Turns a text into placed glyphs in steps: SetText reads the tags and stores each character with
 * its glyph, advance and look; Wrap divides the characters into lines for a given size and width;
 * Arrange picks the size, wraps once more, drops what may not show and hands the remaining lines
 * to PlaceLine. Measure and FindSize go through Wrap too, and each run replaces _lines. GetPen
 * reads the lines, size and box that Arrange left, so it belongs after Arrange, with no SetText or
 * Measure in between.
 */
#include "engine/text/text_layout.h"

#include <algorithm>
#include <charconv>

#include "engine/base/map.h"
#include "engine/base/numbers.h"
#include "engine/base/utf8.h"

namespace engine {

namespace {

constexpr char32_t Dots = 0x2026;

bool IsBlank(char32_t c) { return c == ' ' || c == '\n' || c == '\t' || c == 0x3000; }

// Scripts whose lines may break between any two characters.
bool IsIdeograph(char32_t c) {
    // Hangul syllables, from 0xAC00, lie outside these ranges, so Korean text breaks at its
    // spaces.
    return (c >= 0x2E80 && c < 0xA000) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFFF0);
}
bool IsOneOf(std::u32string_view characters, char32_t c) { return characters.find(c) != characters.npos; }
bool NeverStartsLine(char32_t c) {
    return IsOneOf(U"、。，．・：；？！ー）」』】〕〉》”’…ぁぃぅぇぉっゃゅょァィゥェォッャュョ%!,.:;?)]}", c);
}
bool NeverEndsLine(char32_t c) { return IsOneOf(U"（「『【〔〈《“‘([{", c); }

bool MayBreakBetween(char32_t left, char32_t right) {
    // In a run of spaces only the place after the last one counts, so the next line begins with a
    // word.
    if (left == ' ' || left == '\t' || left == 0x3000) return right != ' ';
    // A hyphen or dash before a digit stays with it: "-5" is not torn apart.
    if (left == '-' || left == 0x2013 || left == 0x2014) return !(right >= '0' && right <= '9');
    if (!IsIdeograph(left) && !IsIdeograph(right)) return false;
    return !NeverStartsLine(right) && !NeverEndsLine(left);
}

std::optional<Color> FindColor(std::string_view name) {
    static const Map<std::string, std::string_view> names{
        {"red", "#FF0000"},   {"green", "#008000"}, {"blue", "#0000FF"},   {"yellow", "#FFEB04"}, {"cyan", "#00FFFF"},
        {"white", "#FFFFFF"}, {"black", "#000000"}, {"orange", "#FF8000"}, {"purple", "#A020F0"}, {"grey", "#808080"}};
    // Accepts <color="red"> as well as <color=red>. What isn't in the table goes to FromHex as it
    // is.
    if (name.size() > 1 && name.front() == '"' && name.back() == '"') name = name.substr(1, name.size() - 2);
    const std::string_view* hex = names.Find(name);
    return Color::FromHex(hex ? *hex : name);
}

// What the tags around a character ask for.
struct Marks {
    // The cut for text outside of tags lies at the bottom and must be pushed before GetCut is
    // called. The other stacks may be empty, which means that no tag applies.
    std::vector<FontCut> cuts;
    // Above 0 in units; a share of the text's own size is stored negated, as in Character::size.
    std::vector<float> sizes;
    std::vector<Color> colors;
    std::vector<float> alphas;

    // False when it isn't a tag.
    bool Take(std::string_view tag) {
        const auto equals = tag.find('=');
        const std::string_view name = tag.substr(0, equals);
        const std::string_view value = equals == tag.npos ? std::string_view() : tag.substr(equals + 1);
        if (name == "b" && value.empty()) return Push(cuts, FontCut(GetCut() | Bold));
        if (name == "i" && value.empty()) return Push(cuts, FontCut(GetCut() | Italic));
        // Both end tags drop the latest cut, whichever tag pushed it. An end tag without a start
        // changes nothing but still counts as a tag, so it doesn't show up in the text.
        if (name == "/b" || name == "/i") return Pop(cuts, 1);
        if (name == "color") {
            const auto color = FindColor(value);
            return color && Push(colors, *color);
        }
        if (name.starts_with('#') && value.empty()) {
            const auto color = Color::FromHex(name);
            return color && Push(colors, *color);
        }
        if (name == "/color") return Pop(colors, 0);
        if (name == "alpha" && value.size() == 3 && value[0] == '#') {
            unsigned alpha = 0;
            const auto [end, error] = std::from_chars(value.data() + 1, value.data() + 3, alpha, 16);
            // Both digits must be read: "#80" gives 128 / 255, about 0.5, while "#8x" stops early
            // and the tag stays text.
            return error == std::errc() && end == value.data() + 3 && Push(alphas, float(alpha) / 255);
        }
        if (name == "/alpha") return Pop(alphas, 0);
        if (name == "size" && !value.empty()) {
            const bool isShare = value.back() == '%';
            const auto size = ParseNumber(isShare ? value.substr(0, value.size() - 1) : value);
            // "120%" becomes -1.2, which SizeOf turns into 1.2 times the text's size; "40" stays
            // 40.
            return size && *size > 0 && Push(sizes, float(isShare ? -*size / 100 : *size));
        }
        if (name == "/size") return Pop(sizes, 0);
        return false;
    }
    FontCut GetCut() const { return cuts.back(); }

private:
    template <class T>
    static bool Push(std::vector<T>& stack, T value) {
        stack.push_back(value);
        return true;
    }
    template <class T>
    static bool Pop(std::vector<T>& stack, size_t kept) {
        if (stack.size() > kept) stack.pop_back();
        return true;
    }
};

}  // namespace

// The characters keep pointers to the font's glyphs, which must stay valid for as long as the
// layout is used.
void TextLayout::SetText(const Font& font, std::string_view text, FontCut cut, bool hasTags) {
    _characters.clear();
    Marks marks;
    marks.cuts.push_back(cut);
    auto add = [&](char32_t code) {
        // Line ends and tabs borrow the glyph of the space but keep their own code, by which Wrap
        // and GetPlainText know them.
        const Glyph& glyph = font.GetGlyph(code == '\n' || code == '\t' ? ' ' : code, marks.GetCut());
        // Kerning goes into the advance of the character before, so later steps can add up
        // advances without looking at neighbours.
        if (!_characters.empty()) _characters.back().advance += font.GetKerning(*_characters.back().glyph, glyph);
        _characters.push_back({code, &glyph, glyph.advance, marks.sizes.empty() ? -1 : marks.sizes.back(),
                               marks.colors.empty() ? std::nullopt : std::optional(marks.colors.back()),
                               marks.alphas.empty() ? 1 : marks.alphas.back()});
    };
    while (!text.empty()) {
        if (hasTags && text[0] == '<') {
            const auto end = text.find('>');
            if (end != text.npos) {
                const std::string_view tag = text.substr(1, end - 1);
                // When the tag is unknown, only its "<" is taken as a character below, and the
                // rest is read as text in the next rounds.
                if (tag == "br" || marks.Take(tag)) {
                    text.remove_prefix(end + 1);
                    if (tag == "br") add('\n');
                    continue;
                }
            }
        }
        // Without the carriage returns, a "\r\n" ends one line and not two.
        if (const char32_t code = TakeCharacter(text); code != '\r') add(code);
    }
}

std::string TextLayout::GetPlainText() const {
    std::string text;
    for (const Character& character : _characters) AppendCharacter(text, character.code);
    return text;
}

// Fills each line with as much as fits and starts the next at the last place that allowed a break.
// There must be at least one character, because an empty line takes its height from one; Measure
// and Arrange return early for an empty text.
glm::vec2 TextLayout::Wrap(const Font& font, const TextFormat& format, float size, float width) {
    // A box that was sized after its text must not break it for a rounding error.
    const float limit = format.wraps ? width * 1.0001f + 0.01f : Unlimited;
    _lines.clear();
    const auto count = uint32_t(_characters.size());
    uint32_t first = 0;
    // A line end as the last character sets this too, so "a\n" has a second, empty line.
    for (bool goesOn = true; goesOn;) {
        goesOn = false;
        Line line{first, first, 0, 0};
        Line broken;  // at the last place where it may break, and what comes next then
        // 0 stands for no such place. A real one is never 0, as it lies behind the first character
        // of the line.
        uint32_t next = 0;
        float pen = 0;
        for (uint32_t i = first; i < count; ++i) {
            const Character& character = _characters[i];
            if (character.code == '\n') {
                first = i + 1;
                goesOn = true;
                break;
            }
            // The line is saved before this character is added to it, so it ends with the last
            // character before the break that isn't blank.
            if (i > line.first && MayBreakBetween(_characters[i - 1].code, character.code)) {
                broken = line;
                next = i;
            }
            pen += (character.advance + format.characterSpacing) * SizeOf(character, size);
            // A blank moves the pen but neither the end nor the width of the line, so blanks at
            // the end can't force a break. With characters 1 wide and a width of 5, "ab cd ef"
            // gives "ab cd" and "ef".
            if (IsBlank(character.code)) continue;
            // The first character is accepted however wide it is; otherwise a narrow box would
            // give empty lines without end.
            if (pen > limit && i > line.first) {
                if (next) line = broken;
                first = next ? next : i;  // a word that is longer than a line is broken anywhere
                goesOn = true;
                break;
            }
            line.end = i + 1;
            line.width = pen;
        }
        for (uint32_t i = line.first; i < line.end; ++i) line.size = std::max(line.size, SizeOf(_characters[i], size));
        // An empty line is as high as the line end that makes it, or as the last character when it
        // is the last line.
        if (line.size == 0) line.size = SizeOf(_characters[std::min(line.first, count - 1)], size);
        _lines.push_back(line);
    }

    glm::vec2 block(0);
    for (const Line& line : _lines) {
        block.x = std::max(block.x, line.width);
        block.y += line.size * font.GetLineHeight();
    }
    // Spacing belongs to the lower of two lines, so three lines have two spacings. Arrange relies
    // on this when it takes lines off the block.
    for (size_t i = 1; i < _lines.size(); ++i) block.y += _lines[i].size * format.lineSpacing;
    return block;
}

glm::vec2 TextLayout::Measure(const Font& font, const TextFormat& format, float width) {
    if (_characters.empty()) return {0, 0};
    return Wrap(font, format, format.size, width);
}

// Tries the full size first and then halves the range between a size taken as fitting and one that
// doesn't fit. From 10 to 40 that is seven halvings, until less than a quarter unit is left. The
// minimum itself is not tested and comes back when nothing larger fits.
float TextLayout::FindSize(const Font& font, const TextFormat& format, glm::vec2 box) {
    auto fits = [&](float size) {
        const glm::vec2 block = Wrap(font, format, size, box.x);
        if (block.x > box.x * 1.0001f + 0.01f || block.y > box.y * 1.0001f + 0.01f) return false;
        // A word that had to be broken is too big.
        for (size_t i = 0; i + 1 < _lines.size(); ++i) {
            // Where a line end or a blank was passed over, the next line begins behind the end of
            // this one. If "hello" is split after "hel", both are 3 and no break is allowed there,
            // so the size is refused.
            const uint32_t next = _lines[i + 1].first;
            if (next == _lines[i].end && !MayBreakBetween(_characters[next - 1].code, _characters[next].code))
                return false;
        }
        return true;
    };
    if (format.minSize <= 0 || format.minSize >= format.size || fits(format.size)) return format.size;
    float low = format.minSize, high = format.size;
    while (high - low > 0.25f) {
        const float middle = (low + high) / 2;
        (fits(middle) ? low : high) = middle;
    }
    return low;
}

void TextLayout::Arrange(const Font& font, const TextFormat& format, glm::vec2 box) {
    _placed.clear();
    // Box and size are set even for an empty text, where GetPen still needs the box.
    _box = box;
    _size = format.size;
    if (_characters.empty()) return;
    _size = FindSize(font, format, box);
    // The last size that FindSize tried need not be the one it returned, so the lines are made
    // again.
    glm::vec2 block = Wrap(font, format, _size, box.x);

    size_t count = _lines.size();
    bool isCut = false;
    if (format.overflow != Overflow::Show) {
        // The first line stays even if it is higher than the box. Half a unit of excess is
        // tolerated here and for the width below.
        while (count > 1 && block.y > box.y + 0.5f) {
            --count;
            block.y -= _lines[count].size * (font.GetLineHeight() + format.lineSpacing);
            isCut = true;
        }
    }

    float y = 0;
    // The top of the block, with y up: in a box 80 high, a block of 50 starts at -15 in the middle
    // and at -30 at the bottom.
    if (format.place == TextPlace::Middle) y = (block.y - box.y) / 2;
    if (format.place == TextPlace::Bottom) y = block.y - box.y;
    const float align = format.align == TextAlign::Left ? 0 : format.align == TextAlign::Center ? 0.5f : 1;
    for (size_t i = 0; i < count; ++i) {
        // Only this copy is shortened. The line in _lines keeps its full range, by which GetPen
        // finds characters.
        Line line = _lines[i];
        const float height = line.size * font.GetLineHeight();
        bool hasDots = false;
        if (format.overflow != Overflow::Show) {
            hasDots = format.overflow == Overflow::Dots && ((isCut && i + 1 == count) || line.width > box.x + 0.5f);
            // The dots need room too, so more characters give way when they are shown.
            const float room = box.x + 0.5f - (hasDots ? font.GetGlyph(Dots).advance * line.size : 0);
            while (line.end > line.first && line.width > room) {
                --line.end;
                const Character& last = _characters[line.end];
                line.width -= (last.advance + format.characterSpacing) * SizeOf(last, _size);
            }
            if (hasDots) line.width += font.GetGlyph(Dots).advance * line.size;
        }
        line.pen = {(box.x - line.width) * align, y - line.size * font.GetAscent()};
        _lines[i].pen = line.pen;
        PlaceLine(font, format, line, hasDots);
        y -= height + line.size * format.lineSpacing;
    }
}

glm::vec2 TextLayout::GetPen(const Font& font, const TextFormat& format, uint32_t index) const {
    if (_characters.empty()) {
        const float align = format.align == TextAlign::Left ? 0 : format.align == TextAlign::Center ? 0.5f : 1;
        const float place = format.place == TextPlace::Top ? 0 : format.place == TextPlace::Middle ? 0.5f : 1;
        // An empty text gets the pen of a single line: with a box of 80 and a line of 50, 30 are
        // free, and the middle puts its top at -15.
        const float free = _box.y - font.GetLineHeight() * format.size;
        return {_box.x * align, -free * place - font.GetAscent() * format.size};
    }
    size_t line = 0;
    while (line + 1 < _lines.size() && _lines[line + 1].first <= index) ++line;
    glm::vec2 pen = _lines[line].pen;
    // Blanks at the end of the line count here, unlike in its width, so the pen moves on behind a
    // typed space. An index behind the text stops at its end.
    for (uint32_t i = _lines[line].first; i < index && i < _characters.size(); ++i)
        pen.x += (_characters[i].advance + format.characterSpacing) * SizeOf(_characters[i], _size);
    return pen;
}

void TextLayout::PlaceLine(const Font& font, const TextFormat& format, const Line& line, bool hasDots) {
    glm::vec2 pen = line.pen;
    const size_t first = _placed.size();
    const float left = pen.x;
    for (uint32_t i = line.first; i < line.end; ++i) {
        const Character& character = _characters[i];
        const float size = SizeOf(character, _size);
        // Blanks leave a gap in the indices, which separates words further down.
        if (!IsBlank(character.code))
            _placed.push_back({character.glyph, pen, size, i, character.color, character.alpha});
        pen.x += (character.advance + format.characterSpacing) * size;
    }
    if (hasDots) {
        const Character& last = _characters[line.end > line.first ? line.end - 1 : line.first];
        _placed.push_back({&font.GetGlyph(Dots), pen, line.size, line.end, last.color, last.alpha});
    }
    if (!format.rightToLeft) return;

    // The line is mirrored as a whole; words of letters that run to the right, and numbers, are mirrored back.
    auto mirror = [&](size_t from, size_t to, float min, float max) {
        // The pen is a glyph's left edge, so its width is subtracted as well: in a line from 0 to
        // 100, a glyph at 10 that is 20 wide goes to 70.
        for (size_t i = from; i < to; ++i)
            _placed[i].pen.x = min + max - _placed[i].pen.x - _placed[i].glyph->advance * _placed[i].size;
    };
    mirror(first, _placed.size(), left, left + line.width);
    auto runsRight = [&](size_t i) {
        const char32_t code = _placed[i].index < _characters.size() ? _characters[_placed[i].index].code : Dots;
        return (code >= '0' && code <= '9') || (code >= 'A' && code < 0x590 && code != '[' && code != ']');
    };
    // Finds runs of such characters with successive indices. A blank ends a run, so each word is
    // turned back in its own place and the words keep their order from right to left.
    for (size_t i = first; i < _placed.size();) {
        size_t end = i;
        while (end < _placed.size() && runsRight(end) && (end == i || _placed[end].index == _placed[end - 1].index + 1))
            ++end;
        // After the first mirroring the run's last glyph is its leftmost, which gives the two
        // edges. Two glyphs 10 wide at 90 and 80 go to 80 and 90. A single glyph is already right.
        if (end > i + 1)
            mirror(i, end, _placed[end - 1].pen.x, _placed[i].pen.x + _placed[i].glyph->advance * _placed[i].size);
        i = std::max(end, i + 1);
    }
}

}  // namespace engine
