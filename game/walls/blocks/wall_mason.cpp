/*
 * Turns a layout and the levels of its slots into a flat list of blocks. Each column that stands
 * is divided into sections of one level, and from the ground up their courses are joined into
 * groups that share a preset. A group is laid over the column's width, or beside its window, where
 * the joint pattern cuts it into pieces; a piece is finally split into a grid of cells, which
 * become the blocks. Logical extents, which leave out gaps and random shifts, are carried along
 * with the visible ones. The chances come from hashes of places and courses, so the result is
 * repeatable.
 */
#include "game/walls/blocks/wall_mason.h"

#include "engine/base/numbers.h"
#include "game/wall_meta/wall_build_state.h"
#include "game/wall_meta/wall_layout.h"
#include "game/wall_meta/wall_tuning.h"
#include "game/wall_meta/wall_types.h"
#include "game/walls/blocks/wall_hash.h"
#include "game/walls/blocks/wall_joints.h"
#include "game/walls/mesh/wall_atlas.h"

namespace game {

using namespace WallHash;

namespace {

constexpr int32_t CoursesPerRow = WallLayout::CoursesPerRow;

// The courses of a column that have one level.
struct Section {
    int32_t Column;
    int32_t Level;
    // Courses count from the foot of the column, and End is the first one past the section.
    int32_t Start, End;
    int32_t ColumnCourses;  // of the whole column
};

// One or more courses whose pieces are laid as one.
struct CourseGroup {
    Section In;
    int32_t Course;
    const WallBlockPreset* Preset;
    WallPartStats Stats;
    int32_t Span = 1;
    // Differs from Course where a group is the upper half of a metal plate: for course 7 it is 6.
    // The initializer reads Course, which must stay declared above it.
    int32_t PlateCourse = Course;
    int32_t PlateSpan = 1;
    float Middle = 0;  // the height of its pieces' centres
    float Height = 0;  // of its pieces

    bool IsMetal() const { return Stats.Material == WallMaterial::Metal; }
    // Both halves of a plate use the plate's first course, so their joints and their depth agree
    // even when they are separate groups.
    int32_t SeedCourse() const { return IsMetal() ? PlateCourse : Course; }
    int32_t End() const { return Course + Span; }
    float Bottom() const { return Middle - Height / 2; }
};

// A target of zero or less means one undivided cell. Otherwise the count is rounded, so the cells
// only come near the target: a length of 1.6 with a target of 0.5 gives 3.
int32_t CellCount(float length, float target) {
    if (target <= 0) return 1;
    return std::max(RoundToInteger(length / std::clamp(target, 0.1f, 4.f)), 1);
}

class Mason {
public:
    Mason(const WallLayout& layout, const WallBuildState& state, const WallBuildOptions& options)
        : _layout(layout), _state(state), _options(options) {}

    // Moves the list out, so a mason can lay only once; hence the call on an rvalue.
    std::vector<WallBlock> Lay() && {
        constexpr size_t UsualCount = 512;
        _blocks.reserve(UsualCount);
        for (int32_t column = 0; column < std::ssize(_layout.Columns); ++column) AddColumn(column);
        return std::move(_blocks);
    }

private:
    void AddColumn(int32_t column);
    int32_t AddCourse(const Section& section, int32_t course);
    void GroupCourses(CourseGroup& group) const;
    void GroupPlate(CourseGroup& group) const;
    void AddInterval(const CourseGroup& group, const WallStretch& interval);
    void AddPiece(const CourseGroup& group, const WallStretch& logical, const WallStretch& shifted);
    WallBlock DescribePiece(const CourseGroup& group, const WallStretch& logical, const WallStretch& piece) const;
    int32_t CountCells(const CourseGroup& group, float nominalLength, float length) const;

    const WallTypePreset* PreviewPresetOf(int32_t level) const;
    const WallBlockPreset* PresetAt(const Section& section, int32_t course) const;
    bool CanJoin(const CourseGroup& group, int32_t course) const;
    bool CourseInWindow(int32_t course) const;
    float Pitch(WallMaterial material, float moduleWidth, const WallBlockPreset* preset) const;
    bool IsFreeColumnEnd(int32_t column, int32_t course, float x, bool right) const;

