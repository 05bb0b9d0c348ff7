#pragma once
// The alpha of this texture is the material with which a shape begins. Content describes it as round mounds that flow
// into each other. The material ends at the rim of a mound, where alpha is one half.
#include <string>
#include <vector>

#include "engine/base/fields.h"
#include "engine/render/texture.h"
#include "engine/space/math.h"
#include "game/names.h"

namespace game {

class ShapeMask : public Texture {
    REFLECTED(ShapeMask, Texture)
    static void Describe(Fields<ShapeMask>& fields);

public:
    const std::string& GetName() const { return _name; }
    // The place runs from (0, 0) to (1, 1). The result is blended from the four nearest pixels.
    float SampleAlpha(const vec2& place) const;

private:
    struct Mound {
        vec2 at{0.5f};
        float radius = 0.25f;  // The texture is 1 wide.

        static void Describe(Fields<Mound>& fields);
    };

    void AfterRead();

    std::string _name;  // The shape's save file is named after it.
    std::vector<Mound> _mounds;
};

}  // namespace game
