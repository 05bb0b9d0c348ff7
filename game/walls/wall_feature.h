#pragma once
#include "engine/base/object.h"
#include "game/names.h"

namespace game {

// This setting decides whether players build walls. The feature is off while the container has no WallFeatureData, and
// the game registers none yet.
class WallFeatureData : public Object {
    REFLECTED(WallFeatureData, Object)
    static void Describe(Fields<WallFeatureData>& fields);

public:
    static bool IsEnabled();

    bool wallEnabled = false;
};

// Whether walls of blocks stand in place of the barricades, and all that goes with them.
struct WallFeature {
    static bool IsEnabled() { return WallFeatureData::IsEnabled(); }
};

}  // namespace game
