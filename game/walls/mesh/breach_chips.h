#pragma once
// An edge that touches a hole gets a notch, the breach chip, and a brick may lose a corner of its face.
#include <array>

#include "game/walls/mesh/block_outlines.h"
#include "game/walls/mesh/wall_breach_profile.h"

namespace game {

// In each point of the notch, x is a fraction of the edge and y the depth into the block, in metres.
struct BreachChip {
    bool Active() const { return InteriorCount != 0; }
    int PointCount() const { return InteriorCount + 2; }
    vec2 Point(int index) const { return index == 0 ? Start : index > InteriorCount ? End : Interior[index - 1]; }
    float Inset(float fraction) const;
    float Deepest() const;

    vec2 Start{0};
    std::array<vec2, 3> Interior{};
    vec2 End{0};
    int InteriorCount = 0;
    float LowerCut = 0, UpperCut = 0;  // the cuts that it forces on the corners at the ends of its edge
};

struct CornerChip {
    static constexpr int NoCorner = -1;

    // Returns how far the chip reaches from this corner along the edge: 0 for any other corner than its own.
    float Reach(int corner, int edge) const { return corner == Corner ? Size[BlockEdge::AxisAlong(edge)] : 0; }

    int Corner = NoCorner;
    vec2 Size{0};
};

// The chips of one block at a time.
class BreachChips {
public:
    // The face that a chip must fit into, measured from the middle of its block.
    struct FaceRoom {
        Rect Bounds;
        CornerCuts Cuts{0};
        CornerChip Front, Back;
    };

    BreachChips(const BlockWall& wall, BlockOutlines& outlines, WallAtlasConfig& config)
        : _wall(wall), _outlines(outlines), _config(config) {}

    // Finds the chips of a block, and returns whether it has any.
    bool PrepareBreachChips(int32_t index, const CornerCuts& cuts);
    // Shortens and flattens a chip until it keeps clear of the face's corners, or drops it. The left and right chips come first.
    void FitBreachChip(int edge, const vec2& size, const CornerCuts& cuts, const FaceRoom& face);

    const BreachChip& operator[](int edge) const { return _chips[edge]; }
    bool IsAnyActive() const { return std::ranges::any_of(_chips, &BreachChip::Active); }
    bool TouchesHole() const { return _breachDamageEdges != 0; }
    // Returns how damaged a point of the face looks because a hole is near, from 0 to 1.
    float BreachDamageMask(const vec2& point, const vec2& size, const Rect& face) const;

    CornerChip BrickChipCorner(const WallBlock& block, const Rect& face, float faceSign) const;

private:
    // The ends of an edge whose corners may be cut off.
    struct Ends {
        bool Lower, Upper;
        friend bool operator==(const Ends&, const Ends&) = default;
    };

    BreachChip FindBreachChip(int32_t index, int edge, const CornerCuts& cuts, float size);
    EdgeSpan FindLongestBrokenRun(int32_t index, int edge, const EdgeSpan& usable);
    float DepthOfSideChipInTheWay(int corner, const vec2& size, const FaceRoom& face) const;
    Ends EndsThatMayBeCut(const WallBlock& block, int edge, Ends touched) const;
    const WallBreachProfile* PickBreachProfile(const WallBlock& block, int32_t seed, Ends ends);
    static bool MatchesBreachProfile(const WallBreachProfile& profile, WallMaterial material, Ends ends, bool custom);

    const BlockWall& _wall;
    BlockOutlines& _outlines;
    WallAtlasConfig& _config;
    std::array<BreachChip, 4> _chips;
    uint8_t _breachDamageEdges = 0;  // a bit for each edge that touches a broken block
};

}  // namespace game
