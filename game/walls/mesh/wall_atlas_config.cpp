/*
 * Stores how block walls look and resolves the settings that have fallbacks. Lengths are clamped
 * on reading, and cap regions give way to face regions when there are none. The list of notch
 * profiles that all materials share is filled at most once from the lists of wood and brick, and
 * sharedBreachProfilesInitialized records that this is settled.
 */
#include "game/walls/mesh/wall_atlas_config.h"

#include "engine/base/register.h"

namespace game {

namespace {

constexpr float LongestPiece = 4;
constexpr float CornerInset = 0.75f;
constexpr int CapRow = 3;

// Zero and below must return before the clamp, which would lift them to the shortest piece. With a
// shortest of 0.4, a length of 0.3 gives 0.4 and 6 gives 4.
float LengthOrNone(float length, float shortest) {
    return length <= 0 ? 0 : std::clamp(length, shortest, LongestPiece);
}

}  // namespace

REGISTER(WallAtlasConfig)
void WallAtlasConfig::Describe(Fields<WallAtlasConfig>& fields) {
    FIELDS(wood, brick, metal, woodCap, brickCap, metalCap, seamWidth, seamDepth, seamShade, paddingPixels,
           variantTolerance, woodTint, brickTint, metalTint);
    FIELDS(woodBlockLength, brickBlockLength, metalBlockLength, woodHoleLength, metalHoleLength, cellHeightCourses);
    FIELDS(edgeRoughness, silhouetteBevel, damageBevelMultiplier, damageVertexWhitening, brickCornerChipSize);
    FIELDS(breachProfiles, woodBreachSides, brickBreachSides, metalBreachSides, sharedBreachProfilesInitialized,
           woodBreachProfiles, brickBreachProfiles);
}

vec3 WallAtlasConfig::BlockLengths() const {
    return {LengthOrNone(woodBlockLength, 0.4f), LengthOrNone(brickBlockLength, 0.2f),
            LengthOrNone(metalBlockLength, 0.2f)};
}

vec2 WallAtlasConfig::HoleLengths() const {
    return {LengthOrNone(woodHoleLength, 0.1f), LengthOrNone(metalHoleLength, 0.1f)};
}

const WallBreachSides& WallAtlasConfig::BreachSides(WallMaterial material) const {
    if (material == WallMaterial::Wood) return woodBreachSides;
    return material == WallMaterial::Brick ? brickBreachSides : metalBreachSides;
}

const std::vector<AtlasRegion>& WallAtlasConfig::Regions(WallMaterial material, bool cap) const {
    if (material == WallMaterial::Wood) return cap && !woodCap.empty() ? woodCap : wood;
    if (material == WallMaterial::Brick) return cap && !brickCap.empty() ? brickCap : brick;
    return cap && !metalCap.empty() ? metalCap : metal;
}

const WallAtlasConfig::Profiles& WallAtlasConfig::BreachProfiles() {
    // This call may fill the list, which is why the getter is not const.
    EnsureSharedBreachProfiles();
    return breachProfiles;
}

bool WallAtlasConfig::EnsureSharedBreachProfiles() {
    // The flag decides, not the size of the list, so a list that is emptied later stays empty.
    if (sharedBreachProfilesInitialized) return false;
    // Existing shared profiles are kept as they are, without mixing in those of wood and brick.
    if (breachProfiles.empty()) {
        AddLegacyProfiles(breachProfiles, woodBreachProfiles, true);
        AddLegacyProfiles(breachProfiles, brickBreachProfiles, false);
    }
    sharedBreachProfilesInitialized = true;
    return true;
}

// A material other than wood gets the brick list. Profiles that name no weight have 1, so each
// corner profile there is three times as likely as a chip.
WallAtlasConfig::Profiles WallAtlasConfig::DefaultBreachProfiles(WallMaterial material) {
    if (material == WallMaterial::Wood)
        return {{.name = "Long split", .points = {{0.16f, 0.1f}, {0.36f, 1}, {0.57f, 0.18f}}},
                {.name = "Two splinters", .points = {{0.24f, 0.71f}, {0.48f, 0.21f}, {0.76f, 1}}},
                {.name = "Stepped split", .points = {{0.2f, 0.24f}, {0.59f, 0.38f}, {0.78f, 1}}}};
    return {{.name = "Single chip", .points = {{0.49f, 1}}},
            {.name = "Double chip", .points = {{0.23f, 0.8f}, {0.45f, 0.25f}, {0.72f, 1}}},
            {.name = "Lower corner", .weight = 3, .corner = WallBreachCorner::Lower, .points = {{0.24f, 1}}},
            {.name = "Upper corner", .weight = 3, .corner = WallBreachCorner::Upper, .points = {{0.76f, 1}}}};
}

// Copies the profiles of one material into the shared list. The corner is not copied but becomes
// an inset: Lower sets lowerInset to 0.75 and keeps the profile's upperInset, and Upper does the
// reverse. useForMetal stays at its default, false. The initialisers must keep the order in which
// the struct declares its fields.
void WallAtlasConfig::AddLegacyProfiles(Profiles& target, const Profiles& source, bool wood) {
    for (const WallBreachProfile& profile : source)
        target.push_back({.name = profile.name,
                          .weight = profile.weight,
                          .depthScale = profile.depthScale,
                          .useForWood = wood,
                          .useForBrick = !wood,
                          .lowerInset = profile.corner == WallBreachCorner::Lower ? CornerInset : profile.lowerInset,
                          .upperInset = profile.corner == WallBreachCorner::Upper ? CornerInset : profile.upperInset,
                          .points = profile.points});
}

// Replaces the regions only; tints, lengths and profiles stay. Each cap list gets a single region,
// so the seed makes no difference to caps.
void WallAtlasConfig::ResetToGrid() {
    wood = GridRow(0);
    brick = GridRow(1);
    metal = GridRow(2);
    woodCap = {GridCell(0, CapRow)};
    brickCap = {GridCell(1, CapRow)};
    metalCap = {GridCell(2, CapRow)};
}

std::vector<AtlasRegion> WallAtlasConfig::GridRow(int row) {
    return {GridCell(0, row), GridCell(1, row), GridCell(2, row), GridCell(3, row)};
}

// Rows count from the top but y points up: row 0 starts at y 0.75 and row 3 at 0. The float
// divisors matter, as the integer division column / 4 would give 0 for all four columns.
AtlasRegion WallAtlasConfig::GridCell(int column, int row) { return {column / 4.f, 1 - (row + 1) / 4.f, 0.25f, 0.25f}; }

}  // namespace game
