/*
 * Turns a layout and a build state into a wall of blocks with colliders and meshes, and carries a
 * shot from the struck block through damage, collapse and effects to the redraw. Damage, reactions
 * and mesher share one model whose blocks are addressed by index, so a build must come before the
 * hits, and a new build makes earlier indexes stale. A hit leaves marks on columns, and the late
 * update flushes them after it has moved the animations on. The shared state lists the enabled
 * walls and runs their wobbles.
 */
#include "game/walls/blocks/block_wall.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/base/settings_store.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/core/layers.h"
#include "game/wall_meta/wall_prefs.h"
#include "game/wall_meta/wall_tuning.h"
#include "game/wall_meta/wall_types.h"
#include "game/walls/blocks/shared_wall_state.h"
#include "game/walls/blocks/wall_block_hit.h"
#include "game/walls/blocks/wall_block_preset.h"
#include "game/walls/blocks/wall_hash.h"
#include "game/walls/match/wall_collapse_fx.h"
#include "game/walls/match/wall_impact_fx.h"
#include "game/walls/mesh/wall_atlas.h"
#include "game/walls/mesh/wall_mesher.h"
#include "game/walls/wall_shot.h"

namespace game {

namespace {
constexpr std::string_view BevelKey = "Cheat_WallBevel";
}

REGISTER(BlockWall)

BlockWall::BlockWall() = default;
BlockWall::~BlockWall() = default;

// This is the live list, not a copy. Enabling or disabling a wall changes it, so a loop over it
// must do neither.
const std::vector<BlockWall*>& BlockWall::Active() { return SharedWallState::Current().Active; }

void BlockWall::OnEnable() {
    _shared = &SharedWallState::Current();
    _shared->Active.push_back(this);
}

void BlockWall::OnDisable() {
    // _shared is empty in a wall that was neither enabled nor hit, which has nothing to take back.
    if (!_shared) return;
    _shared->Wobbles.Clear(*this);
    std::erase(_shared->Active, this);
}

// The flush comes last, so that columns marked by the ticks are redrawn in the same frame. Metal
// skins run on unscaled time, wobbles and poses on scaled time.
void BlockWall::OnLateUpdate() {
    const Clock& clock = Clock::Current();
    _shared->Wobbles.Tick(*this, clock.GetDelta());
    _reactions.TickMetalSkins(clock.GetUnscaledDelta());
    _reactions.TickPoses(clock.GetDelta());
    // The switch is polled, since nothing tells the walls that it changed. Both sides are
    // booleans, so flipping the copy makes it equal to the setting. Before the first build the
    // difference is left standing and is picked up afterwards.
    if (_layout && WallBevel() != _wallBevel) {
        _wallBevel = !_wallBevel;
        std::ranges::fill(_model.Dirty, true);
    }
    FlushDirty();
}

// ---- building

void BlockWall::BuildPresentation(const WallLayout& layout, const WallBuildState& state, Material* material) {
    Build(layout, state, true, material, {.presentation = true});
}

// There are three kinds of build. The default makes renderers and colliders, a presentation makes
// renderers without colliders, and renderOnly makes neither, just an empty merged mesh that a
// later FlushDirty fills.
void BlockWall::Build(const WallLayout& layout, const WallBuildState& state, bool isPlayerWall, Material* material,
                      const WallBuildOptions& options) {
    if (_shared) _shared->Wobbles.Clear(*this);
    // The old renderers go before their meshes are released further down. The exchange empties
    // _parts first, so the parts of the new build start from a clean list.
    for (const Ref<SceneObject>& part : std::exchange(_parts, {}))
        if (part) part->DestroyNow();
    _layout.emplace(WallLayout(layout));  // The copy comes first, because the caller may have passed this wall's own.
    _state = state.Clone();
    _isPlayerWall = isPlayerWall;

    // The order matters from here on: LayBlocks reads the stored layout and state, the straight
    // boundaries are found from the laid blocks, and the meshes ask for those boundaries.
    _model.Fill(LayBlocks(*_layout, _state, options), _layout->Columns.size());
    _damage.Prepare();
    PrepareStraightBoundaries();

    _mesher = std::make_unique<WallMesher>(*this);
    _mergedMesh = options.renderOnly ? Make<Mesh>() : nullptr;
    // Every column gets a slot, so that a column number is also the index here. The slots stay
    // null when the columns are merged.
    _columnMeshes.assign(_model.ColumnBlocks.size(), nullptr);
    if (!options.renderOnly && !options.presentation) CreateColliders();
    if (options.renderOnly) return;
    CreateRenderers(material);
    // Draws the wall at once instead of waiting for the next late update.
    FlushDirty();
}

// The rough edge of a column changes with each pair of courses, which would bend a block that spans several pairs.
void BlockWall::PrepareStraightBoundaries() {
    _straightBoundaries.clear();
    for (const Block& block : _model.Blocks) {
        // Courses 0 and 1 form pair 0, courses 2 and 3 pair 1. A block at course 1 with span 2
        // covers courses 1 and 2, hence pairs 0 and 1, and is kept; at course 2 it would stay
        // within pair 1 and be skipped.
        const int32_t firstPair = block.Course / 2, lastPair = (block.Course + block.Span - 1) / 2;
        if (firstPair == lastPair) continue;
        const WallColumn& column = _layout->Columns[block.Column];
        const vec2 edges = column.CenterX + vec2(-0.5f, 0.5f) * column.Width;
        // A block that stops short of a column edge doesn't straighten it. An edge at 1.6 is
        // stored as 1600, because whole thousandths can be compared exactly where floats could
        // differ by rounding.
        for (int32_t pair = firstPair; pair <= lastPair; ++pair)
            for (const int side : {0, 1})
                if (IsWithin(block.LogicalX[side], edges[side], BlockTouchDistance))
                    _straightBoundaries.emplace_back(RoundToInteger(edges[side] * 1000), pair);
    }
    // IsStraightBoundary searches by halving, which needs this order. Duplicates from neighbouring
    // columns do no harm, since it asks just whether a pair is present.
    std::ranges::sort(_straightBoundaries);
}

// Children of the wall must be made here or below such a part, because the next build removes what
// _parts holds.
SceneObject& BlockWall::CreatePart(std::string name) {
    SceneObject& part = SceneObject::Create(std::move(name), &GetObject());
    _parts.emplace_back(&part);
    return part;
}

// The child sits at the block's centre, so its box is centred on zero. Setup gets the index that
// OnHit later takes. Without colliders a block's Hit stays unset, so code that uses it has to
// check.
void BlockWall::CreateColliders() {
    SceneObject& colliders = CreatePart("Colliders");
    for (int32_t i = 0; i < std::ssize(_model.Blocks); ++i) {
        SceneObject& object = SceneObject::Create("b", &colliders);
        object.SetLayer(CoverLayer);
        object.GetTransform().SetLocalPosition(_model.Blocks[i].Center);
        auto& collider = object.AddComponent<BoxCollider>();
        collider.SetBox(vec3(0), _model.Blocks[i].Size);
        _model.Blocks[i].Hit = &object.AddComponent<WallBlockHit>();
        _model.Blocks[i].Hit->Setup(*this, i, collider);
    }
}

void BlockWall::CreateRenderers(Material* material) {
    if (MergeColumns) {
        _mergedMesh = CreateRenderer("WallMesh", material);
        return;
    }
    // A column without blocks keeps a null mesh, which FlushDirty skips.
    for (size_t column = 0; column < _model.ColumnBlocks.size(); ++column)
        if (!_model.ColumnBlocks[column].empty())
            _columnMeshes[column] = CreateRenderer("Column" + std::to_string(column), material);
}

// The renderer is given a plain pointer. The caller has to store the returned mesh, which the wall
// needs again for each rebuild.
std::shared_ptr<Mesh> BlockWall::CreateRenderer(std::string name, Material* material) {
    SceneObject& object = CreatePart(std::move(name));
    object.SetLayer(CoverLayer);
    auto mesh = Make<Mesh>();
    auto& renderer = object.AddComponent<MeshRenderer>();
    renderer.SetMesh(mesh.get());
    renderer.SetSharedMaterial(material);
    return mesh;
}

// ---- questions

float BlockWall::ReductionOf(int32_t index) const { return WallTypes::Reduction(_model.Blocks[index].Level); }

float BlockWall::BlindLuckCapOf(int32_t index) const {
    return WallTypes::Part(_model.Blocks[index].Level, _model.Blocks[index].SectionCourse).BotBlindLuckCap;
}

vec3 BlockWall::BlockWorldCenter(int32_t index) const { return GetTransform().ToWorld(_model.Blocks[index].Center); }

int32_t BlockWall::BlockAt(const vec3& worldPoint) const {
    // Taking two components drops the depth, so the point is projected along the wall's own z
    // axis. Where faces overlap, the block with the lowest index wins.
    const vec2 point = GetTransform().ToLocal(worldPoint);
    for (int32_t i = 0; i < std::ssize(_model.Blocks); ++i)
        if (!_model.Blocks[i].Broken && RectOffset(point, _model.Blocks[i]) == vec2(0)) return i;
    return NoBlock;
}

Bounds BlockWall::WorldBoundsOf(const Block& block) const {
    return Bounds::Around(block.Center, block.Size).Transformed(GetTransform().GetMatrix());
}

// The result is empty when every block is broken, and also before the first build.
std::optional<Bounds> BlockWall::TryGetIntactWorldBounds() const {
    Bounds bounds;
    for (const Block& block : _model.Blocks)
        if (!block.Broken) bounds.Include(WorldBoundsOf(block));
    return bounds.IsEmpty() ? std::nullopt : std::optional(bounds);
}

bool BlockWall::OverlapsIntactBlock(const Bounds& worldBounds) const {
    return std::ranges::any_of(_model.Blocks, [&](const Block& block) {
        return !block.Broken && WorldBoundsOf(block).Intersects(worldBounds);
    });
}

// ---- hits

void BlockWall::OnHit(int32_t blockIndex, const vec3& worldPoint, const vec3& worldDirection) {
    if (_isPlayerWall == WallHitContext::ShooterIsPlayer()) return;
    const WallWeapon weapon = WallHitContext::Weapon();
    // A bullet can meet several blocks under one shot id, and just the first counts. The pellets
    // of a shotgun share an id too, but each of them does its own damage.
    if (WallHitContext::ShotId() == _lastShotId && weapon != WallWeapon::Shotgun) return;
    _lastShotId = WallHitContext::ShotId();
    ApplyImpact(blockIndex, worldPoint, worldDirection, weapon);
}

// Works on a wall that was never enabled too, as it fetches the shared state itself. An index that
// names no block is dropped without raising OnChanged.
void BlockWall::ApplyImpact(int32_t blockIndex, const vec3& worldPoint, const vec3& worldDirection, WallWeapon weapon) {
    if (blockIndex < 0 || blockIndex >= std::ssize(_model.Blocks)) return;
    const Transform& transform = GetTransform();
    const vec3 direction = Normalize(transform.DirectionToLocal(worldDirection));
    // The face is the side that the shot came from: a direction with z of -0.8 strikes the face
    // towards +z and gives 1, while a z of 0.8 or exactly 0 gives -1.
    const WallImpact impact{transform.ToLocal(worldPoint), direction, direction.z < 0 ? 1.f : -1.f, weapon,
                            transform.GetScale()};
    const WallMaterial material = MaterialOf(blockIndex);

    const int32_t broken = _damage.Hurt(blockIndex, impact);
    if (weapon == WallWeapon::Rifle && material != WallMaterial::Wood) {
        _reactions.StartRifleResponse(blockIndex, impact);
        StampScopeScar(impact.Point, impact.Face, material);
    }
    // Collapse follows the damage, because it depends on what has just broken. Its falls aren't
    // part of the count in broken, which goes to the impact effect.
    if (WallTuning::Current().CollapseEnabled) _damage.Collapse();

    _shared = &SharedWallState::Current();
    _shared->Wobbles.StartNearby(*this, worldPoint);
    // The pieces are queued before Launch gives them the direction of the shot.
    for (const int32_t fallen : _damage.Fallen()) ShowFall(fallen);
    WallCollapseFX::Launch(worldDirection);
    WallImpactFX::PlayImpact(ImpactFxPoint(worldPoint, blockIndex), material, weapon, broken, _isPlayerWall);
    // Listeners run last and see the final blocks, though the meshes still show the old ones until
    // the flush. The event comes even when nothing broke.
    OnChanged.Raise(*this);
}

void BlockWall::StampScopeScar(const vec3& localPoint, float face, WallMaterial material) {
    _reactions.StampScopeScar(localPoint, face, material, GetTransform().GetScale());
}

// A block that damage broke is just gone, without a piece that falls.
void BlockWall::ShowFall(int32_t index) const {
    constexpr float PieceScale = 0.98f;
    const Transform& transform = GetTransform();
    // A broken block keeps its size, place and look in the model, so the piece can still be made
    // from it.
    const Block& block = _model.Blocks[index];
    WallCollapseFX::Queue(BlockWorldCenter(index), block.Size * transform.GetScale() * PieceScale,
                          transform.GetRotation(), FaceCell(block, 1), BaseTint(block), block.Center.y,
                          transform.GetPosition().y);
}

// The player sees his wall from behind, so its effects appear on his side of it.
vec3 BlockWall::ImpactFxPoint(const vec3& worldPoint, int32_t index) const {
    constexpr float ImpactFxClearance = 0.1f;
    const Camera* camera = _isPlayerWall ? Camera::GetMain() : nullptr;
    if (!camera) return worldPoint;
    const Transform& transform = GetTransform();
    const Block& block = _model.Blocks[index];
    // With a block centred at z 0 and 0.2 deep, a camera at positive z puts the effect at 0.1 +
    // 0.1 = 0.2, and one behind puts it at -0.2. Across the face the point stays where the shot
    // struck.
    const float side = transform.ToLocal(camera->GetTransform().GetPosition()).z >= block.Center.z ? 1 : -1;
    const vec2 onFace = transform.ToLocal(worldPoint);
    return transform.ToWorld({onFace, block.Center.z + side * (block.Size.z / 2 + ImpactFxClearance)});
}

// ---- for the mesh

void BlockWall::FlushDirty() {
    // With no mark set this returns before it touches _mesher, which is null until the first
    // build.
    if (std::ranges::count(_model.Dirty, true) == 0) return;
    if (_model.RenderBoundsDirty) _mesher->PrepareRenderBounds();
    _model.RenderBoundsDirty = false;

    // One dirty column rebuilds the whole merged mesh. The loop below then finds no column meshes.
    if (_mergedMesh) _mesher->RebuildMerged(*_mergedMesh);
    for (int32_t column = 0; column < std::ssize(_model.Dirty); ++column)
        if (_model.Dirty[column] && _columnMeshes[column]) _mesher->RebuildColumn(column, *_columnMeshes[column]);
    // This wipes all marks, also one set during the rebuild, so code that runs there can't ask for
    // another redraw.
    std::ranges::fill(_model.Dirty, false);
}

bool BlockWall::IsStraightBoundary(int32_t thousandths, int32_t coursePair) const {
    return std::ranges::binary_search(_straightBoundaries, std::pair(thousandths, coursePair));
}

// Picks an atlas region for the whole piece and cuts out this block's share of it. The pairs hold
// a start in x and an end in y. A group narrower than the block is no use as a piece, so the
// block's own width stands in; metal keeps its group regardless.
vec4 BlockWall::FaceCell(const Block& block, float mirror) const {
    constexpr float Tiny = 1e-4f;
    const bool isMetal = block.Material == WallMaterial::Metal;
    const bool hasOwnWidth = !isMetal && block.GroupX1 - block.GroupX0 < block.Size.x - Tiny;
    const vec2 blockX(block.LeftEdge(), block.RightEdge());
    const vec2 blockY = block.Center.y + vec2(-0.5f, 0.5f) * block.Size.y;
    const vec2 groupX = hasOwnWidth ? blockX : vec2(block.GroupX0, block.GroupX1);
    const vec2 groupY = isMetal || block.SplitVertically ? vec2(block.GroupY0, block.GroupY1) : blockY;
    const float width = groupX.y - groupX.x, height = groupY.y - groupY.x;

    vec4 cell;
    if (isMetal) {
        // The seed comes from the group's corner and the column, not from the block, so that the
        // blocks of one sheet in a column pick the same region and their parts fit together.
        const int32_t seed = WallHash::Hash(WallHash::PointSeed(block.GroupX0, block.GroupY0) + block.Column * 131);
        cell = WallAtlas::Pick(block.Material, false, width, height, seed, block.Preset);
    } else {
        const bool hasOwnRegions =
            block.Preset && !(block.Preset->faceRegions.empty() && block.Preset->endRegions.empty());
        cell = WallAtlas::PickFace(block.Material, block.FaceCap && !hasOwnRegions, width, height, block.VisualSeed,
                                   block.Preset);
    }

    // For a group from 0 to 2 and a block from 0.5 to 1, this gives 0.25 to 0.5. Mirrored, it
    // measures from the right end and gives 0.5 to 0.75, so the picture runs the other way. Tiny
    // keeps an empty group from dividing by zero.
    const vec2 across = (mirror > 0 ? blockX - groupX.x : groupX.y - vec2(blockX.y, blockX.x)) / std::max(width, Tiny);
    const vec2 up = (blockY - groupY.x) / std::max(height, Tiny);
    return {Lerp(cell.x, cell.z, across.x), Lerp(cell.y, cell.w, up.x), Lerp(cell.x, cell.z, across.y),
            Lerp(cell.y, cell.w, up.y)};
}

ColorBytes BlockWall::BaseTint(const Block& block) {
    const bool hasOwnTint = block.Preset && block.Preset->overrideTint;
    return hasOwnTint ? ColorBytes(block.Preset->tint.WithAlpha(1)) : WallAtlas::Tint(block.Material);
}

// HasIntact has to be asked first, because it accepts NoBlock, while indexing the blocks with it
// would not work.
int32_t BlockWall::IfJoined(const Block& block, int32_t mate) const {
    return HasIntact(mate) && block.HasSkin() && _model.Blocks[mate].HasSkin() ? mate : NoBlock;
}

int32_t BlockWall::JoinedSideMate(const Block& block, bool right) const {
    return IfJoined(block, right ? block.JoinRight : block.JoinLeft);
}

float BlockWall::MaxPushDepth() { return WallTuning::Current().MaxPushDepth; }
float BlockWall::MaxTilt() { return WallTuning::Current().MaxTilt; }

bool BlockWall::WallBevel() { return WallPrefs::GetInt(BevelKey, 0) > 0; }

void BlockWall::SetWallBevel(int32_t value) {
    Application::Current().settingsStore->SetInt(BevelKey, value > 0 ? 1 : 0);
    // The value was written past WallPrefs, so its cache must be dropped before WallBevel can see
    // the change. Enabled walls then redraw in their next late update.
    WallPrefs::Invalidate();
}

}  // namespace game
