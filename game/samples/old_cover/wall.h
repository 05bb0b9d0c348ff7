#pragma once
// The older destructible wall: square blocks from which shots cut round holes. It stands in a plane of the world's x and y,
// with its origin at the middle of its foot. Its parent needs a WallDamageAllocator. No arena uses it, but the sample
// old_cover does.
#include "engine/tasks/task.h"
#include "game/samples/old_cover/region_generator.h"

namespace game::Legacy {

class Wall : public Component {
    REFLECTED(Wall, Component)
    static void Describe(Fields<Wall>& fields);

public:
    bool IsEnemy() const { return _isEnemy; }
    const std::vector<Ref<RegionGenerator>>& GetRegions() const { return walls; }  // column by column

protected:
    void OnStart() override;

private:
    RegionGenerator& CreateBlock(int blockX, int blockY);
    DensityMap GenerateBlockMap(int blockX, int blockY) const;
    Task<> CutStamps();

    float sideSize = 0.5f;  // its thickness
    Ref<SceneObject> blockTemplate;
    vec2 areaSize{0};    // its width and height, in whole grid steps
    int blockSize = 10;  // in grid steps
    float gridStep = 0.1f;

    bool _isEnemy = false;
    std::vector<Ref<RegionGenerator>> walls;
};

}  // namespace game::Legacy
