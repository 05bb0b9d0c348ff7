/*
 * Resolves a colour from hex text or from the shared "colors" asset, and throws one FormatError
 * for whatever neither yields.
 */
#include "engine/content/palette.h"

#include "engine/base/json.h"
#include "engine/base/register.h"
#include "engine/content/content.h"

namespace engine {

REGISTER(Palette)
void Palette::Describe(Fields<Palette>& fields) { fields("colors", &Palette::_colors); }

Color Palette::Find(std::string_view name) {
    // A text with '#' is never looked up, so a palette key that starts with it can't be reached.
    if (name.starts_with('#')) {
        if (const auto color = Color::FromHex(name)) return *color;
    } else if (Content::Contains("colors")) {
        if (const Color* color = Content::Load<Palette>("colors")._colors.Find(name)) return *color;
    }
    throw FormatError("there is no colour " + std::string(name));
}

}  // namespace engine
