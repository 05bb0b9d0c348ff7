#include "game/walls/blocks/block_wall.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/base/settings_store.h"
#include "engine/physics/collider.h"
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
#include "game/walls/mesh/wall_atlas.h"
#include "game/walls/mesh/wall_mesher.h"

namespace game {

namespace {
constexpr std::string_view BevelKey = "Cheat_WallBevel";
}

REGISTER(BlockWall)

BlockWall::BlockWall() = default;
BlockWall::~BlockWall() = default;

const std::vector<BlockWall*>& BlockWall::Active() { return SharedWallState::Current().Active; }

void BlockWall::OnEnable() {
    _shared = &SharedWallState::Current();
    _shared->Active.push_back(this);
}

void BlockWall::OnDisable() {
    ClearWobbles();
    if (_shared) std::erase(_shared->Active, this);
}

void BlockWall::OnLateUpdate() {
    const Clock& clock = Clock::Current();
    TickWobbles(clock.GetDelta());
    TickMetalSkins(clock.GetUnscaledDelta());
    TickPoses(clock.GetDelta());
    if (_layout && WallBevel() != _wallBevel) {
        _wallBevel = !_wallBevel;
        std::ranges::fill(_dirty, true);
    }
    FlushDirty();
}

// ---- building

void BlockWall::BuildPresentation(const WallLayout& layout, const WallBuildState& state, Material* material) {
    Build(layout, state, true, material, {.presentation = true});
}

void BlockWall::Build(const WallLayout& layout, const WallBuildState& state, bool isPlayerWall, Material* material,
                      const WallBuildOptions& options) {
    ClearWobbles();
    for (const Ref<SceneObject>& part : std::exchange(_parts, {}))
        if (part) part->DestroyNow();
    _layout.emplace(WallLayout(layout));  // The copy comes first, because the caller may have passed this wall's own.
    _state = state.Clone();
    _isPlayerWall = isPlayerWall;

    _blocks = LayBlocks(*_layout, _state, options);
    _intactCount = static_cast<int32_t>(_blocks.size());
    PrepareStraightBoundaries();
    _columnBlocks.assign(_layout->Columns.size(), {});
    for (int32_t i = 0; i < _intactCount; ++i) _columnBlocks[_blocks[i].Column].push_back(i);
    _contacts = LinkNeighbours(_blocks);
    PrepareDamageScratch();

    _mesher = std::make_unique<WallMesher>(*this);
    _renderBoundsDirty = true;
    _mergedMesh = options.renderOnly ? Make<Mesh>() : nullptr;
    _columnMeshes.assign(_columnBlocks.size(), nullptr);
    if (!options.renderOnly && !options.presentation) CreateColliders();
    if (!options.renderOnly) CreateRenderers(material);

    _dirty.clear();
    for (const std::vector<int32_t>& blocks : _columnBlocks) _dirty.push_back(!blocks.empty());
    if (!options.renderOnly) FlushDirty();
}

// The rough edge of a column changes with each pair of courses, which would bend a block that spans several pairs.
void BlockWall::PrepareStraightBoundaries() {
    _straightBoundaries.clear();
    for (const Block& block : _blocks) {
        const int32_t firstPair = block.Course / 2, lastPair = (block.Course + block.Span - 1) / 2;
        if (firstPair == lastPair) continue;
        const WallColumn& column = _layout->Columns[block.Column];
        const vec2 edges = column.CenterX + vec2(-0.5f, 0.5f) * column.Width;
        for (int32_t pair = firstPair; pair <= lastPair; ++pair)
            for (const int side : {0, 1})
                if (IsWithin(block.LogicalX[side], edges[side], BlockTouchDistance))
                    _straightBoundaries.emplace_back(RoundToInteger(edges[side] * 1000), pair);
    }
    std::ranges::sort(_straightBoundaries);
}

void BlockWall::PrepareDamageScratch() {
    for (std::vector<int32_t>* list : {&_brokenMetal, &_freshBroken, &_inRadius, &_queue}) {
        list->clear();
        list->reserve(_blocks.size());
    }
    _chipStamp.assign(_blocks.size(), 0);
    _reached.assign(_blocks.size(), false);
}

SceneObject& BlockWall::CreatePart(std::string name) {
    SceneObject& part = SceneObject::Create(std::move(name), &GetObject());
    _parts.emplace_back(&part);
    return part;
}

void BlockWall::CreateColliders() {
    SceneObject& colliders = CreatePart("Colliders");
    for (int32_t i = 0; i < std::ssize(_blocks); ++i) {
        SceneObject& object = SceneObject::Create("b", &colliders);
        object.SetLayer(CoverLayer);
        object.GetTransform().SetLocalPosition(_blocks[i].Center);
        auto& collider = object.AddComponent<BoxCollider>();
        collider.SetBox(vec3(0), _blocks[i].Size);
        _blocks[i].Hit = &object.AddComponent<WallBlockHit>();
        _blocks[i].Hit->Setup(*this, i, collider);
    }
}

void BlockWall::CreateRenderers(Material* material) {
    if (MergeColumns) {
        _mergedMesh = CreateRenderer("WallMesh", material);
        return;
    }
    for (size_t column = 0; column < _columnBlocks.size(); ++column)
        if (!_columnBlocks[column].empty())
            _columnMeshes[column] = CreateRenderer("Column" + std::to_string(column), material);
}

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

float BlockWall::ReductionOf(int32_t index) const { return WallTypes::Reduction(_blocks[index].Level); }

float BlockWall::BlindLuckCapOf(int32_t index) const {
    return WallTypes::Part(_blocks[index].Level, _blocks[index].SectionCourse).BotBlindLuckCap;
}

vec3 BlockWall::BlockWorldCenter(int32_t index) const { return GetTransform().ToWorld(_blocks[index].Center); }

int32_t BlockWall::BlockAt(const vec3& worldPoint) const {
    const vec2 point = GetTransform().ToLocal(worldPoint);
    for (int32_t i = 0; i < std::ssize(_blocks); ++i)
        if (!_blocks[i].Broken && RectOffset(point, _blocks[i]) == vec2(0)) return i;
    return NoBlock;
}

Bounds BlockWall::WorldBoundsOf(const Block& block) const {
    return Bounds::Around(block.Center, block.Size).Transformed(GetTransform().GetMatrix());
}

std::optional<Bounds> BlockWall::TryGetIntactWorldBounds() const {
    Bounds bounds;
    for (const Block& block : _blocks)
        if (!block.Broken) bounds.Include(WorldBoundsOf(block));
    return bounds.IsEmpty() ? std::nullopt : std::optional(bounds);
}

bool BlockWall::OverlapsIntactBlock(const Bounds& worldBounds) const {
    return std::ranges::any_of(
        _blocks, [&](const Block& block) { return !block.Broken && WorldBoundsOf(block).Intersects(worldBounds); });
}

// ---- for the mesh

void BlockWall::MarkDirty(int32_t column) {
    if (column >= 0 && column < std::ssize(_dirty)) _dirty[column] = true;
}

void BlockWall::MarkRenderContactsDirty(int32_t index) {
    MarkDirty(_blocks[index].Column);
    for (const int32_t contact : RenderContacts(index)) MarkDirty(_blocks[contact].Column);
}

void BlockWall::FlushDirty() {
    if (std::ranges::count(_dirty, true) == 0) return;
    if (_renderBoundsDirty) _mesher->PrepareRenderBounds();
    _renderBoundsDirty = false;

    if (_mergedMesh) _mesher->RebuildMerged(*_mergedMesh);
    for (int32_t column = 0; column < std::ssize(_dirty); ++column)
        if (_dirty[column] && _columnMeshes[column]) _mesher->RebuildColumn(column, *_columnMeshes[column]);
    std::ranges::fill(_dirty, false);
}

bool BlockWall::IsStraightBoundary(int32_t thousandths, int32_t coursePair) const {
    return std::ranges::binary_search(_straightBoundaries, std::pair(thousandths, coursePair));
}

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
        const int32_t place = RoundToInteger(block.GroupX0 * 100) + RoundToInteger(block.GroupY0 * 100) * 7919;
        const int32_t seed = WallHash::Hash(place + block.Column * 131);
        cell = WallAtlas::Pick(block.Material, false, width, height, seed, block.Preset);
    } else {
        const bool hasOwnRegions =
            block.Preset && !(block.Preset->faceRegions.empty() && block.Preset->endRegions.empty());
        cell = WallAtlas::PickFace(block.Material, block.FaceCap && !hasOwnRegions, width, height, block.VisualSeed,
                                   block.Preset);
    }

    const vec2 across = (mirror > 0 ? blockX - groupX.x : groupX.y - vec2(blockX.y, blockX.x)) / std::max(width, Tiny);
    const vec2 up = (blockY - groupY.x) / std::max(height, Tiny);
    return {Lerp(cell.x, cell.z, across.x), Lerp(cell.y, cell.w, up.x), Lerp(cell.x, cell.z, across.y),
            Lerp(cell.y, cell.w, up.y)};
}

ColorBytes BlockWall::BaseTint(const Block& block) {
    const bool hasOwnTint = block.Preset && block.Preset->overrideTint;
    return hasOwnTint ? ColorBytes(block.Preset->tint.WithAlpha(1)) : WallAtlas::Tint(block.Material);
}

int32_t BlockWall::JoinedSideMate(const Block& block, bool right) const {
    const auto hasSkin = [](const Block& of) { return !of.MetalTearing && !of.MetalSkinDropped; };
    const int32_t mate = right ? block.JoinRight : block.JoinLeft;
    return HasIntact(mate) && hasSkin(block) && hasSkin(_blocks[mate]) ? mate : NoBlock;
}

float BlockWall::MaxPushDepth() { return WallTuning::Current().MaxPushDepth; }
float BlockWall::MaxTilt() { return WallTuning::Current().MaxTilt; }

bool BlockWall::WallBevel() { return WallPrefs::GetInt(BevelKey, 0) > 0; }

void BlockWall::SetWallBevel(int32_t value) {
    Application::Current().settingsStore->SetInt(BevelKey, value > 0 ? 1 : 0);
    WallPrefs::Invalidate();
}

}  // namespace game
