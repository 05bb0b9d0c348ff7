#pragma once
// What shots break of a wall. A hit hurts blocks, pushes those that withstand it, and lets fall what has lost its hold.
//
//     broken = damage.Hurt(struck, impact);
//     damage.Collapse();
//     for (int32_t block : damage.Fallen()) ...  // Show how it falls.
//
// A hit allocates nothing, because Prepare makes room for everything.
#include <span>
#include <vector>

#include "game/walls/blocks/wall_model.h"
#include "game/walls/damage/wall_impact.h"

namespace game {

class WallDamage {
public:
    explicit WallDamage(WallModel& model) : _model(model) {}

    void Prepare();  // The model has been filled anew.

    // Returns how many blocks broke or were knocked out.
    int32_t Hurt(int32_t struck, const WallImpact& impact);
    // Some damaged blocks beside new holes crumble, and what nothing links to the ground any more falls.
    void Collapse();

    std::span<const int32_t> Fallen() const { return _fallen; }  // by the last hit
    int32_t CrumbledTotal() const { return _crumbledTotal; }     // in all builds

    // Metal looks darker up to this distance from a hole in metal.
    static constexpr float MetalHoleReach = 0.7f;
    std::span<const int32_t> BrokenMetal() const { return _brokenMetal; }  // in the order in which they broke

private:
    int32_t DamageByWeapon(int32_t struck, const WallImpact& impact);
    int32_t DamageByRocket(int32_t struck, const WallImpact& impact);
    bool Damage(int32_t index, float baseDamage, const WallImpact& impact);  // whether the block broke
    int32_t NeighbourDamage(int32_t struck, float baseDamage, const WallImpact& impact);
    int32_t ChunkOut(int32_t struck, const WallImpact& impact);
    void CollectInRadius(const vec3& point, float radius, std::vector<int32_t>& result) const;

    void Displace(int32_t index, const vec3& direction, float strength, const vec2& hitOnFace, bool spread);
    void DisplaceNeighbours(int32_t index, const vec3& direction, float strength);

    void Break(int32_t index, bool fell);
    void MarkMetalHoleShadeDirty(int32_t broken);
    void CrumbleChips();
    void ResolveIslands();

    WallModel& _model;
    std::vector<int32_t> _brokenMetal;
    int32_t _crumbledTotal = 0;
    std::vector<int32_t> _freshBroken;  // by the damage of the last hit, in that order
    std::vector<int32_t> _fallen;
    std::vector<int32_t> _inRadius;
    std::vector<int32_t> _chipStamp;  // for each block, the last crumbling that has rolled for it
    int32_t _chipImpact = 0;
    std::vector<uint8_t> _reached;
    std::vector<int32_t> _queue;
};

}  // namespace game
