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
constexpr float TouchTolerance = 1e-4f;
constexpr int32_t FrontSalt = 89, BackSalt = 127;

// Spreads the profile's points between the chip's start and end, in rising order.
void ShapeInterior(BreachChip& chip, const WallBreachProfile& profile, float depth, bool mirror) {
    const int count = static_cast<int>(std::min(profile.points.size(), chip.Interior.size()));
    float along = 0;
    for (int k = 0; k < count; ++k) {
        const vec2 point = profile.points[mirror ? count - 1 - k : k];
        const float x = mirror ? 1 - point.x : point.x;
        along = x < along + PointSpacing ? along + PointSpacing : std::min(x, 1 - (count - k) * PointSpacing);
        chip.Interior[k] = {chip.Start.x + (chip.End.x - chip.Start.x) * along, depth * Clamp01(point.y)};
    }
    chip.InteriorCount = count;
}

int CornerToward(const vec2& direction) {
    if (direction.x < 0) return direction.y < 0 ? 0 : 1;
    return direction.y < 0 ? 3 : 2;
}

}  // namespace

float BreachChip::Inset(float fraction) const {
    if (!Active() || fraction <= Start.x || fraction >= End.x) return 0;
    for (int k = 1; k < PointCount(); ++k) {
        const vec2 from = Point(k - 1), to = Point(k);
        if (to.x >= fraction) return Lerp(from.y, to.y, InverseLerp(from.x, to.x, fraction));
    }
    return 0;
}

float BreachChip::Deepest() const {
    float deepest = 0;
    for (int k = 0; k < InteriorCount; ++k) deepest = std::max(deepest, Interior[k].y);
    return deepest;
}

bool BreachChips::PrepareBreachChips(int32_t index, const CornerCuts& cuts) {
    _chips = {};
    _breachDamageEdges = 0;
    for (const int edge : All)
        for (const BlockJoint& joint : _outlines.Joints(index, edge))
            if (_wall.IsBroken(joint.Contact)) _breachDamageEdges |= Bit(edge);

    const WallBlock& block = _wall.Blocks()[index];
    const float size = block.Material == WallMaterial::Brick  ? _config.brickCornerChipSize
                       : block.Material == WallMaterial::Wood ? WoodChipSize
                                                              : MetalChipSize;
    if (!TouchesHole() || size <= Tolerance) return false;

    const WallBreachSides& sides =
        block.Preset && block.Preset->overrideBreach ? block.Preset->breachSides : _config.BreachSides(block.Material);
    for (const int edge : All)
        if (_breachDamageEdges & Bit(edge) && sides.Allows(edge))
            _chips[edge] = FindBreachChip(index, edge, cuts, size);
    return IsAnyActive();
}

BreachChip BreachChips::FindBreachChip(int32_t index, int edge, const CornerCuts& cuts, float size) {
    const WallBlock& block = _wall.Blocks()[index];
    const float length = block.Size[AxisAlong(edge)], breadth = block.Size[AxisAcross(edge)];
    const EdgeSpan range = _outlines.JointRange(index, edge), limits = SideLimits(cuts, edge, length);
    const float margin = std::min(0.75f * size, 0.12f * length) / length;
    const EdgeSpan usable{range.At(limits.Low + margin), range.At(limits.High - margin)};
    const EdgeSpan room = FindLongestBrokenRun(index, edge, usable);

    // The end of a plank splits along its grain, over most of its height.
    const bool isWoodSplit = !IsHorizontal(edge) && block.Material == WallMaterial::Wood;
    const float roomFraction = room.Length() / range.Length();
    const float width = std::min(0.9f * roomFraction, isWoodSplit ? 0.84f : 3.2f * size / length);
    if (length * width < ShortestChip) return {};

    const int32_t hash = WallHash::Mix(WallHash::Plus(block.VisualSeed, 37 * edge)), seed = hash & 0x7FFFFFFF;
    const Ends touched{std::abs(room.Low - usable.Low) < TouchTolerance,
                       std::abs(room.High - usable.High) < TouchTolerance};
    const Ends ends = EndsThatMayBeCut(block, edge, touched);
    const WallBreachProfile* profile = PickBreachProfile(block, seed, ends);
    if (!profile && !BlockOutlines::IsSplitPiece(block) && ends != touched)
        profile = PickBreachProfile(block, seed, touched);
    if (!profile) return {};

    const float chance = UnitSeed(hash);
    const float depth = isWoodSplit ? breadth * (0.12f + 0.1f * chance)
                                    : std::min({0.95f * size, 0.23f * breadth, 0.38f * length * width});
    const float lowerInset = Clamp01(profile->lowerInset), upperInset = Clamp01(profile->upperInset);
    const float cornerCut = 0.32f * std::min(breadth, length) * std::clamp(profile->depthScale, 0.1f, 1.25f);

    BreachChip chip;
    chip.Start.x = range.FractionOf(room.Low) + (roomFraction - width) * (0.22f + 0.56f * chance);
    chip.End.x = chip.Start.x + width;
    ShapeInterior(chip, *profile, std::min(0.28f * breadth, depth * std::clamp(profile->depthScale, 0.1f, 2.f)),
                  isWoodSplit && lowerInset == 0 && upperInset == 0 && (hash & 1));
    chip.LowerCut = ends.Lower ? cornerCut * lowerInset : 0;
    chip.UpperCut = ends.Upper ? cornerCut * upperInset : 0;
    return chip;
}

