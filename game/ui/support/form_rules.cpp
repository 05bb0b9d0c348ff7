/*
 * Checks the entries of the support form by Unicode characters instead of bytes. Both rules first
 * decode the UTF-8 text; the e-mail rule then splits it at the first @ and tests the two sides,
 * the domain more strictly than the mailbox.
 */
#include "game/ui/support/form_rules.h"

#include <algorithm>
#include <clocale>
#include <cwctype>
#include <string>

#include "engine/base/utf8.h"

namespace game {

static std::u32string Decode(std::string_view text) {
    // TakeCharacter also shortens the view from the front, which is what ends the loop.
    std::u32string characters;
    while (!text.empty()) characters += engine::TakeCharacter(text);
    return characters;
}

static bool IsWordCharacterOrHyphen(char32_t character) {
    constexpr std::u32string_view Punctuation = U"-_\u203F\u2040\u2054\uFE33\uFE34\uFE4D\uFE4E\uFE4F\uFF3F";
    // This locale knows the letters and digits of all scripts, whatever the language of the device.
    static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    // Connector punctuation and the hyphen are neither letters nor digits, so iswalnum would
    // refuse them.
    if (Punctuation.find(character) != Punctuation.npos) return true;
    // If the system lacks that locale, the program's current one decides.
    return unicode ? iswalnum_l(character, unicode) : std::iswalnum(character);
}

bool MatchesEmailPattern(std::string_view text) {
    constexpr size_t ShortestEnding = 2, LongestEnding = 4;
    const auto isDotted = [](std::u32string_view part) {
        return !part.empty() && std::ranges::all_of(part, [](char32_t character) {
            return character == '.' || IsWordCharacterOrHyphen(character);
        });
    };

    const std::u32string address = Decode(text);
    const size_t at = address.find('@');
    if (at == address.npos) return false;
    const std::u32string mailbox = address.substr(0, at), domain = address.substr(at + 1);
    // A second @ is no word character, so it fails here as part of the domain. Empty sides fail
    // too.
    if (!isDotted(mailbox) || !isDotted(domain)) return false;

    const size_t lastDot = domain.rfind('.');
    // A dot at the start or two in a row would leave an empty name between dots, which the pattern
    // forbids. The mailbox has no such limit.
    if (lastDot == domain.npos || domain.starts_with('.') || domain.find(U"..") != domain.npos) return false;
    // For "b.co.uk" the size is 7 and the last dot is at 4, so the ending has 7 - 4 - 1 = 2
    // characters. A domain that ends in a dot gives 0 and is refused.
    const size_t ending = domain.size() - lastDot - 1;
    return ending >= ShortestEnding && ending <= LongestEnding;
}

bool IsFilledIn(std::string_view text) {
    constexpr std::u32string_view WhiteSpace =
        U" \t\n\v\f\r\u0085\u00A0\u1680\u2000\u2001\u2002\u2003\u2004\u2005\u2006\u2007\u2008\u2009\u200A"
        U"\u2028\u2029\u202F\u205F\u3000";
    return Decode(text).find_first_not_of(WhiteSpace) != std::u32string::npos;
}

}  // namespace game
