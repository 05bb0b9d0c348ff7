#pragma once
// The few colours that the whole game shares: content/colors.json. Content names them wherever it wants a colour
// ("color": "ink"), code asks Palette::Find("ink").
#include <string>
#include <string_view>

#include "engine/base/map.h"
#include "engine/content/asset.h"
#include "engine/space/color.h"

namespace engine {

class Palette : public Asset {
    REFLECTED(Palette, Asset)
    static void Describe(Fields<Palette>& fields);

public:
    // Returns the colour of that name, or the one that "#RRGGBB" states. Throws when there is none.
    static Color Find(std::string_view name);

private:
    Map<std::string, Color> _colors;
};

}  // namespace engine