EdgeSpan BreachChips::FindLongestBrokenRun(int32_t index, int edge, const EdgeSpan& usable) {
    const std::span<const BlockJoint> joints = _outlines.Joints(index, edge);
    JointCovers& covers = _outlines.CollectJointCovers(index, edge, 1, false);
    for (const auto& [contact, span] : joints)
        if (_wall.IsBroken(contact)) covers.Breaks.insert(covers.Breaks.end(), {span.Low, span.High});
    std::ranges::sort(covers.Breaks);

    const auto isOpen = [&](float position) {
        return !covers.HasJointCover(position) && std::ranges::any_of(joints, [&](const BlockJoint& joint) {
            return _wall.IsBroken(joint.Contact) && joint.Span.Contains(position);
        });
    };
    EdgeSpan longest, run;
    bool isInRun = false;
    for (size_t i = 1; i < covers.Breaks.size(); ++i) {
        const EdgeSpan piece = usable.CutTo({covers.Breaks[i - 1], covers.Breaks[i]});
        if (piece.Length() <= Tolerance) continue;
        run = {isInRun ? run.Low : piece.Low, piece.High};
        isInRun = isOpen(piece.At(0.5f));
        if (isInRun && run.Length() > longest.Length()) longest = run;
    }
    return longest;
}

// A corner stays where a mate continues the block's surface.
BreachChips::Ends BreachChips::EndsThatMayBeCut(const WallBlock& block, int edge, Ends touched) const {
    if (BlockOutlines::IsSplitPiece(block)) {
        const int lowEdge = IsHorizontal(edge) ? Left : Bottom;
        return {touched.Lower && _outlines.MateOn(block, lowEdge) == NoBlock,
                touched.Upper && _outlines.MateOn(block, Opposite(lowEdge)) == NoBlock};
    }
    if (IsHorizontal(edge) || !_wall.HasIntact(block.MetalPlateMate)) return touched;
    const bool mateIsBelow = _wall.Blocks()[block.MetalPlateMate].Course < block.Course;
    return {touched.Lower && !mateIsBelow, touched.Upper && mateIsBelow};
}

const WallBreachProfile* BreachChips::PickBreachProfile(const WallBlock& block, int32_t seed, Ends ends) {
    const WallBlockPreset* preset = block.Preset;
    const bool custom = preset && (preset->breachProfileSet || preset->overrideBreach);
    const std::vector<WallBreachProfile>& profiles = !custom ? _config.BreachProfiles()
                                                     : preset->breachProfileSet
                                                         ? preset->breachProfileSet->breachProfiles
                                                         : preset->breachProfiles;
    float total = 0;
    for (const WallBreachProfile& profile : profiles)
        if (MatchesBreachProfile(profile, block.Material, ends, custom)) total += profile.weight;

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
    if (!(profile.weight > 0) || profile.points.empty() || !(custom || servesMaterial)) return false;
    if (profile.lowerInset > 0) return ends.Lower || (ends.Upper && profile.upperInset > 0);
    return profile.upperInset <= 0 || ends.Upper;
}

