#pragma once
// One block of a wall, as a plain record. All places are in the wall's own space: x along the wall, y up from the ground,
// z through it. Blocks name each other by their index in the wall, and NoBlock stands for none.
//
// A piece is the stretch of a course between two joints: one plank, brick or plate. It is cut into blocks along its
// length and, where it spans several courses, into cell rows.
#include <array>
#include <cstdint>

#include "engine/space/math.h"
#include "game/names.h"
#include "game/wall_meta/wall_materials.h"

namespace game {

class WallBlockHit;
class WallBlockPreset;

inline constexpr int32_t NoBlock = -1;

// The mark of rifle hits on one face of a block.
struct ScopeScar {
    vec2 Point{0};
    float Radius = 0;  // It is 0 where there is no scar.
};

struct WallBlock {
    // ---- what the build lays down
    vec3 Center{0};
    vec3 Size{0};
    WallMaterial Material = WallMaterial::Wood;
    int32_t Level = 0;                        // of the slot that built it
    int32_t PlateCourse = 0;                  // the first course of its plate
    const WallBlockPreset* Preset = nullptr;  // may be none
    vec2 LogicalX{0};                         // left and right, before gaps and end offsets
    vec2 LogicalY{0};                         // bottom and top of its cell row
    int32_t Column = 0;
    int32_t SectionCourse = 0;  // It counts from the start of the section, and selects the level's lower or upper part.
    int32_t Course = 0;         // the first course of its group, 0 on the ground
    int32_t Span = 0;           // the number of courses in its group
    float GroupX0 = 0, GroupX1 = 0;  // of its piece
    float GroupY0 = 0, GroupY1 = 0;  // of its plate, with all courses
    bool SplitVertically = false;    // Its piece is cut into several cell rows.
    bool Cap = false;                // It lies in the top cell row of its column.
    bool FaceCap = false;            // Nothing rests on it.
    uint8_t Variant = 0;             // of the texture, 0 to 3
    int32_t VisualSeed = 0;          // the same for all blocks of a piece, never negative
    vec3 Rest{0};                    // the piece's jitter at rest
    float SkylineInset = 0;

    // ---- neighbours
    std::array<int32_t, 3> Below{NoBlock, NoBlock, NoBlock};
    std::array<int32_t, 3> Above{NoBlock, NoBlock, NoBlock};
    int32_t Left = NoBlock, Right = NoBlock;
    int32_t JoinLeft = NoBlock, JoinRight = NoBlock, JoinBelow = NoBlock, JoinAbove = NoBlock;  // of the same piece
    int32_t MetalPlateMate = NoBlock;  // the other half of a plate that is two courses high
    WallBlockHit* Hit = nullptr;       // Its object belongs to the wall. A wall that is only shown has none.

    // ---- damage
    float Hp = 0;
    float MaxHp = 0;
    bool Broken = false;
    float Scorch = 0;  // by rockets, 0 to 1
    bool RifleDent = false;
    ScopeScar FrontScar, BackScar;  // on the faces +1 and -1
    float ChipFace = 0;             // It is 0 until the first damaging hit, and then that hit's face.
    vec2 ChipCorner{0};             // the quadrant of that hit, -1 or +1 each
    vec2 DentPoint{0};
    vec3 Offset{0};  // the sum of all pushes
    vec2 Tilt{0};    // in degrees

    // ---- the pose that rifle hits knock it into
    bool BrickPop = false, MetalPop = false;
    int32_t PopHits = 0;  // 0 to 4
    float PopAge = 0;     // in seconds
    float PopYaw = 0, PopDepth = 0;
    float PopFromYaw = 0, PopFromDepth = 0;
    float PopFace = 0, PopPivotX = 0;  // of the first pose
    float PopDamage = 0;               // of the struck plate, 0 to 1

    // ---- the skin of a metal block
    bool MetalTearing = false, MetalSkinDropped = false;
    float MetalTearAge = 0;  // in unscaled seconds
    float MetalHinge = 0;    // -1 at the left neighbour, +1 at the right one, or 0

    float LeftEdge() const { return Center.x - Size.x / 2; }
    float RightEdge() const { return Center.x + Size.x / 2; }
    bool IsDamaged() const { return Hp < MaxHp; }
    bool IsIntact(WallMaterial material) const { return Material == material && !Broken; }
    bool HasSkin() const { return !MetalTearing && !MetalSkinDropped; }
    float DamageFraction() const { return MaxHp > 0 ? Clamp01(1 - Hp / MaxHp) : 0; }
    bool IsOnGround() const { return LogicalY.x == 0; }
};

// Two edges that are no further apart than this touch each other.
inline constexpr float BlockTouchDistance = 0.002f;
inline bool IsWithin(float a, float b, float tolerance) { return std::abs(a - b) <= tolerance; }

bool SamePiece(const WallBlock& a, const WallBlock& b);
bool SamePlate(const WallBlock& a, const WallBlock& b);
bool SameCellRow(const WallBlock& a, const WallBlock& b);
// The way from the rectangle of the block's face to the point, along each axis: 0 inside, whatever the depth.
inline vec2 RectOffset(const vec2& point, const WallBlock& block) {
    return glm::max(glm::abs(point - vec2(block.Center)) - vec2(block.Size) * 0.5f, vec2(0));
}
inline float RectDistance(const vec2& point, const WallBlock& block) { return glm::length(RectOffset(point, block)); }
// The left, bottom, right and top of the block's plate.
inline vec4 MetalPlateBounds(const WallBlock& block) {
    return {block.GroupX0, block.GroupY0, block.GroupX1, block.GroupY1};
}

}  // namespace game