    const WallLayout& _layout;
    const WallBuildState& _state;
    const WallBuildOptions& _options;
    // Uses _layout, which must stay declared above it, as members are initialized in that order.
    const float _courseHeight = _layout.CourseHeight();
    const vec3 _blockLengths = WallAtlas::Config().BlockLengths();  // of wood, brick and metal
    const vec2 _holeLengths = WallAtlas::Config().HoleLengths();    // of wood and metal
    // Zero means that pieces aren't split into rows of cells.
    const int32_t _cellHeightCourses = std::clamp(WallAtlas::Config().cellHeightCourses, 0, 2 * CoursesPerRow);
    std::vector<WallBlock> _blocks;
};

void Mason::AddColumn(int32_t column) {
    if (_layout.Columns[column].Kind == WallColumnKind::Gap) return;
    const bool isPreview = _options.previewPreset || !_options.previewPalette.empty();
    if (!isPreview && !_layout.IsSlotUsable(column, 0)) return;
    const int32_t lower = _state.Get(column, 0), upper = _state.Get(column, 1);
    // Without a lower level nothing is built, not even an upper row that has one.
    if (lower < 1) return;

    const int32_t courses = upper > 0 ? 2 * CoursesPerRow : CoursesPerRow;
    // Equal levels make one section of both rows, so presets count on and groups may reach across
    // the border of the rows. Otherwise the lower section ends there and the upper one starts its
    // presets anew. With no upper level the upper section is empty and isn't reached.
    const Section lowerSection{column, lower, 0, lower == upper ? courses : CoursesPerRow, courses};
    const Section upperSection{column, upper, CoursesPerRow, courses, courses};
    for (int32_t course = 0; course < courses;)
        course += AddCourse(course < lowerSection.End ? lowerSection : upperSection, course);
}

const WallTypePreset* Mason::PreviewPresetOf(int32_t level) const {
    if (_options.previewPreset) return _options.previewPreset;
    // Levels start at 1 and the palette at 0. AddColumn passes on no section with a level below 1,
    // so the index can't be negative. A level beyond the palette has no preview.
    return level <= std::ssize(_options.previewPalette) ? _options.previewPalette[level - 1] : nullptr;
}

const WallBlockPreset* Mason::PresetAt(const Section& section, int32_t course) const {
    const WallTypePreset* preview = PreviewPresetOf(section.Level);
    return preview ? preview->BlockAt(course - section.Start)
                   : WallTypes::BlockPresetAt(section.Level, course - section.Start);
}

// Returns how many courses it has used.
int32_t Mason::AddCourse(const Section& section, int32_t course) {
    const WallBlockPreset* preset = PresetAt(section, course);
    // A preview preset with no block for this course leaves the course open. Without a preview a
    // missing preset is no reason to stop: the defaults are used.
    if (!preset && PreviewPresetOf(section.Level)) return 1;
    CourseGroup group{
        section, course, preset,
        _options.renderOnly ? WallTypes::PreviewPart(preset) : WallTypes::Part(section.Level, course - section.Start)};
    // Must come first, because the span it finds decides the room and the middle below.
    GroupCourses(group);

    const float room = _courseHeight * static_cast<float>(group.Span);
    const float y = _courseHeight * (static_cast<float>(course) + static_cast<float>(group.Span) / 2);
    group.Height = room * (preset ? std::clamp(preset->heightScale, 0.15f, 1.f) : 1);
    // The offset may use up only the room that the scale has left. With courses of 0.25, a span of
    // 2 and a scale of 0.8, the height is 0.4 and the pieces can move by 0.05 up or down.
    const float play = (room - group.Height) / 2;
    group.Middle = y + (preset ? std::clamp(preset->verticalOffset, -play, play) : 0);

    const WallColumn& column = _layout.Columns[section.Column];
    const float left = column.CenterX - column.Width / 2, right = column.CenterX + column.Width / 2;
    const vec2 halfWindow = _layout.WindowSize / 2.f;
    // Tests the middle of the group's room, before the vertical offset, so an offset doesn't
    // decide whether the window cuts the group.
    if (column.Kind == WallColumnKind::Window && std::abs(y - _layout.WindowCenterY) < halfWindow.y) {
        AddInterval(group, {left, column.CenterX - halfWindow.x});
        AddInterval(group, {column.CenterX + halfWindow.x, right});
    } else {
        AddInterval(group, {left, right});
    }
    return group.Span;
}

void Mason::GroupCourses(CourseGroup& group) const {
    // A span in the preset has priority over the pairing of metal. It is an upper limit: a span of
    // 3 with two courses left in the section gives 2.
    if (group.Preset && group.Preset->courseSpan > 0) {
        while (group.Span < group.Preset->courseSpan && CanJoin(group, group.End())) ++group.Span;
        group.PlateSpan = group.Span;
    } else if (group.IsMetal()) {
        GroupPlate(group);
    }
}

// A metal plate covers a pair of courses. Without cell rows its halves may be two groups.
void Mason::GroupPlate(CourseGroup& group) const {
    const bool isPairOneGroup = WallTuning::Current().MetalCourseSpan >= 2;
    // Plates lower than their course stay single courses, unless the tuning makes one group of
    // each pair.
    if (!isPairOneGroup && group.Preset && group.Preset->heightScale < 1) return;

    if (_cellHeightCourses > 0 && group.Preset) {
        // Pairs begin at even courses. An odd course that gets here stays alone.
        if (group.Course % 2 == 0 && CanJoin(group, group.Course + 1)) group.Span = group.PlateSpan = 2;
        return;
    }
    // Flips the lowest bit, so 6 finds 7 and 7 finds 6. The partner must lie in the same section
    // and have the same preset.
    const int32_t partner = group.Course ^ 1;
    if (partner < group.In.Start || partner >= group.In.End || PresetAt(group.In, partner) != group.Preset) return;
    group.PlateCourse = group.Course & ~1;
    group.PlateSpan = 2;
    // As two groups, both halves still record the whole plate: course 7 has a Span of 1, a
    // PlateCourse of 6 and a PlateSpan of 2.
    group.Span = isPairOneGroup ? 2 : 1;
}

bool Mason::CanJoin(const CourseGroup& group, int32_t course) const {
    if (course >= group.In.End || PresetAt(group.In, course) != group.Preset) return false;
    // In a window column a group is cut around the window as a whole, so a course may join only if
    // it lies on the same side of the window's upper or lower edge.
    return _layout.Columns[group.In.Column].Kind != WallColumnKind::Window ||
           CourseInWindow(course) == CourseInWindow(group.Course);
}

bool Mason::CourseInWindow(int32_t course) const {
    const float y = (static_cast<float>(course) + 0.5f) * _courseHeight;
    return std::abs(y - _layout.WindowCenterY) < _layout.WindowSize.y / 2;
}

float Mason::Pitch(WallMaterial material, float moduleWidth, const WallBlockPreset* preset) const {
    constexpr float LongestPitch = 4, DefaultPlank = 1.6f;
    const bool isWood = material == WallMaterial::Wood;
    // Above zero the preset's own length counts, below zero that of the atlas, and exactly zero
    // skips the atlas for the default. A brick then takes a quarter of the column's width and a
    // metal piece half: 1 and 2 in a column 4 wide.
    const float own = preset ? preset->blockLength : -1;
    if (own > 0) return std::clamp(own, 0.08f, LongestPitch);
    // The material serves as an index, so its values must keep the order wood, brick, metal.
    const float ofAtlas = _blockLengths[static_cast<int>(material)];
    if (own < 0 && ofAtlas > 0) return std::clamp(ofAtlas, isWood ? 0.4f : 0.2f, LongestPitch);
    return isWood ? DefaultPlank : moduleWidth * (material == WallMaterial::Brick ? 0.25f : 0.5f);
}

// An end is free where it lies on the column's edge and no other column stands against it in this row.
bool Mason::IsFreeColumnEnd(int32_t column, int32_t course, float x, bool right) const {
    const auto edgeOf = [](const WallColumn& of, bool isRight) {
        return of.CenterX + of.Width / (isRight ? 2.f : -2.f);
    };
    // An end beside a window isn't on the column's edge, so it counts as not free and ShiftEnds
    // leaves it straight.
    if (!IsWithin(x, edgeOf(_layout.Columns[column], right), 0.001f)) return false;
    for (int32_t other = 0; other < std::ssize(_layout.Columns); ++other) {
        if (other == column || _layout.Columns[other].Kind == WallColumnKind::Gap || _state.Get(other, 0) < 1) continue;
        // Compares with the opposite edge of the other column, and with its level in the row of
        // this course. Beside a lower column the end is thus free in the upper row alone.
        if (IsWithin(x, edgeOf(_layout.Columns[other], !right), BlockTouchDistance) &&
            _state.Get(other, course / CoursesPerRow) > 0)
            return false;
    }
    return true;
}

void Mason::AddInterval(const CourseGroup& group, const WallStretch& interval) {
    constexpr float ShortestInterval = 0.05f;
    // Also drops the negative lengths that arise where a window is wider than its column.
    if (interval.Length() < ShortestInterval) return;

    const int32_t column = group.In.Column;
    // Staggered metal alternates by plates even when a group is half a plate. Courses 6 and 7 both
    // give 6 / 2 = 3, which is odd, so both are shifted.
    const int32_t ownSpan = group.IsMetal() ? group.PlateSpan : group.Span;
    const WallJointPattern pattern{
        .Preset = group.Preset,
        .Material = group.Stats.Material,
        .Pitch = Pitch(group.Stats.Material, _layout.Columns[column].Width, group.Preset),
        .SeedCourse = group.SeedCourse(),
        .RowSpan = group.Preset && group.Preset->courseSpan > 0 ? group.Preset->courseSpan : ownSpan};
    const std::vector<WallStretch> pieces = pattern.Cut(interval);
    const std::vector<WallStretch> shifted =
        pattern.ShiftEnds(pieces, interval, IsFreeColumnEnd(column, group.Course, interval.Start, false),
                          IsFreeColumnEnd(column, group.Course, interval.End, true));
    for (size_t i = 0; i < pieces.size(); ++i) AddPiece(group, pieces[i], shifted[i]);
}

int32_t Mason::CountCells(const CourseGroup& group, float nominalLength, float length) const {
    const WallBlockPreset* preset = group.Preset;
    if (preset && preset->horizontalSubdivisions >= 0) {
        constexpr int32_t MostCuts = 15;
        // Counts how many squares of the course's height fit, with a small allowance for rounding.
        // A length of 1.3 at a course height of 0.25 gives 5, which 3 subdivisions limit to 4
        // cells.
        const int32_t squares = ToInteger(std::floor((length + 0.00001f) / std::max(_courseHeight, 0.1f)));
        return std::clamp(squares, 1, std::min(preset->horizontalSubdivisions, MostCuts) + 1);
    }
    // From here on the length before the random shifts is used, so those don't change the number
    // of cells.
    if (preset && preset->cellSize >= 0) return CellCount(nominalLength, preset->cellSize);
    if (group.Stats.Material == WallMaterial::Brick) return 1;
    return CellCount(nominalLength, group.IsMetal() ? _holeLengths.y : _holeLengths.x);
}

// Returns what all blocks of the piece have in common.
WallBlock Mason::DescribePiece(const CourseGroup& group, const WallStretch& logical, const WallStretch& piece) const {
    const WallBlockPreset* preset = group.Preset;
    // Takes the logical start, so moving a joint doesn't change the seed of its piece.
    const int32_t place = PlaceSeed(logical.Start) ^ Times(group.In.Column, PlaceFactor);
    const int32_t seed = Hash(Times(group.Course, CourseFactor) ^ place);
    // One seed yields several independent-looking chances, told apart by the number; reusing a
    // number would tie two properties together.
    const auto jitter = [seed](int32_t number) { return SignedSeed(Hash(Plus(seed, number))); };
    const float depthJitter = SignedSeed(Hash(Times(group.SeedCourse(), CourseFactor) ^ place));

    WallBlock block;
    // The zeros for x here and in the size are filled in by AddPiece for each cell.
    block.Center = {0, group.Middle, preset ? preset->depthOffset + depthJitter * preset->depthVariation : 0};
    block.Size = {0, group.Height,
                  preset && preset->thickness > 0 ? std::clamp(preset->thickness, 0.02f, 2.f) : _layout.Depth};
    block.Material = group.Stats.Material;
    block.Level = group.In.Level;
    block.PlateCourse = group.PlateCourse;
    block.Preset = preset;
    block.Column = group.In.Column;
    block.SectionCourse = group.Course - group.In.Start;
    block.Course = group.Course;
    block.Span = group.Span;
    block.GroupX0 = piece.Start;
    block.GroupX1 = piece.End;
    // Extends the group to the whole plate. For the upper half the bottom goes down by one course;
    // for the lower half the top goes up by one.
    block.GroupY0 = group.Bottom() - _courseHeight * static_cast<float>(group.Course - group.PlateCourse);
    block.GroupY1 = group.Bottom() + group.Height +
                    _courseHeight * static_cast<float>(group.PlateCourse + group.PlateSpan - group.End());
    block.VisualSeed = seed;
    block.Variant = static_cast<uint8_t>(seed & 3);
    block.Rest = {(block.Material == WallMaterial::Brick ? 2.f : 1.f) * SignedSeed(seed), 1 + 0.02f * jitter(1),
                  0.006f * jitter(2)};
    // Lies between 0 and 0.012 and is never negative.
    block.SkylineInset = (jitter(20) + 1) * 0.006f;
    block.Hp = block.MaxHp = group.Stats.Hp;
    return block;
}

void Mason::AddPiece(const CourseGroup& group, const WallStretch& logical, const WallStretch& shifted) {
    constexpr float MaxGapShare = 0.7f;
    // Half of the gap comes off either end: with a gap of 0.02 a piece from 1 to 1.5 shows from
    // 1.01 to 1.49. Limiting it twice, by the logical and by the shifted length, keeps at least
    // 0.3 of the visible piece.
    const float gap = group.Preset ? std::min(group.Preset->horizontalGap, MaxGapShare * logical.Length()) : 0;
    const float trim = std::min(gap, MaxGapShare * shifted.Length());
    const WallStretch piece{shifted.Start + trim / 2, shifted.End - trim / 2};
    const int32_t cells = CountCells(group, logical.Length() - gap, piece.Length());

    const auto rowEnd = [&](int32_t start) {
        if (_cellHeightCourses < 1) return group.End();
        // Rows end at multiples of the cell height counted from the ground, not from the group.
        // With a cell height of 2, a group of courses 3 to 5 is split into 3 alone and 4 with 5.
        return std::min((start / _cellHeightCourses + 1) * _cellHeightCourses, group.End());
    };
    // Spreads the courses over the group's real height, so rows shrink along with a scaled piece.
    const auto heightAt = [&](int32_t course) {
        return group.Bottom() +
               static_cast<float>(course - group.Course) / static_cast<float>(group.Span) * group.Height;
    };

    WallBlock block = DescribePiece(group, logical, piece);
    block.SplitVertically = rowEnd(group.Course) < group.End();
    for (int32_t row = group.Course; row < group.End(); row = rowEnd(row)) {
        const int32_t top = rowEnd(row);
        // An unsplit piece keeps the centre and height that DescribePiece gave it.
        if (block.SplitVertically) {
            block.Center.y = (heightAt(row) + heightAt(top)) / 2;
            block.Size.y = heightAt(top) - heightAt(row);
        }
        // Full course heights, without scale or offset, so that groups above each other meet here
        // even when their visible pieces don't.
        block.LogicalY = vec2(row, top) * _courseHeight;
        block.Cap = top == group.In.ColumnCourses;
        for (int32_t cell = 0; cell < cells; ++cell) {
            // For the second of four cells this is 0.25 to 0.5. The same share is applied to the
            // visible and to the logical piece.
            const vec2 share = vec2(cell, cell + 1) / static_cast<float>(cells);
            block.Center.x = piece.Start + piece.Length() * (share.x + share.y) / 2;
            block.Size.x = piece.Length() * (share.y - share.x);
            block.LogicalX = logical.Start + share * logical.Length();
            // Adds a copy. The record is reused for the next cell, which overwrites what differs.
            _blocks.push_back(block);
        }
    }
}

}  // namespace

std::vector<WallBlock> LayBlocks(const WallLayout& layout, const WallBuildState& state,
                                 const WallBuildOptions& options) {
    return Mason(layout, state, options).Lay();
}

}  // namespace game
