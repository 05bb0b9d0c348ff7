/*
 * Shapes the chips that broken neighbours leave in a block's edges, and the corners that bricks
 * lose. PrepareBreachChips comes first: it marks the edges that border on a hole and, where the
 * settings allow, places a chip in the longest open run of each. FitBreachChip then squeezes a
 * chip into the room of an actual face and changes the stored chip, which later fits, Inset and
 * BreachDamageMask read. Positions along an edge are fractions of it, while depths and corner cuts
 * are in metres. BrickChipCorner uses none of the stored chips.
 */
#include "game/walls/mesh/breach_chips.h"

#include "game/wall_meta/wall_tuning.h"
#include "game/walls/blocks/wall_block_preset.h"
#include "game/walls/mesh/wall_atlas_config.h"

namespace game {

using namespace BlockEdge;

namespace {

constexpr float WoodChipSize = 0.065f, MetalChipSize = 0.055f, LargestCornerChip = 0.12f;
constexpr float ShortestChip = 0.008f, ShortestFittedChip = 0.003f;  // in metres
constexpr float PointSpacing = 0.035f;                               // as a fraction of the chip
// Decides whether a run reaches the end of the usable edge, and whether a corner chip is too small
// to keep.
constexpr float TouchTolerance = 1e-4f;
// The salts separate the random choices of a block's edges and of its two faces, which all start
// from one VisualSeed.
constexpr int32_t EdgeSalt = 37, FrontSalt = 89, BackSalt = 127;

// The sizes of a block as one of its edges sees them, in metres.
struct EdgeSizes {
    float Length;
    float Breadth;    // across the edge
    float ChipSize;   // the usual size of a chip in this material
    bool IsPlankEnd;  // The end of a plank splits along its grain, over most of its height.
};

// Returns the fraction of the edge that a chip takes, given the fraction that borders on the hole.
float ChipWidth(const EdgeSizes& edge, float room) {
    constexpr float ShareOfRoom = 0.9f, WidestSplit = 0.84f, WidestInChipSizes = 3.2f;
    // For example, a chip size of 0.065 on an edge of 0.4 allows 0.52 of the edge, but a room of
    // 0.5 limits that to 0.45. As a chip never fills its room, there is slack left to shift it.
    return std::min(ShareOfRoom * room,
                    edge.IsPlankEnd ? WidestSplit : WidestInChipSizes * edge.ChipSize / edge.Length);
}

// Returns the depth of a chip's deepest point, in metres. The chance runs from 0 to 1.
float ChipDepth(const EdgeSizes& edge, float width, float chance, float depthScale) {
    constexpr float ShortestSplit = 0.12f, SplitSpread = 0.1f;  // as parts of the breadth
    constexpr float ShareOfChipSize = 0.95f, ShareOfBreadth = 0.23f, ShareOfWidth = 0.38f;
    constexpr float DeepestShareOfBreadth = 0.28f;
    const float depth = edge.IsPlankEnd ? edge.Breadth * (ShortestSplit + SplitSpread * chance)
                                        : std::min({ShareOfChipSize * edge.ChipSize, ShareOfBreadth * edge.Breadth,
                                                    ShareOfWidth * edge.Length * width});
    // The scale applies before the cap. A plank end with breadth 0.2 and chance 0.5 gets 0.034; a
    // scale of 2 makes that 0.068, which the cap cuts to 0.056.
    return std::min(DeepestShareOfBreadth * edge.Breadth, depth * std::clamp(depthScale, 0.1f, 2.f));
}

// Returns the cut that a profile with an inset of 1 forces on a corner, in metres.
float FullCornerCut(const EdgeSizes& edge, float depthScale) {
    constexpr float ShareOfShorterSide = 0.32f;
    return ShareOfShorterSide * std::min(edge.Breadth, edge.Length) * std::clamp(depthScale, 0.1f, 1.25f);
}

// Returns the fraction of the edge that stays whole beside each corner.
float CornerMargin(const EdgeSizes& edge) {
    constexpr float ShareOfChipSize = 0.75f, ShareOfLength = 0.12f;
    // The smaller length is chosen in metres and then turned into a fraction. A chip size of 0.055
    // on an edge of 0.3 gives 0.036, which is 0.12 of the edge.
    return std::min(ShareOfChipSize * edge.ChipSize, ShareOfLength * edge.Length) / edge.Length;
}

// Spreads the profile's points between the chip's start and end, in rising order.
void ShapeInterior(BreachChip& chip, const WallBreachProfile& profile, float depth, bool mirror) {
    const int count = static_cast<int>(std::min(profile.points.size(), chip.Interior.size()));
    float along = 0;
    for (int k = 0; k < count; ++k) {
        // A mirrored profile is read from its back with x turned round, so its points still come
        // in rising order.
        const vec2 point = profile.points[mirror ? count - 1 - k : k];
        const float x = mirror ? 1 - point.x : point.x;
        // A point too close to the previous one moves on by the spacing; any other is held back
        // far enough to leave room for those that follow. Points at 0.5, 0.51 and 0.9 end up at
        // 0.5, 0.535 and 0.9. Inset relies on this order.
        along = x < along + PointSpacing ? along + PointSpacing : std::min(x, 1 - (count - k) * PointSpacing);
        chip.Interior[k] = {chip.Start.x + (chip.End.x - chip.Start.x) * along, depth * Clamp01(point.y)};
    }
    chip.InteriorCount = count;
}

// Corners count from the lower left through upper left and upper right to the lower right. A zero
// counts as right or top, as in the mate check of BrickChipCorner.
int CornerToward(const vec2& direction) {
    if (direction.x < 0) return direction.y < 0 ? 0 : 1;
    return direction.y < 0 ? 3 : 2;
}

}  // namespace

// Interpolates between the two points around the fraction, and gives 0 outside the chip. Between
// (0.4, 0.02) and (0.5, 0.04), the fraction 0.45 gives 0.03.
float BreachChip::Inset(float fraction) const {
    if (!Active() || fraction <= Start.x || fraction >= End.x) return 0;
    for (int k = 1; k < PointCount(); ++k) {
        const vec2 from = Point(k - 1), to = Point(k);
        if (to.x >= fraction) return Lerp(from.y, to.y, InverseLerp(from.x, to.x, fraction));
    }
    return 0;
}

// Without interior points this is 0, so a dropped chip takes no depth in the checks that use it.
float BreachChip::Deepest() const {
    float deepest = 0;
    for (int k = 0; k < InteriorCount; ++k) deepest = std::max(deepest, Interior[k].y);
    return deepest;
}

bool BreachChips::PrepareBreachChips(int32_t index, const CornerCuts& cuts) {
    // Clears what the previous block left, since edges without a new chip are not written below.
    _chips = {};
    _breachDamageEdges = 0;
    for (const int edge : All)
        for (const BlockJoint& joint : _outlines.Joints(index, edge))
            if (_wall.IsBroken(joint.Contact)) _breachDamageEdges |= Bit(edge);

    const WallBlock& block = _wall.Blocks()[index];
    const float size = block.Material == WallMaterial::Brick  ? _config.brickCornerChipSize
                       : block.Material == WallMaterial::Wood ? WoodChipSize
                                                              : MetalChipSize;
    // Returning here keeps the marked edges, so BreachDamageMask still works for a block that gets
    // no chips.
    if (!TouchesHole() || size <= Tolerance) return false;

    // A shared profile set alone doesn't change the allowed sides; only overrideBreach does.
    const WallBreachSides& sides =
        block.Preset && block.Preset->overrideBreach ? block.Preset->breachSides : _config.BreachSides(block.Material);
    for (const int edge : All)
        if (_breachDamageEdges & Bit(edge) && sides.Allows(edge))
            _chips[edge] = FindBreachChip(index, edge, cuts, size);
    return IsAnyActive();
}

BreachChip BreachChips::FindBreachChip(int32_t index, int edge, const CornerCuts& cuts, float size) {
    const WallBlock& block = _wall.Blocks()[index];
    // The upright edges of a wooden block are its plank ends.
    const EdgeSizes sizes{block.Size[AxisAlong(edge)], block.Size[AxisAcross(edge)], size,
                          !IsHorizontal(edge) && block.Material == WallMaterial::Wood};
    const EdgeSpan range = _outlines.JointRange(index, edge), limits = SideLimits(cuts, edge, sizes.Length);
    const float margin = CornerMargin(sizes);
    // The part of the edge, in drawn positions, that lies beyond the corner cuts and margins. The
    // joints use drawn positions as well, so the two can be compared.
    const EdgeSpan usable{range.At(limits.Low + margin), range.At(limits.High - margin)};
    const EdgeSpan room = FindLongestBrokenRun(index, edge, usable);

    const float roomFraction = room.Length() / range.Length();
    const float width = ChipWidth(sizes, roomFraction);
    // An empty room gives a width of 0 and ends here too.
    if (sizes.Length * width < ShortestChip) return {};

    // The seed drops the sign bit so that the shift in PickBreachProfile works on a non-negative
    // number.
    const int32_t hash = WallHash::Mix(WallHash::Plus(block.VisualSeed, EdgeSalt * edge)), seed = hash & 0x7FFFFFFF;
    // An end is touched when the open run goes on right up to the limit of the usable part, so the
    // hole reaches that corner.
    const Ends touched{std::abs(room.Low - usable.Low) < TouchTolerance,
                       std::abs(room.High - usable.High) < TouchTolerance};
    const Ends ends = EndsThatMayBeCut(block, edge, touched);
    // The first try respects corners that a mate holds. If nothing fits, a block that isn't split
    // may take a profile made for the touched ends, but the cuts below still go by the stricter
    // ends, so the mate's corner stays whole.
    const WallBreachProfile* profile = PickBreachProfile(block, seed, ends);
    if (!profile && !BlockOutlines::IsSplitPiece(block) && ends != touched)
        profile = PickBreachProfile(block, seed, touched);
    if (!profile) return {};

    constexpr float LeastSlackBefore = 0.22f, SlackSpread = 0.56f;  // The chip keeps away from both ends of its room.
    const float chance = UnitSeed(hash);
    const float lowerInset = Clamp01(profile->lowerInset), upperInset = Clamp01(profile->upperInset);
    const float cornerCut = FullCornerCut(sizes, profile->depthScale);

    BreachChip chip;
    // Between 0.22 and 0.78 of the slack lies before the chip. A room of 0.5, a width of 0.3 and a
    // chance of 0.5 put it 0.1 after the room's start.
    chip.Start.x = range.FractionOf(room.Low) + (roomFraction - width) * (LeastSlackBefore + SlackSpread * chance);
    chip.End.x = chip.Start.x + width;
    // Only plank ends without insets are mirrored, about half of them by the lowest bit. An inset
    // belongs to one corner, and mirroring would turn the shape away from it.
    ShapeInterior(chip, *profile, ChipDepth(sizes, width, chance, profile->depthScale),
                  sizes.IsPlankEnd && lowerInset == 0 && upperInset == 0 && (hash & 1));
    chip.LowerCut = ends.Lower ? cornerCut * lowerInset : 0;
    chip.UpperCut = ends.Upper ? cornerCut * upperInset : 0;
    return chip;
}

// Cuts the edge at each point where a neighbour starts or ends. Between two such points nothing
// changes, so testing the middle of each piece is enough, and adjoining open pieces merge into one
// run.
EdgeSpan BreachChips::FindLongestBrokenRun(int32_t index, int edge, const EdgeSpan& usable) {
    const std::span<const BlockJoint> joints = _outlines.Joints(index, edge);
    // This is the shared result that the next call overwrites. Only its breaks are extended here,
    // with the ends of the broken joints, and they must be sorted again before the sweep.
    JointCovers& covers = _outlines.CollectJointCovers(index, edge, 1, false);
    for (const auto& [contact, span] : joints)
        if (_wall.IsBroken(contact)) covers.Breaks.insert(covers.Breaks.end(), {span.Low, span.High});
    std::ranges::sort(covers.Breaks);

    // Open means touching a broken block with no intact cover. A stretch with no neighbour at all
    // is not open.
    const auto isOpen = [&](float position) {
        return !covers.HasJointCover(position) && std::ranges::any_of(joints, [&](const BlockJoint& joint) {
            return _wall.IsBroken(joint.Contact) && joint.Span.Contains(position);
        });
    };
    EdgeSpan longest, run;
    bool isInRun = false;
    for (size_t i = 1; i < covers.Breaks.size(); ++i) {
        const EdgeSpan piece = usable.CutTo({covers.Breaks[i - 1], covers.Breaks[i]});
        // Skips repeated breaks and pieces outside the usable part without ending the current run.
        if (piece.Length() <= Tolerance) continue;
        // Here isInRun still tells about the previous piece. With breaks at 0, 0.2, 0.5 and 0.6
        // and only the last piece covered, the run grows from 0 to 0.2 and then to 0.5. Of equally
        // long runs the first one wins.
        run = {isInRun ? run.Low : piece.Low, piece.High};
        isInRun = isOpen(piece.At(0.5f));
        if (isInRun && run.Length() > longest.Length()) longest = run;
    }
    return longest;
}

// A corner stays where a mate continues the block's surface.
BreachChips::Ends BreachChips::EndsThatMayBeCut(const WallBlock& block, int edge, Ends touched) const {
    if (BlockOutlines::IsSplitPiece(block)) {
        // The edge that meets this one at its low end; its opposite meets the high end.
        const int lowEdge = IsHorizontal(edge) ? Left : Bottom;
        return {touched.Lower && _outlines.MateOn(block, lowEdge) == NoBlock,
                touched.Upper && _outlines.MateOn(block, Opposite(lowEdge)) == NoBlock};
    }
    if (IsHorizontal(edge) || !_wall.HasIntact(block.MetalPlateMate)) return touched;
    // The plate mate guards just one end of an upright edge: with a mate in a lower course, only
    // the upper corner may be cut.
    const bool mateIsBelow = _wall.Blocks()[block.MetalPlateMate].Course < block.Course;
    return {touched.Lower && !mateIsBelow, touched.Upper && mateIsBelow};
}

const WallBreachProfile* BreachChips::PickBreachProfile(const WallBlock& block, int32_t seed, Ends ends) {
    const WallBlockPreset* preset = block.Preset;
    const bool custom = preset && (preset->breachProfileSet || preset->overrideBreach);
    // A shared set goes before the preset's own profiles, and those go before the general ones.
    const std::vector<WallBreachProfile>& profiles = !custom ? _config.BreachProfiles()
                                                     : preset->breachProfileSet
                                                         ? preset->breachProfileSet->breachProfiles
                                                         : preset->breachProfiles;
    float total = 0;
    for (const WallBreachProfile& profile : profiles)
        if (MatchesBreachProfile(profile, block.Material, ends, custom)) total += profile.weight;

    // Picks by weight, from a share that stays below 1. With weights 1 and 3 a share of 0.5 gives
    // 2; the first leaves 1, the second -1, so the second is taken. Both loops must filter alike,
    // or the total wouldn't match.
    float rest = static_cast<float>((seed >> 10) & 0xFFFF) / 65536 * total;
    for (const WallBreachProfile& profile : profiles) {
        if (!MatchesBreachProfile(profile, block.Material, ends, custom)) continue;
        rest -= profile.weight;
        if (rest < 0) return &profile;
    }
    return nullptr;
}

bool BreachChips::MatchesBreachProfile(const WallBreachProfile& profile, WallMaterial material, Ends ends,
                                       bool custom) {
    const bool servesMaterial = material == WallMaterial::Wood    ? profile.useForWood
                                : material == WallMaterial::Brick ? profile.useForBrick
                                                                  : profile.useForMetal;
    // Written so that a weight that is not a number fails as well. Profiles from a preset serve
    // every material.
    if (!(profile.weight > 0) || profile.points.empty() || !(custom || servesMaterial)) return false;
    // A profile with both insets needs just one of the two ends, one with a single inset needs
    // that end, and one without insets fits anywhere.
    if (profile.lowerInset > 0) return ends.Lower || (ends.Upper && profile.upperInset > 0);
    return profile.upperInset <= 0 || ends.Upper;
}

// Changes the stored chip, and for a horizontal edge reads the chips of the upright edges as they
// are at that moment. Fitting the edges in another order can therefore give another result.
void BreachChips::FitBreachChip(int edge, const vec2& size, const CornerCuts& cuts, const FaceRoom& face) {
    constexpr float Clearance = 0.001f;          // as a fraction of the edge
    constexpr float DeepestShareOfFace = 0.42f;  // Two opposite chips never meet.
    BreachChip& chip = _chips[edge];
    if (!chip.Active()) return;

    // The metres to keep free at a corner: the largest of its cut, a side chip in the way and the
    // corner chips of both faces. Both faces count because the edge's chip is shared by them.
    const auto reserve = [&](int corner) {
        float reserved =
            std::max(face.Cuts[corner], IsHorizontal(edge) ? DepthOfSideChipInTheWay(corner, size, face) : 0);
        // An upright edge keeps the width of a corner's chip clear too, and its height when that is larger.
        for (const CornerChip& lost : {face.Front, face.Back})
            reserved = std::max({reserved, lost.Reach(corner, Top), lost.Reach(corner, edge)});
        return reserved;
    };
    const float length = size[AxisAlong(edge)];
    // Face bounds are metres from the block's middle, so dividing by the length and adding 0.5
    // gives fractions. With length 0.4, a lower bound of -0.19 and 0.03 reserved, the room starts
    // at 0.1.
    const EdgeSpan flat{(face.Bounds.min[AxisAlong(edge)] + reserve(LowCorner(edge))) / length + 0.5f,
                        (face.Bounds.max[AxisAlong(edge)] - reserve(HighCorner(edge))) / length + 0.5f};
    const EdgeSpan room = flat.CutTo(SideLimits(cuts, edge, length)), before{chip.Start.x, chip.End.x};
    const EdgeSpan fitted = before.CutTo({room.Low + Clearance, room.High - Clearance});
    if (fitted.Length() * length < ShortestFittedChip) {
        chip.InteriorCount = 0;
        return;
    }

    // Each chip may take 0.42 of the face, so two opposite ones leave at least 0.16 between them.
    const float depthLimit = DeepestShareOfFace * face.Bounds.GetSize()[AxisAcross(edge)], deepest = chip.Deepest();
    // All depths shrink by the same factor, which keeps the profile's shape. A chip 0.06 deep with
    // a limit of 0.042 is scaled by 0.7.
    const float flattening = deepest > depthLimit ? depthLimit / deepest : 1;
    for (vec2& point : std::span(chip.Interior).first(chip.InteriorCount))
        point = {fitted.At(before.FractionOf(point.x)), point.y * flattening};
    // The ends move last, though the points above use the copy in `before` and keep their relative
    // places between the new ends.
    chip.Start.x = fitted.Low;
    chip.End.x = fitted.High;
}

// Two chips that crossed each other near a corner would leave a gap in the face, so the upper or lower one gives way.
float BreachChips::DepthOfSideChipInTheWay(int corner, const vec2& size, const FaceRoom& face) const {
    // If the chip in the top or bottom edge is deeper than the height left beside the side chip,
    // they would cross, and it must start beyond the side chip's depth. With height 0.2, a face
    // top at 0.1 and a side chip ending at 0.9, that height is 0.02.
    const BreachChip& side = _chips[IsRightCorner(corner) ? Right : Left];
    const bool isTop = IsTopCorner(corner);
    const float clearance =
        isTop ? face.Bounds.max.y - (side.End.x - 0.5f) * size.y : (side.Start.x - 0.5f) * size.y - face.Bounds.min.y;
    return clearance < _chips[isTop ? Top : Bottom].Deepest() ? side.Deepest() : 0;
}

float BreachChips::BreachDamageMask(const vec2& point, const vec2& size, const Rect& face) const {
    constexpr float Reach = 0.18f;  // as a part of the block
    // Indexed by edge, so the order left, top, right, bottom must match the edge constants.
    const vec4 distances{point.x - face.min.x, face.max.y - point.y, face.max.x - point.x, point.y - face.min.y};
    float damage = 0;
    for (const int edge : All) {
        if (!(_breachDamageEdges & Bit(edge))) continue;
        // Measured from the chip's deepest point, so everything within that depth gets the full 1.
        // On a block 0.2 across, the mask fades over 0.036 and is 0.5 halfway.
        const float distance = distances[edge] - _chips[edge].Deepest();
        damage = std::max(damage, Clamp01(1 - distance / (Reach * size[AxisAcross(edge)])));
    }
    return damage;
}

// A hit knocks off the corner that it is nearest to. One face in five has lost a smaller corner even before that.
CornerChip BreachChips::BrickChipCorner(const WallBlock& block, const Rect& face, float faceSign) const {
    const float baseSize = std::clamp(_config.brickCornerChipSize, 0.f, LargestCornerChip);
    if (block.Material != WallMaterial::Brick || baseSize <= Tolerance) return {};

    // Each face has its own hash, so front and back lose different corners.
    const int32_t hash = WallHash::Hash(WallHash::Plus(block.VisualSeed, faceSign > 0 ? FrontSalt : BackSalt));
    const ScopeScar& scar = faceSign > 0 ? block.FrontScar : block.BackScar;
    const float damage = block.DamageFraction();
    const bool showsDamage = WallTuning::GetDamageStage(WallMaterial::Brick, damage) > 0;
    const bool isHitFace = showsDamage && block.ChipFace == faceSign, isScarred = scar.Radius > 0;
    // Damage with a ChipFace of 0 belongs to neither face, and so forces a chip on both.
    const bool isForced = isHitFace || isScarred || (showsDamage && block.ChipFace == 0);
    if (!isForced && hash % 5 != 0) return {};

    // The corner of the hit comes first, then the direction of the scar from the middle, and last
    // a random corner from two bits of the hash.
    const vec2 toward = isHitFace   ? block.ChipCorner
                        : isScarred ? scar.Point - vec2(block.Center)
                                    : vec2(hash & 1 ? 1 : -1, hash & 2 ? 1 : -1);
    // A chip beside a mate would leave the mate's end open.
    if (_wall.JoinedSideMate(block, toward.x >= 0) != NoBlock ||
        _outlines.JoinedVerticalMate(block, toward.y >= 0) != NoBlock)
        return {};

    constexpr vec2 SmallestShape(0.85f, 0.7f);
    constexpr float ShapeSpread = 0.35f, LargestShareOfFace = 0.38f;
    constexpr float OldChipScale = 0.85f, HitChipScale = 1.05f, GrowthByDamage = 0.6f;
    const vec2 shape = SmallestShape + ShapeSpread * vec2(hash & 255, (hash >> 8) & 255) / 255.f;
    // Damage enlarges only a forced chip. With a base of 0.04, a shape of 1 and damage 0.5, the
    // scale of 1.35 gives 0.054, unless 0.38 of the face is less.
    const float scale = isForced ? HitChipScale + GrowthByDamage * damage : OldChipScale;
    const vec2 size = glm::min(shape * baseSize * scale, LargestShareOfFace * face.GetSize());
    // This also catches a face that has no width or height left.
    if (size.x < TouchTolerance || size.y < TouchTolerance) return {};
    return {CornerToward(toward), size};
}

}  // namespace game
