#include "game/walls/procedural_cutout_wall.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"
#include "engine/tasks/waits.h"

namespace game {

void CutoutMaskSlot::Describe(Fields<CutoutMaskSlot>& fields) {
    FIELDS(name, maskTexture, sizeInMeters, offsetInMeters, rotation, isArray, arrayCount, arraySpacingInMeters);
    FIELDS(useRandom, randomScale, randomRotation, seed);
}

void EdgeMeshSlot::Describe(Fields<EdgeMeshSlot>& fields) {
    FIELDS(name, decorMesh, material, density, spacingInMeters, baseScale, offsetInMeters, rotation, useRandom);
    FIELDS(randomScale, randomRotation, randomOffset, seed);
}

REGISTER(ProceduralCutoutWall)
void ProceduralCutoutWall::Describe(Fields<ProceduralCutoutWall>& fields) {
    FIELDS(width, height, thickness, trimMode, trimMaterial, trimDepthOutset, trimWidthPadding, bottomTrimHeight);
    FIELDS(bottomTrimSink, topTrimHeight, edgeMeshSlots, enableFakeShadow, shadowMaterial);
    FIELDS(shadowPadding, shadowPaddingX, shadowYOffset, density, smoothEdges, smoothingIterations, smoothingStrength);
    FIELDS(cutoutThreshold, edgeMask, edgeWidthInMeters, windowSlot, additionalSlots, enableRuntimeCutouts);
    FIELDS(runtimeCutoutBatchDelay);
}

// ---- masks

namespace {

// 0 to 1, of one pixel.
float GetBrightness(const Texture* mask, const vec2& uv) {
    if (!mask) return 0;
    const vec2 pixel = glm::floor(uv * vec2(mask->GetWidth(), mask->GetHeight()));
    const Color color = mask->GetPixel(static_cast<int>(pixel.x), static_cast<int>(pixel.y));
    return 0.299f * color.r + 0.587f * color.g + 0.114f * color.b;
}

// Counter-clockwise.
vec2 RotatePoint(const vec2& point, float degrees) {
    const float sine = std::sin(glm::radians(degrees)), cosine = std::cos(glm::radians(degrees));
    return {point.x * cosine - point.y * sine, point.x * sine + point.y * cosine};
}

bool IsCutBy(const CutoutMaskSlot& slot, float threshold, const vec2& point) {
    if (!slot.maskTexture) return false;
    const vec2 count = slot.isArray ? slot.arrayCount : vec2(1);
    for (int i = 0; i < count.x; ++i)
        for (int j = 0; j < count.y; ++j) {
            float rotation = slot.rotation, scale = 1;
            if (slot.useRandom) {
                RandomStream random(slot.seed + 31 * i + 97 * j);
                scale += slot.randomScale * random.Range(-1.f, 1.f);
                rotation += slot.randomRotation * random.Range(-1.f, 1.f);
            }
            const vec2 size = slot.sizeInMeters * scale;
            if (size.x <= 1e-4f || size.y <= 1e-4f) continue;
            const vec2 center = slot.offsetInMeters + vec2(i, j) * slot.arraySpacingInMeters;
            const vec2 uv = RotatePoint(point - center, rotation) / size + 0.5f;
            const bool isInside = uv.x >= 0 && uv.x <= 1 && uv.y >= 0 && uv.y <= 1;
            if (isInside && GetBrightness(slot.maskTexture.Get(), uv) >= threshold) return true;
        }
    return false;
}

}  // namespace

bool ProceduralCutoutWall::IsPointMaskedByAuthor(const vec2& point) const {
    if (edgeMask && edgeWidthInMeters > 1e-3f) {
        const auto isCut = [&](float fromEnd) {
            return fromEnd <= edgeWidthInMeters &&
                   GetBrightness(edgeMask.Get(), {fromEnd / edgeWidthInMeters, point.y / height}) >= cutoutThreshold;
        };
        if (isCut(width / 2 + point.x) || isCut(width / 2 - point.x)) return true;
    }
    return IsCutBy(windowSlot, cutoutThreshold, point) ||
           std::ranges::any_of(additionalSlots,
                               [&](const CutoutMaskSlot& slot) { return IsCutBy(slot, cutoutThreshold, point); });
}

bool ProceduralCutoutWall::IsPointMasked(const vec2& localPoint) const {
    const auto isCut = [&](const RuntimeCutout& cutout) {
        const vec2 way = localPoint - cutout.position;
        return glm::dot(way, way) <= cutout.radius * cutout.radius;
    };
    return (enableRuntimeCutouts && std::ranges::any_of(_runtimeCutouts, isCut)) || IsPointMaskedByAuthor(localPoint);
}

// ---- cuts

void ProceduralCutoutWall::AddCutout(const vec3& worldPoint, float worldRadius) {
    const vec3 scale = glm::max(glm::abs(GetTransform().GetScale()), 1e-4f);
    AddCutoutLocal(GetTransform().ToLocal(worldPoint), worldRadius / ((scale.x + scale.y) / 2));
}

void ProceduralCutoutWall::AddCutoutLocal(const vec2& localPoint, float localRadius) {
    if (localRadius <= 0 || !enableRuntimeCutouts) return;
    _grid.CutCircle(localPoint, localRadius);
    RefreshCollider();
    _pendingRuntimeCutouts.push_back({localPoint, localRadius});
    StartBatch();
}

void ProceduralCutoutWall::ClearRuntimeCutouts(bool regenerate) {
    _runtimeCutouts.clear();
    _pendingRuntimeCutouts.clear();
    _grid = _uncut;
    if (regenerate) GenerateWall();
}

void ProceduralCutoutWall::StartBatch() {
    if (_isBatchWaiting || _pendingRuntimeCutouts.empty() || !IsActiveAndEnabled()) return;
    _isBatchWaiting = true;
    StartSequence(CutPending());
}

Task<> ProceduralCutoutWall::CutPending() {
    co_await Seconds(runtimeCutoutBatchDelay);
    _isBatchWaiting = false;
    _runtimeCutouts.insert(_runtimeCutouts.end(), _pendingRuntimeCutouts.begin(), _pendingRuntimeCutouts.end());
    _pendingRuntimeCutouts.clear();
    if (!_runtimeCutouts.empty()) GenerateWall();
}

void ProceduralCutoutWall::OnEnable() { StartBatch(); }

void ProceduralCutoutWall::OnDisable() {
    StopSequences();
    _isBatchWaiting = false;
}

// ---- the mesh

void ProceduralCutoutWall::OnCreate() {
    _uncut = CutoutGrid({width, height}, density);
    for (int row = 0; row < _uncut.GetRows(); ++row)
        for (int column = 0; column < _uncut.GetColumns(); ++column)
            if (IsPointMaskedByAuthor(_uncut.GetCellCenter(column, row))) _uncut.SetSolid(column, row, false);
    _grid = _uncut;
    for (const RuntimeCutout& cutout : _pendingRuntimeCutouts) _grid.CutCircle(cutout.position, cutout.radius);
    if (auto* renderer = GetComponent<MeshRenderer>()) {
        renderer->SetMesh(&_mesh);
        renderer->SetSharedMaterial(trimMaterial.Get(), 1);
    }
    GenerateWall();
}

void ProceduralCutoutWall::RefreshCollider() {
    if (auto* collider = GetComponent<MeshCollider>()) collider->SetForm(_grid.MakeCollision(thickness));
}

void ProceduralCutoutWall::GenerateWall() {
    RefreshCollider();
    CutoutGrid grid = _grid;
    if (smoothEdges) grid.Smooth(std::clamp(smoothingIterations, 1, 4), Clamp01(smoothingStrength));

    MeshData& mesh = _mesh.Edit();
    mesh.Clear();
    mesh.submeshes.resize(2);
    grid.AddSurface(thickness, mesh);
    AddTrims(grid);

    if (enableFakeShadow) MakeShadow(grid);
    if (!edgeMeshSlots.empty()) MakeDecorators(grid);
    ++_meshGenerationVersion;
}

namespace {

// A box with sharp edges; its texture coordinates are metres, in line with the space of the mesh.
void AddBox(MeshData& mesh, size_t submesh, const vec3& low, const vec3& high) {
    for (int axis = 0; axis < 3; ++axis)
        for (const float side : {-1.f, 1.f}) {
            vec3 normal(0), up(0);
            normal[axis] = side;
            up[axis == 1 ? 2 : 1] = 1;
            const vec3 right = glm::cross(normal, up);
            const uint32_t first = static_cast<uint32_t>(mesh.positions.size());
            for (const vec2 corner : {vec2(-1, -1), vec2(-1, 1), vec2(1, 1), vec2(1, -1)}) {
                const vec3 way = normal + right * corner.x + up * corner.y;
                const vec3 position = glm::mix(low, high, way * 0.5f + 0.5f);
                mesh.positions.push_back(position);
                mesh.normals.push_back(normal);
                mesh.uv.push_back({axis == 0 ? position.z : position.x, axis == 1 ? position.z : position.y});
            }
            for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) mesh.submeshes[submesh].push_back(first + corner);
        }
}

// Calls visit(first, last + 1) for every run of columns that stand in this row.
template <class Visit>
void ForEachRun(const CutoutGrid& grid, int row, const Visit& visit) {
    for (int first = 0, column = 0; column <= grid.GetColumns(); ++column) {
        if (grid.IsSolid(column, row)) continue;
        if (first < column) visit(first, column);
        first = column + 1;
    }
}

}  // namespace

