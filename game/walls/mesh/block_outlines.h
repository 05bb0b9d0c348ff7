#pragma once
// The outline of a block reacts to its surroundings: edges that no neighbour covers are bevelled, and free corners are cut
// off. This class knows where the blocks of a wall touch, and keeps the outline of each.
#include <span>
#include <vector>

#include "game/walls/blocks/block_wall.h"
#include "game/walls/mesh/block_edges.h"

namespace game {

class WallAtlasConfig;

struct BlockOutline {
    EdgeSpan RenderX;       // where its ends are drawn, which stray near the edges of a column
    uint8_t OpenEdges = 0;  // a bit for each edge that intact, no more damaged neighbours don't cover wholly
    CornerCuts BaseCuts{0};
    CornerCuts Cuts{0};   // These include the cuts that breach chips force.
    float HalfDepth = 0;  // of its sides; the faces lie further out, at half its thickness

    // The intact blocks of a piece that still hang together form a group, and share one smooth surface.
    int32_t PieceRoot = NoBlock;  // the group's first block
    int32_t PieceNext = NoBlock;
    float PieceDamage = 0, PieceMinWidth = 0;  // of the whole group; only the root has them

    bool IsInGroup() const { return PieceRoot != NoBlock; }
};

// Another block touches an edge along this span, in drawn positions. It may be broken.
struct BlockJoint {
    int32_t Contact;
    EdgeSpan Span;
};

// What intact neighbours hide of one edge.
struct JointCovers {
    struct Cover {
        EdgeSpan Span;
        float Near, Far;  // depths from the middle of the covered block
    };

    bool HasJointCover(float position) const;
    bool HasOpenInterval() const;

    std::vector<Cover> Covers;
    std::vector<float> Breaks;  // the ends of the edge and of all covers, sorted
};

class BlockOutlines {
public:
    BlockOutlines(const BlockWall& wall, const WallAtlasConfig& config);

    BlockOutline& operator[](int32_t index) { return _outlines[index]; }
    const BlockOutline& operator[](int32_t index) const { return _outlines[index]; }

    // A mate continues a block's surface without a seam. These return NoBlock when there is none.
    int32_t JoinedMetalMate(const WallBlock& block) const;
    int32_t JoinedVerticalMate(const WallBlock& block, bool above) const;
    int32_t MateOn(const WallBlock& block, int edge) const;
    static bool IsSplitPiece(const WallBlock& block);
    void PreparePieceGroups(int32_t column);  // No piece reaches beyond its column.

    EdgeSpan JointRange(int32_t index, int edge) const;
    std::span<const BlockJoint> Joints(int32_t index, int edge) const;
    // Without depth, a neighbour that is more damaged than `damage` covers nothing. With depth, each one covers only what
    // its own outline reaches. The result is valid until the next call.
    JointCovers& CollectJointCovers(int32_t index, int edge, float damage, bool withDepth);

    uint8_t FindOpenEdges(int32_t index);
    CornerCuts CalculateCornerCuts(int32_t index, float damage);
    float BlockBevel(const WallBlock& block) const;
    float DamageBevelScale(float damage) const;
    float PlateProfileDamage(int32_t index, float damage) const;

private:
    EdgeSpan RoughenEnds(const WallBlock& block) const;
    float BoundaryOffset(float x, int32_t band) const;
    std::optional<EdgeSpan> TryJointSpan(int32_t index, int edge, int32_t contact) const;
    void GrowPieceGroup(int32_t root);

    const BlockWall& _wall;
    const WallAtlasConfig& _config;
    const std::span<const WallBlock> _blocks;
    std::vector<BlockOutline> _outlines;
    // Blocks never move, so their joints are found once. The lists of all edges lie in one array.
    std::vector<BlockJoint> _joints;
    std::vector<uint32_t> _jointStarts{0};
    JointCovers _covers;
};

}  // namespace game
