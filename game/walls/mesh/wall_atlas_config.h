#pragma once
// How block walls look: where each material lies in the atlas, its tint, and the sizes of seams, bevels and notches.
#include <vector>

#include "engine/space/color.h"
#include "game/wall_meta/wall_materials.h"
#include "game/walls/mesh/wall_breach_profile.h"

namespace game {

class WallAtlasConfig : public Asset {
    REFLECTED(WallAtlasConfig, Asset)
    static void Describe(Fields<WallAtlasConfig>& fields);

public:
    using Profiles = std::vector<WallBreachProfile>;

    static constexpr float MaxEdgeRoughness = 0.08f;

    // A length of 0 leaves the choice to the wall.
    vec3 BlockLengths() const;  // wood, brick, metal
    vec2 HoleLengths() const;   // wood, metal

    const WallBreachSides& BreachSides(WallMaterial material) const;
    // A material without cap regions uses those of its faces.
    const std::vector<AtlasRegion>& Regions(WallMaterial material, bool cap) const;

    // Returns the list that all materials share. An empty one is first filled from the lists of wood and brick.
    const Profiles& BreachProfiles();
    bool EnsureSharedBreachProfiles();  // returns whether it built the list
    static Profiles DefaultBreachProfiles(WallMaterial material);
    static void AddLegacyProfiles(Profiles& target, const Profiles& source, bool wood);

    // The grid has 4 x 4 cells: a row for each material, from the top, and then the row of caps.
    void ResetToGrid();
    static std::vector<AtlasRegion> GridRow(int row);
    static AtlasRegion GridCell(int column, int row);

    std::vector<AtlasRegion> wood, brick, metal;
    std::vector<AtlasRegion> woodCap, brickCap, metalCap;  // the ends and sides of pieces
    float seamWidth = 0.018f;
    float seamDepth = 0.008f;  // 0 leaves the seams out
    float seamShade = 0.1f;    // darkens bevels that turn away from the face
    float paddingPixels = 1;
    float variantTolerance = 0.1f;  // by this ratio a region's aspect may be worse than the best one
    Color woodTint{1, 1, 1, 1};
    Color brickTint{0.98039216f, 0.96862745f, 0.95686275f, 1};
    Color metalTint{0.43137255f, 0.47843137f, 0.5254902f, 1};
    float woodBlockLength = 0, brickBlockLength = 0, metalBlockLength = 0;
    float woodHoleLength = 0, metalHoleLength = 0;  // of the cells into which a piece breaks
    int cellHeightCourses = 2;
    float edgeRoughness = 0.045f;    // shifts the ends of blocks near the edge of a column
    float silhouetteBevel = 0.025f;  // for blocks whose preset has no bevel
    float damageBevelMultiplier = 2;
    float damageVertexWhitening = 1;
    float brickCornerChipSize = 0.045f;
    Profiles breachProfiles;
    WallBreachSides woodBreachSides, brickBreachSides, metalBreachSides;
    bool sharedBreachProfilesInitialized = false;
    Profiles woodBreachProfiles = DefaultBreachProfiles(WallMaterial::Wood);
    Profiles brickBreachProfiles = DefaultBreachProfiles(WallMaterial::Brick);
};

}  // namespace game