void BreachChips::FitBreachChip(int edge, const vec2& size, const CornerCuts& cuts, const FaceRoom& face) {
    BreachChip& chip = _chips[edge];
    if (!chip.Active()) return;

    const auto reserve = [&](int corner) {
        return std::max({face.Cuts[corner], face.Front.Reach(corner, edge), face.Back.Reach(corner, edge),
                         IsHorizontal(edge) ? DepthOfSideChipInTheWay(corner, size, face) : 0});
    };
    const float length = size[AxisAlong(edge)];
    const EdgeSpan flat{(face.Bounds.min[AxisAlong(edge)] + reserve(LowCorner(edge))) / length + 0.5f,
                        (face.Bounds.max[AxisAlong(edge)] - reserve(HighCorner(edge))) / length + 0.5f};
    const EdgeSpan room = flat.CutTo(SideLimits(cuts, edge, length)), before{chip.Start.x, chip.End.x};
    const EdgeSpan fitted = before.CutTo({room.Low + 0.001f, room.High - 0.001f});
    if (fitted.Length() * length < ShortestFittedChip) {
        chip.InteriorCount = 0;
        return;
    }

    const float depthLimit = 0.42f * face.Bounds.GetSize()[AxisAcross(edge)], deepest = chip.Deepest();
    const float flattening = deepest > depthLimit ? depthLimit / deepest : 1;
    for (vec2& point : std::span(chip.Interior).first(chip.InteriorCount))
        point = {fitted.At(before.FractionOf(point.x)), point.y * flattening};
    chip.Start.x = fitted.Low;
    chip.End.x = fitted.High;
}

// Two chips that crossed each other near a corner would leave a gap in the face, so the upper or lower one gives way.
float BreachChips::DepthOfSideChipInTheWay(int corner, const vec2& size, const FaceRoom& face) const {
    const BreachChip& side = _chips[IsRightCorner(corner) ? Right : Left];
    const bool isTop = IsTopCorner(corner);
    const float clearance =
        isTop ? face.Bounds.max.y - (side.End.x - 0.5f) * size.y : (side.Start.x - 0.5f) * size.y - face.Bounds.min.y;
    return clearance < _chips[isTop ? Top : Bottom].Deepest() ? side.Deepest() : 0;
}

float BreachChips::BreachDamageMask(const vec2& point, const vec2& size, const Rect& face) const {
    const vec4 distances{point.x - face.min.x, face.max.y - point.y, face.max.x - point.x, point.y - face.min.y};
    float damage = 0;
    for (const int edge : All) {
        if (!(_breachDamageEdges & Bit(edge))) continue;
        const float distance = distances[edge] - _chips[edge].Deepest();
        damage = std::max(damage, Clamp01(1 - distance / (0.18f * size[AxisAcross(edge)])));
    }
    return damage;
}

// A hit knocks off the corner that it is nearest to. One face in five has lost a smaller corner even before that.
CornerChip BreachChips::BrickChipCorner(const WallBlock& block, const Rect& face, float faceSign) const {
    const float baseSize = std::clamp(_config.brickCornerChipSize, 0.f, LargestCornerChip);
    if (block.Material != WallMaterial::Brick || baseSize <= Tolerance) return {};

    const int32_t hash = WallHash::Hash(WallHash::Plus(block.VisualSeed, faceSign > 0 ? FrontSalt : BackSalt));
    const ScopeScar& scar = faceSign > 0 ? block.FrontScar : block.BackScar;
    const float damage = block.DamageFraction();
    const bool showsDamage = WallTuning::GetDamageStage(WallMaterial::Brick, damage) > 0;
    const bool isHitFace = showsDamage && block.ChipFace == faceSign, isScarred = scar.Radius > 0;
    const bool isForced = isHitFace || isScarred || (showsDamage && block.ChipFace == 0);
    if (!isForced && hash % 5 != 0) return {};

    const vec2 toward = isHitFace   ? block.ChipCorner
                        : isScarred ? scar.Point - vec2(block.Center)
                                    : vec2(hash & 1 ? 1 : -1, hash & 2 ? 1 : -1);
    // A chip beside a mate would leave the mate's end open.
    if (_wall.JoinedSideMate(block, toward.x >= 0) != NoBlock ||
        _outlines.JoinedVerticalMate(block, toward.y >= 0) != NoBlock)
        return {};

    const vec2 shape(0.85f + 0.35f * (hash & 255) / 255, 0.7f + 0.35f * ((hash >> 8) & 255) / 255);
    const vec2 size = glm::min(shape * baseSize * (isForced ? 1.05f + 0.6f * damage : 0.85f), 0.38f * face.GetSize());
    if (size.x < 1e-4f || size.y < 1e-4f) return {};
    return {CornerToward(toward), size};
}

}  // namespace game
