/*
 * Takes sensitive pieces out of a text by replacing plain substrings. Masked first turns escaped
 * JSON letters into plain ones, so that one search finds a secret in either spelling.
 */
#include "game/devtools/report/masking.h"

#include <cstdlib>

#include "engine/base/json.h"
#include "engine/base/strings.h"
#include "game/names.h"

namespace game {

namespace {

// Goes from left to right and never searches a replacement again. An empty piece, such as a blank
// secret, leaves the text unchanged.
std::string Replaced(std::string_view text, std::string_view piece, std::string_view replacement) {
    std::string result;
    for (size_t place; !piece.empty() && (place = text.find(piece)) != text.npos;) {
        result.append(text.substr(0, place)).append(replacement);
        text.remove_prefix(place + piece.size());
    }
    return result.append(text);
}

// Many servers write each letter outside ASCII as "\u0410", which would hide a name from the search.
std::string WithPlainLetters(std::string text) {
    try {
        return text.find("\\u") == text.npos ? text : ToText(ParseJson(text));
    } catch (const FormatError&) {
        return text;
    }
}

}  // namespace

std::string Masked(std::string text, const std::vector<std::string>& secrets) {
    constexpr std::string_view Mask = "***";
    text = WithPlainLetters(std::move(text));
    for (const std::string& secret : secrets) {
        const std::string plain(Trim(secret)), quoted = ToText(Json(plain));
        text = Replaced(text, plain, Mask);
        // The quotes around the JSON form are cut off: a secret a"b is also searched for as a\"b.
        text = Replaced(text, quoted.substr(1, quoted.size() - 2), Mask);
    }
    return text;
}

std::string WithoutHomeFolder(std::string_view text) {
    const char* const setting = std::getenv("HOME");
    std::string home = setting ? setting : "";
    while (home.ends_with('/')) home.pop_back();
    // The slash keeps /home/u1 from matching inside /home/u12/x, while /home/u1/x becomes ~/x.
    return home.empty() ? std::string(text) : Replaced(text, home + '/', "~/");
}

}  // namespace game
