/*
 * Decodes, encodes and counts UTF-8 characters; TakeCharacter moves the view past what it has
 * read, so calling it until the text is empty walks through all characters.
 */
#include "engine/base/utf8.h"

#include <algorithm>
#include <cstdint>

namespace engine {

char32_t TakeCharacter(std::string_view& text) {
    const auto first = uint8_t(text[0]);
    text.remove_prefix(1);
    if (first < 0x80) return first;
    const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    if (first < 0xC0 || first >= 0xF8) return ReplacementCharacter;
    // Keeps the data bits of the first byte. For E2 82 AC, more is 2 and the mask 0x0F, which
    // gives 2; the other two bytes turn this into 0x82 and then 0x20AC.
    char32_t character = first & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        // The byte that doesn't fit stays in the text and is read as the start of the next
        // character.
        if (text.empty() || !ContinuesCharacter(text[0])) return ReplacementCharacter;
        character = character << 6 | (uint8_t(text[0]) & 0x3F);
        text.remove_prefix(1);
    }
    return character;
}

void AppendCharacter(std::string& text, char32_t character) {
    if (character < 0x80) {
        text += char(character);
    } else if (character < 0x800) {
        text += char(0xC0 | character >> 6);
        text += char(0x80 | (character & 0x3F));
    } else if (character < 0x10000) {
        text += char(0xE0 | character >> 12);
        text += char(0x80 | (character >> 6 & 0x3F));
        text += char(0x80 | (character & 0x3F));
    } else {
        text += char(0xF0 | character >> 18);
        text += char(0x80 | (character >> 12 & 0x3F));
        text += char(0x80 | (character >> 6 & 0x3F));
        text += char(0x80 | (character & 0x3F));
    }
}

int CountCharacters(std::string_view text) {
    return int(std::ranges::count_if(text, [](char byte) { return !ContinuesCharacter(byte); }));
}

}  // namespace engine
