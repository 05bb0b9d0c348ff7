#pragma once
// The blocks of one plank or plate share a smooth surface of tint and damage, so that their joints can't be seen. This class
// samples one group of blocks at a time.
#include "game/walls/mesh/block_outlines.h"

namespace game {

class PieceSurface {
public:
    PieceSurface(const BlockWall& wall, const BlockOutlines& outlines);

    void PreparePieceSurface(int32_t root);  // It does nothing when this group is sampled already.
    void Forget();

    // Returns red, green and blue from 0 to 255, and the damage. Mates get the same values along their joint.
    vec4 PieceSurfaceAt(int32_t index, const vec2& point) const;

    // The rim is made of the edges that touch holes. The damage falls from 1 to 0 with the distance from it.
    void CollectPieceBreachRim(int32_t index);
    float PieceBreachDamage(const vec2& point, bool restSpace) const;

private:
    struct PieceSurfaceSample {
        vec2 Center, Size;
        vec4 TintAndDamage;
    };
    struct PieceDamageEdge {
        struct Place {
            float Line;  // across the edge
            EdgeSpan Span;
        };
        int Edge;
        Place Drawn, Rest;  // At rest, the block's ends don't stray.
        float Band;         // So far from the line the damage is full.
        float Falloff;
    };

    vec4 SamplePieceSurface(const vec2& point) const;

    const BlockWall& _wall;
    const BlockOutlines& _outlines;
    int32_t _sampledPieceRoot = NoBlock;
    std::vector<PieceSurfaceSample> _pieceSurface;
    std::vector<PieceDamageEdge> _pieceBreachRim;
};

}  // namespace game
