#pragma once
// One kind of block: how its pieces are laid, how they look, and what they stand. Lengths are in metres.
#include <vector>

#include "engine/content/asset.h"
#include "engine/space/color.h"
#include "game/wall_meta/wall_materials.h"
#include "game/walls/mesh/wall_breach_profile.h"

namespace game {

// How the joints of the courses lie. Inherit means Varied for wood, Staggered for brick and Aligned for metal.
enum class WallRowPattern : int32_t { Inherit, Aligned, Staggered, Varied };

class WallBlockPreset : public Asset {
    REFLECTED(WallBlockPreset, Asset)
    static void Describe(Fields<WallBlockPreset>& fields);

public:
    WallMaterial material = WallMaterial::Wood;

    // ---- how it is laid
    float blockLength = -1;               // the pitch of the pieces; negative: the atlas's, 0: the material's default
    float cellSize = -1;                  // the length of the blocks that a piece is cut into; negative: the atlas's
    int32_t horizontalSubdivisions = -1;  // at most so many cuts, into about square blocks; negative: by the cell size
    WallRowPattern rowPattern = WallRowPattern::Inherit;
    float minimumPieceLength = -1;  // A shorter piece merges into its neighbour; negative: the material's default.
    float horizontalOffset = 0;     // of the joints
    float alternateOffset = 0.5f;   // of every other staggered course, in pitches
    float lengthVariation = -1;     // of varied pieces, as a share of the pitch; negative: the usual plank lengths
    float horizontalGap = 0;        // between two pieces
    float endOffsetVariation = 0;   // how far a joint may stray
    int32_t courseSpan = 0;         // When it is positive, a piece is so many courses high.
    bool fillColumnWidth = false;   // One piece spans the whole column.
    float heightScale = 1;          // the share of its courses that a piece fills
    float verticalOffset = 0;
    float thickness = 0;  // 0: the depth of the layout
    float depthOffset = 0;
    float depthVariation = 0;

    // ---- how it looks
    float bevel = -1;  // negative: the atlas's
    bool overrideTint = false;
    Color tint;
    std::vector<AtlasRegion> faceRegions, endRegions;  // empty: the atlas's
    float endVariantTolerance = -1;                    // negative: the atlas's
    Ref<WallBreachProfileSet> breachProfileSet;
    bool overrideBreach = false;
    WallBreachSides breachSides;
    std::vector<WallBreachProfile> breachProfiles;

    // ---- what it stands
    float hitPoints = 1;
    float neighbourDamage = 0;  // the share of a hit that goes to touching blocks of the same material
    float rifleMultiplier = 1, shotgunMultiplier = 1, rocketMultiplier = 1;
    float botBlindLuckCap = 0;  // of an opponent who shoots at a player behind this block, 0 to 100

    WallPartStats ToStats() const;
    float LegacyCellSize() const { return cellSize; }
};

}  // namespace game
