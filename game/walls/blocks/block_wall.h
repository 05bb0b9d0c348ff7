#pragma once
// The wall that a fighter hides behind: some hundred blocks of wood, brick or metal, which shots hurt and break, and which
// fall when nothing holds them up. The wall's screen shows the same wall without colliders.
//
//     BlockWall& wall = object.AddComponent<BlockWall>();
//     wall.Build(WallLayout::Default(), state, isPlayerWall, WallAssets::BlockMaterial());
//
// A build replaces everything; afterwards no block is added or removed. A hit allocates nothing and only marks columns as
// dirty, whose meshes are rebuilt once in a frame, after its updates.
//
// WallDamage says what a hit breaks, and WallReactions how the blocks that stand show it.
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/render/mesh.h"
#include "engine/scene/component.h"
#include "game/wall_meta/wall_build_state.h"
#include "game/wall_meta/wall_layout.h"
#include "game/walls/blocks/wall_mason.h"
#include "game/walls/damage/wall_damage.h"
#include "game/walls/damage/wall_reactions.h"

namespace engine {
class Material;
}

namespace game {

class SharedWallState;
class WallMesher;

class BlockWall : public Component {
    REFLECTED(BlockWall, Component)
public:
    using Block = WallBlock;

    BlockWall();
    ~BlockWall() override;

    Event<BlockWall&> OnChanged;  // It is raised after every hit that was applied.
    bool MergeColumns = false;    // All columns are drawn as one mesh. Set it before the build.

    static const std::vector<BlockWall*>& Active();  // the walls that are enabled

    // ---- building

    void Build(const WallLayout& layout, const WallBuildState& state, bool isPlayerWall, Material* material,
               const WallBuildOptions& options = {});
    void BuildPresentation(const WallLayout& layout, const WallBuildState& state, Material* material);

    bool IsPlayerWall() const { return _isPlayerWall; }
    const WallLayout& Layout() const { return _layout.value(); }  // It throws before the first build.
    const WallBuildState& State() const { return _state; }
    int32_t IntactCount() const { return _model.IntactCount; }
    int32_t CrumbledTotal() const { return _damage.CrumbledTotal(); }

    // ---- blocks, by their index. Only IsBroken and HasIntact take an index that names no block.

    std::span<const Block> Blocks() const { return _model.Blocks; }
    std::span<const int32_t> ColumnBlocks(int32_t column) const { return _model.ColumnBlocks[column]; }
    std::span<const int32_t> Supports(int32_t index) const { return _model.Contacts.Supports[index]; }
    std::span<const int32_t> RenderContacts(int32_t index) const { return _model.Contacts.Render[index]; }

    bool IsBroken(int32_t index) const { return _model.IsBroken(index); }
    bool HasIntact(int32_t index) const { return _model.HasIntact(index); }
    WallMaterial MaterialOf(int32_t index) const { return _model.Blocks[index].Material; }
    int32_t LevelOf(int32_t index) const { return _model.Blocks[index].Level; }
    float ReductionOf(int32_t index) const;  // of the damage of a shot that crosses it, 0 to 1
    float BlindLuckCapOf(int32_t index) const;
    vec3 BlockWorldCenter(int32_t index) const;

    // The first intact block whose face covers the point, whatever its depth; NoBlock when there is none.
    int32_t BlockAt(const vec3& worldPoint) const;
    std::optional<Bounds> TryGetIntactWorldBounds() const;
    bool OverlapsIntactBlock(const Bounds& worldBounds) const;  // Touching counts.

    // ---- hits

    // Applies the shot that WallHitContext describes. A wall ignores the shots of its own side, and takes a bullet or a
    // rocket only once.
    void OnHit(int32_t blockIndex, const vec3& worldPoint, const vec3& worldDirection);
    // The same without these checks.
    void ApplyImpact(int32_t blockIndex, const vec3& worldPoint, const vec3& worldDirection, WallWeapon weapon);
    // Scars the blocks of this material around a point of the wall's space. Rifle hits do so on brick and metal.
    void StampScopeScar(const vec3& localPoint, float face, WallMaterial material);

    // ---- for the mesh

    // Rebuilds the meshes of the dirty columns. The wall calls it itself once in a frame.
    void FlushDirty();
    bool IsDirty(int32_t column) const { return _model.Dirty[column]; }
    void MarkDirty(int32_t column) { _model.MarkDirty(column); }
    // Marks its column, and those of its render contacts.
    void MarkRenderContactsDirty(int32_t index) { _model.MarkRenderContactsDirty(index); }
    Mesh* MergedMesh() const { return _mergedMesh.get(); }

    // Whether a column's edge stays straight in this pair of courses. The place is given in thousandths of a metre.
    bool IsStraightBoundary(int32_t thousandths, int32_t coursePair) const;
    // The part of the atlas on the block's face, as (uMin, vMin, uMax, vMax). The blocks of a piece share one region.
    vec4 FaceCell(const Block& block, float mirror) const;
    static ColorBytes BaseTint(const Block& block);
    // A mate continues a block's surface without a seam while it is intact and both have their skins. Returns NoBlock
    // otherwise.
    int32_t IfJoined(const Block& block, int32_t mate) const;
    int32_t JoinedSideMate(const Block& block, bool right) const;
    std::span<const int32_t> BrokenMetal() const { return _damage.BrokenMetal(); }

    static WallReactions::PopPose ImpactPose(const Block& block) { return WallReactions::ImpactPose(block); }
    static float MaxPushDepth();
    static float MaxTilt();
    // A developer's switch for the look of all walls.
    static bool WallBevel();
    static void SetWallBevel(int32_t value);

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;

private:
    void PrepareStraightBoundaries();
    void CreateColliders();
    void CreateRenderers(Material* material);
    SceneObject& CreatePart(std::string name);
    std::shared_ptr<Mesh> CreateRenderer(std::string name, Material* material);
    Bounds WorldBoundsOf(const Block& block) const;
    void ShowFall(int32_t index) const;
    vec3 ImpactFxPoint(const vec3& worldPoint, int32_t index) const;

    bool _isPlayerWall = false;
    std::optional<WallLayout> _layout;
    WallBuildState _state;
    WallModel _model;
    WallDamage _damage{_model};
    WallReactions _reactions{_model};
    std::vector<std::pair<int32_t, int32_t>> _straightBoundaries;  // sorted
    int32_t _lastShotId = -1;
    std::vector<Ref<SceneObject>> _parts;  // the children that the build has made
    Ref<SharedWallState> _shared;          // from the first time that the wall is enabled or hit

    std::unique_ptr<WallMesher> _mesher;
    std::shared_ptr<Mesh> _mergedMesh;
    std::vector<std::shared_ptr<Mesh>> _columnMeshes;  // none for a column without blocks
    bool _wallBevel = false;
};

}  // namespace game
