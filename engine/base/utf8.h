#pragma once
// All texts of the game are UTF-8. These functions read and write their characters.
#include <string>
#include <string_view>

namespace engine {

// Stands for a character that is broken.
constexpr char32_t ReplacementCharacter = 0xFFFD;

// Whether this byte belongs to the same character as the byte before it.
constexpr bool ContinuesCharacter(char byte) { return (byte & 0xC0) == 0x80; }

// Removes the first character of a text and returns it. The text must not be empty.
char32_t TakeCharacter(std::string_view& text);
void AppendCharacter(std::string& text, char32_t character);
int CountCharacters(std::string_view text);

}  // namespace engine