void ProceduralCutoutWall::AddTrims(const CutoutGrid& grid) {
    const float depth = thickness / 2 + trimDepthOutset;
    const auto addBoxes = [&](int row, float low, float high) {
        ForEachRun(grid, row, [&](int first, int end) {
            AddBox(_mesh.Edit(), 1, {grid.GetX(first) - trimWidthPadding, low, -depth},
                   {grid.GetX(end) + trimWidthPadding, high, depth});
        });
    };
    if (trimMode == TrimMode::BottomOnly || trimMode == TrimMode::Both) {
        const float foot = enableFakeShadow ? std::min(shadowYOffset, 0.f) : 0;
        addBoxes(0, foot - std::max(bottomTrimSink, 0.002f), std::min(bottomTrimHeight, height));
    }
    // A little higher than the wall, so that the two tops don't fight.
    if (trimMode == TrimMode::TopOnly || trimMode == TrimMode::Both)
        addBoxes(grid.GetRows() - 1, height - topTrimHeight, height + 0.002f);
}

MeshRenderer& ProceduralCutoutWall::GetPart(const char* name, Mesh& mesh) {
    SceneObject* part = GetObject().Find(name);
    if (!part) {
        part = &SceneObject::Create(name, &GetObject());
        auto& renderer = part->AddComponent<MeshRenderer>();
        renderer.SetMesh(&mesh);
        renderer.castsShadow = false;
    }
    return *part->GetComponent<MeshRenderer>();
}

