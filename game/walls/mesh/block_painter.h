#pragma once
// The vertex colours of one block at a time: its tint, darkened by what it has suffered, and the shades near other materials
// and near holes.
#include "engine/space/color.h"
#include "game/walls/mesh/piece_surface.h"
#include "game/walls/mesh/point_cache.h"

namespace game {

class BlockPainter {
public:
    static constexpr ColorBytes White{255, 255, 255};

    BlockPainter(const BlockWall& wall, const PieceSurface& surface);

    // The calls that follow paint this block. They take positions that include its push (`Offset`).
    void Begin(int32_t index);
    ColorBytes DamageEdgeTint(ColorBytes color, const vec3& position, const vec3& normal) const;
    ColorBytes PieceFaceTint(const vec3& position, float shade) const;
    float PieceDamage(const vec3& position) const { return PieceSample(position - _block->Offset).w; }

    static ColorBytes FaceTint(const BlockWall& wall, const WallBlock& block);
    static ColorBytes CoreColor(WallMaterial material);  // of what is broken open
    static float Recess(const WallBlock& block);         // how far it is pushed in, 0 to 1

    // Both truncate their results.
    static ColorBytes Scale(ColorBytes color, float factor);
    static ColorBytes Blend(ColorBytes from, ColorBytes to, float share);

private:
    using Neighbours = std::vector<const WallBlock*>;

    vec4 PieceSample(const vec2& point) const;
    ColorBytes BlockPigment(const vec2& point, ColorBytes color) const;
    float MetalHoleShade(const vec2& point) const;
    float EdgeWeight(const Neighbours& neighbours, const vec2& point, float reach) const;

    const BlockWall& _wall;
    const PieceSurface& _surface;
    int32_t _tintBlockIndex = NoBlock;
    const WallBlock* _block = nullptr;
    float _brightness = 1, _warmth = 0;  // of this block's pigment
    // Few blocks have any of these, so they are looked for once and not for each vertex.
    Neighbours _otherMaterials, _brokenNeighbours, _metalHoles;
    mutable PointCache<vec4> _pieceSamples;
    mutable PointCache<ColorBytes> _pieceTints;  // by x, y and shade
};

}  // namespace game
