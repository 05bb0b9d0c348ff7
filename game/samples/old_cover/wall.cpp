/*
 * Builds the wall out of blocks when it starts. Each block is placed, given its part of the area
 * as a density map, and made known to the allocator on the parent, which later sends it the hits.
 * The stamps among the children are cut in one physics step later.
 */
#include "game/samples/old_cover/wall.h"

#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"
#include "engine/tasks/waits.h"
#include "game/samples/old_cover/wall_damage_allocator.h"

namespace game::Legacy {

constexpr float EnemySideFromZ = 10;

REGISTER(Wall)
void Wall::Describe(Fields<Wall>& fields) { FIELDS(sideSize, blockTemplate, areaSize, blockSize, gridStep); }

void Wall::OnStart() {
    auto* allocator = GetObject().GetParent() ? GetObject().GetParent()->GetComponent<WallDamageAllocator>() : nullptr;
    if (!allocator) throw std::runtime_error(GetObject().GetPath() + " needs a WallDamageAllocator on its parent");
    // Only the wall's place in the world decides whether its blocks are turned.
    _isEnemy = GetTransform().GetPosition().z > EnemySideFromZ;

    // A side of n steps has n + 1 nodes, hence the 1. With blocks of 10, a width of 20 gives
    // ceil(2.1) = 3 columns, and the last holds a single line of nodes.
    const vec2 blocks = glm::ceil((areaSize + 1.f) / static_cast<float>(blockSize));
    for (int blockX = 0; blockX < ToInteger(blocks.x); ++blockX) {
        for (int blockY = 0; blockY < ToInteger(blocks.y); ++blockY) {
            RegionGenerator& region = CreateBlock(blockX, blockY);
            walls.emplace_back(&region);
            // The allocator files the block by its position, so it must already stand in its
            // place.
            allocator->AddRegion(region);
        }
    }
    StartSequence(CutStamps());
}

RegionGenerator& Wall::CreateBlock(int blockX, int blockY) {
    // In grid steps from the middle of the wall's foot: with a width of 20, the first block of 10
    // has its middle at x = -5, y = 5.
    const vec2 middle = (vec2(blockX, blockY) + 0.5f) * static_cast<float>(blockSize) - vec2(areaSize.x / 2, 0);
    SceneObject& block = SceneObject::InstantiateInactive(*blockTemplate, &GetObject());
    block.GetTransform().SetPositionAndRotation(GetTransform().ToWorld(vec3(middle * gridStep, sideSize / 2)),
                                                Euler(0, _isEnemy ? 180 : 0, 0));
    block.SetActive(true);

    RegionGenerator& region = *block.GetComponent<RegionGenerator>();
    // Both fields come before the map, because SetBlockMap builds the meshes with the thickness at
    // once.
    region.IsEnemys = _isEnemy;
    region.SideSize = sideSize;
    region.SetBlockMap(GenerateBlockMap(blockX, blockY), gridStep);
    return region;
}

// A map has an empty frame of one node, and shares its outer nodes with its neighbours. That of a turned block is mirrored,
// or the last block, which is only partly filled, would stand apart from the rest.
DensityMap Wall::GenerateBlockMap(int blockX, int blockY) const {
    // A block of 10 steps has 11 nodes and the frame adds 2, so 13 each way. Its first column of
    // material is 1, or 11 when it is turned.
    DensityMap map(blockSize + 3, blockSize + 3);
    for (int x = 0; x <= blockSize && blockX * blockSize + x <= ToInteger(areaSize.x); ++x)
        for (int y = 0; y <= blockSize && blockY * blockSize + y <= ToInteger(areaSize.y); ++y)
            map.At(1 + (_isEnemy ? blockSize - x : x), 1 + y) = 1;
    return map;
}

Task<> Wall::CutStamps() {
    co_await FixedStep();
    // Each stamp is offered to every block, as a hole may cross their borders; a block changes
    // only those nodes that lie inside.
    for (const Stamp* stamp : GetObject().GetComponentsInChildren<Stamp>())
        for (const Ref<RegionGenerator>& region : walls) stamp->CutStamp(*region);
}

}  // namespace game::Legacy
