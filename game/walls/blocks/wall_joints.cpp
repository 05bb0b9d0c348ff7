/*
 * Cuts one interval of a course into pieces in two steps. Cut picks a row pattern, lays planks of
 * varied length or pieces of even pitch over the interval, clips them to it and merges those that
 * are too short. ShiftEnds takes that result and moves its joints by small random amounts. The
 * chances are hashes of the seed course with a piece index or a place, so equal input gives equal
 * joints and no state is kept between calls.
 */
#include "game/walls/blocks/wall_joints.h"

#include "game/wall_meta/wall_tuning.h"
#include "game/walls/blocks/wall_hash.h"

namespace game {

using namespace WallHash;

namespace {

constexpr float MinPiece = 0.14f;  // of all materials but wood
constexpr float DefaultPlankRunStart = -8;
constexpr float PlankCellLength = 1.6f;
constexpr float PlankLengths[] = {0.8f, 1.0f, 1.2f, 1.4f, 1.6f};  // at a pitch of PlankCellLength
constexpr float MaxLengthVariation = 0.8f;
constexpr float MaxEndOffset = 0.25f;
constexpr float EndSlack = 0.0001f;  // A piece that starts this far past an interval is still looked at.

WallRowPattern RowPatternOf(const WallJointPattern& pattern) {
    if (pattern.Preset && pattern.Preset->rowPattern != WallRowPattern::Inherit) return pattern.Preset->rowPattern;
    if (pattern.Material == WallMaterial::Wood) return WallRowPattern::Varied;
    return pattern.Material == WallMaterial::Brick ? WallRowPattern::Staggered : WallRowPattern::Aligned;
}

// A piece outside the interval gets a negative length here, so the test for slivers drops it too.
// The cutters may therefore start left of the interval and run slightly past its end.
void AddClipped(std::vector<WallStretch>& pieces, float start, float end, const WallStretch& interval) {
    constexpr float Sliver = 0.001f;
    const WallStretch piece{std::max(start, interval.Start), std::min(end, interval.End)};
    if (piece.Length() > Sliver) pieces.push_back(piece);
}

float VariedLength(int32_t course, int32_t index, float pitch, float variation) {
    const int32_t hash = Hash(course * 7919 + index * 31 + 3);
    if (variation < 0) return PlankLengths[hash % std::size(PlankLengths)] * pitch / PlankCellLength;
    return (1 + std::min(variation, MaxLengthVariation) * SignedSeed(hash)) * pitch;
}

// One run of planks goes through the whole course, so that the joints don't depend on where the columns end.
std::vector<WallStretch> CutVaried(const WallJointPattern& pattern, float offset, const WallStretch& interval) {
    const float variation = pattern.Preset ? pattern.Preset->lengthVariation : -1;
    const auto lengthOf = [&](int32_t index) {
        return VariedLength(pattern.SeedCourse, index, pattern.Pitch, variation);
    };
    const float phase = static_cast<float>(Hash(pattern.SeedCourse * 92821 + 7) % 1000) / 1000;
    const float runStart = offset + DefaultPlankRunStart - phase * pattern.Pitch;

    // Index 0 begins at runStart and negative indices lie to its left. A length depends on the
    // index and not on the interval, so two columns see the same run.
    int32_t index = 0;
    float start = runStart;
    while (start > interval.Start) start -= lengthOf(--index);

    std::vector<WallStretch> pieces;
    while (interval.End + EndSlack > start) {
        const float end = start + lengthOf(index);
        AddClipped(pieces, start, end, interval);
        // Back at index 0 the start is set to runStart itself, since subtracting lengths and
        // adding them again may leave a rounding error.
        start = ++index == 0 ? runStart : end;
    }
    return pieces;
}

std::vector<WallStretch> CutEvenly(float pitch, float offset, const WallStretch& interval) {
    std::vector<WallStretch> pieces;
    // The last joint at or before the interval. With a pitch of 0.5, an offset of 0.25 and an
    // interval from 1.0, floor(1.5) gives 1 and the start is 0.75. The pitch must be above zero.
    float start = offset + std::floor((interval.Start - offset) / pitch) * pitch;
    while (interval.End + EndSlack > start) {
        AddClipped(pieces, start, start + pitch, interval);
        start += pitch;
    }
    return pieces;
}

// A short piece goes to its right neighbour, which is then measured again at the same index: 0.1,
// 0.1 and 0.5 with a minimum of 0.14 become 0.2 and 0.5. The last piece goes to the left instead.
// A lone piece stays, however short.
void MergeShortPieces(std::vector<WallStretch>& pieces, float minimum) {
    for (size_t i = 0; i < pieces.size() && pieces.size() >= 2;) {
        if (pieces[i].Length() >= minimum) {
            ++i;
            continue;
        }
        if (i + 1 < pieces.size())
            pieces[i + 1].Start = pieces[i].Start;
        else
            pieces[i - 1].End = pieces[i].End;
        pieces.erase(pieces.begin() + static_cast<ptrdiff_t>(i));
    }
}

float MinimumLengthOf(const WallJointPattern& pattern) {
    // Zero is a valid minimum that turns merging off; a negative one falls back to the material.
    if (pattern.Preset && pattern.Preset->minimumPieceLength >= 0) return pattern.Preset->minimumPieceLength;
    return pattern.Material == WallMaterial::Wood ? WallTuning::Current().WoodMinPiece : MinPiece;
}

float RandomEndOffset(float x, int32_t course, float amplitude, float width) {
    constexpr int32_t Salt = 0x25E729;
    constexpr float MaxShareOfWidth = 0.4f;
    const int32_t hash = Mix(Times(course, CourseFactor) ^ Times(PlaceSeed(x), PlaceFactor), Salt);
    // Both ends of a piece may move inward by 0.4 of its width at most, so at least a fifth of it
    // remains.
    return std::min(amplitude, MaxShareOfWidth * width) * SignedSeed(hash);
}

}  // namespace

std::vector<WallStretch> WallJointPattern::Cut(const WallStretch& interval) const {
    if (Preset && Preset->fillColumnWidth) return {interval};

    const WallRowPattern rowPattern = RowPatternOf(*this);
    float offset = Preset ? Preset->horizontalOffset : 0;
    // With a RowSpan of 2, courses 0 and 1 stay in place, 2 and 3 are shifted, and 4 and 5 stay
    // again.
    if (rowPattern == WallRowPattern::Staggered && SeedCourse / RowSpan % 2 == 1)
        offset += (Preset ? Preset->alternateOffset : 0.5f) * Pitch;

    std::vector<WallStretch> pieces =
        rowPattern == WallRowPattern::Varied ? CutVaried(*this, offset, interval) : CutEvenly(Pitch, offset, interval);
    MergeShortPieces(pieces, MinimumLengthOf(*this));
    return pieces;
}

std::vector<WallStretch> WallJointPattern::ShiftEnds(const std::vector<WallStretch>& pieces,
                                                     const WallStretch& interval, bool isStartFree,
                                                     bool isEndFree) const {
    const float amplitude = Preset ? std::min(Preset->endOffsetVariation, MaxEndOffset) : 0;
    if (amplitude <= 0 || pieces.empty()) return pieces;
    const auto offsetAt = [&](float x, float width) { return RandomEndOffset(x, SeedCourse, amplitude, width); };

    // Widths and places are read from the unshifted pieces, so one shift doesn't influence the
    // next. Number and order stay as they were, which lets the caller pair both lists by index.
    std::vector<WallStretch> shifted = pieces;
    if (isStartFree) shifted.front().Start += std::abs(offsetAt(interval.Start, pieces.front().Length()));
    for (size_t i = 0; i + 1 < pieces.size(); ++i) {
        // Both neighbours of a joint get the same shift, so no gap or overlap arises, and the
        // narrower one sets the limit.
        const float shift = offsetAt(pieces[i].End, std::min(pieces[i].Length(), pieces[i + 1].Length()));
        shifted[i].End += shift;
        shifted[i + 1].Start += shift;
    }
    if (isEndFree) shifted.back().End -= std::abs(offsetAt(interval.End, pieces.back().Length()));
    return shifted;
}

}  // namespace game