void ProceduralCutoutWall::MakeShadow(const CutoutGrid& grid) {
    MeshRenderer& renderer = GetPart("Shadow", _shadow);
    renderer.SetSharedMaterial(shadowMaterial.Get());

    MeshData& mesh = _shadow.Edit();
    mesh.Clear();
    const float depth = thickness / 2 + shadowPadding;
    ForEachRun(grid, 0, [&](int first, int end) {
        const uint32_t corner = static_cast<uint32_t>(mesh.positions.size());
        for (const float x : {grid.GetX(first) - shadowPaddingX, grid.GetX(end) + shadowPaddingX})
            for (const float side : {0.f, 1.f}) {
                mesh.positions.push_back({x, shadowYOffset, (side * 2 - 1) * depth});
                mesh.normals.push_back({0, 1, 0});
                mesh.uv.push_back({x / width + 0.5f, side});
            }
        for (const uint32_t index : {0, 1, 3, 0, 3, 2}) mesh.submeshes[0].push_back(corner + index);
    });
}

void ProceduralCutoutWall::MakeDecorators(const CutoutGrid& grid) {
    MeshRenderer& renderer = GetPart("_EdgeDecoratorsHolder", _decorators);
    MeshData& mesh = _decorators.Edit();
    mesh.Clear();
    mesh.submeshes.resize(edgeMeshSlots.size());
    const std::vector<CutoutGrid::Upright> uprights = grid.FindUprights();
    for (size_t s = 0; s < edgeMeshSlots.size(); ++s) {
        const EdgeMeshSlot& slot = edgeMeshSlots[s];
        renderer.SetSharedMaterial(slot.material.Get(), s);
        if (!slot.decorMesh || slot.density <= 0) continue;

        const float spacing = std::max(slot.spacingInMeters, 0.01f) / std::min(slot.density, 1.f);
        for (size_t run = 0; run < uprights.size(); ++run) {
            const CutoutGrid::Upright& upright = uprights[run];
            const vec2 way = upright.top - upright.bottom;
            const int count = std::max(1, static_cast<int>(glm::length(way) / spacing));
            for (int i = 0; i < count; ++i) {
                RandomStream random(10007 * (run + 1) + 101 * s + 313 * i + slot.seed);
                const auto stray = [&](const vec3& most) {
                    vec3 part(0);
                    for (int axis = 0; axis < 3 && slot.useRandom; ++axis) part[axis] = random.Range(-1.f, 1.f);
                    return part * most;
                };
                const vec3 position = vec3(upright.bottom + way * ((i + 0.5f) / count), 0) + slot.offsetInMeters +
                                      stray(slot.randomOffset);
                const quat rotation =
                    LookRotation({upright.side, 0, 0}) * Euler(slot.rotation + stray(slot.randomRotation));
                const vec3 scale = slot.baseScale + stray(slot.randomScale);
                mesh.Append(slot.decorMesh->GetData(),
                            glm::scale(glm::translate(mat4(1), position) * glm::mat4_cast(rotation), scale), s);
            }
        }
    }
}

}  // namespace game
