#pragma once
// A block that touches a hole gets a notch in that edge. These types describe the notches.
#include <string>
#include <vector>

#include "engine/base/fields.h"
#include "engine/content/asset.h"
#include "engine/space/math.h"
#include "game/names.h"

namespace game {

// A rectangle of the wall's atlas in texture coordinates, y up: x min, y min, width, height.
using AtlasRegion = vec4;
// A region that was picked for a surface: u min, v min, u max, v max.
using AtlasCell = vec4;

enum class WallBreachCorner { None, Lower, Upper };

// The edges of a block that may get a notch.
struct WallBreachSides {
    static void Describe(Fields<WallBreachSides>& fields);

    bool Allows(int edge) const;  // 0 left, 1 top, 2 right, 3 bottom

    bool left = true, right = true, top = true, bottom = true;
};

struct WallBreachProfile {
    static void Describe(Fields<WallBreachProfile>& fields);

    std::string name = "New profile";
    float weight = 1;  // the relative chance; a profile without weight is never used
    float depthScale = 1;
    WallBreachCorner corner = WallBreachCorner::None;  // counts only in the lists of one material
    bool useForWood = true, useForBrick = true, useForMetal = false;
    // The notch also cuts off the corner at the low or the high end of its edge, 0 to 1.
    float lowerInset = 0, upperInset = 0;
    // Up to three points of the outline: x is the position along the notch and y the depth, both 0 to 1.
    std::vector<vec2> points{{0.5f, 1}};
};

// A block preset that refers to a set uses no other profiles.
class WallBreachProfileSet : public Asset {
    REFLECTED(WallBreachProfileSet, Asset)
    static void Describe(Fields<WallBreachProfileSet>& fields);

public:
    std::vector<WallBreachProfile> breachProfiles;
};

}  // namespace game
