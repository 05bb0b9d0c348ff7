/*
 * Keeps the list of shot holes in a wall and answers whether a point of it is cut away, by shots
 * or by masks. New holes first wait in a pending list; StartBatch starts one timed sequence, which
 * moves them to the list in use and makes the whole wall anew. GenerateWall asks IsPointMasked
 * about the middle of each cell, so pending holes don't show yet. Switching the wall off stops the
 * sequence but keeps the pending holes.
 */
#include "game/walls/procedural_cutout_wall.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"

namespace game {

REGISTER(ProceduralCutoutWall)
void ProceduralCutoutWall::Describe(Fields<ProceduralCutoutWall>& fields) {
    FIELDS(width, height, thickness, trimMode, trimMaterial, trimDepthOutset, trimWidthPadding, bottomTrimHeight);
    FIELDS(bottomTrimSink, topTrimHeight, edgeMeshSlots, enableFakeShadow, shadowMaterial);
    FIELDS(shadowPadding, shadowPaddingX, shadowYOffset, density, smoothEdges, smoothingIterations, smoothingStrength);
    FIELDS(cutoutThreshold, edgeMask, edgeWidthInMeters, windowSlot, additionalSlots, enableRuntimeCutouts);
    FIELDS(runtimeCutoutBatchDelay);
}

void ProceduralCutoutWall::OnCreate() {
    _meshRenderer = GetComponent<MeshRenderer>();
    _meshCollider = GetComponent<MeshCollider>();
    GenerateWall();
}

bool ProceduralCutoutWall::IsPointMasked(const vec2& localPoint) const {
    const auto isInside = [&](const RuntimeCutout& cutout) {
        const vec2 way = localPoint - cutout.position;
        return glm::dot(way, way) <= cutout.radius * cutout.radius;
    };
    if (enableRuntimeCutouts && std::ranges::any_of(_runtimeCutouts, isInside)) return true;

    if (edgeMask && edgeWidthInMeters > 1e-3f) {
        // Both ends read the same column at the same distance, which mirrors the mask. With an
        // edge 2 m wide, a point 0.5 m from either end reads u = 0.25.
        const auto isCut = [&](float fromEnd) {
            return fromEnd <= edgeWidthInMeters &&
                   GetPixelFromUV(edgeMask.Get(), {fromEnd / edgeWidthInMeters, localPoint.y / height}) >=
                       cutoutThreshold;
        };
        if (isCut(width / 2 + localPoint.x) || isCut(width / 2 - localPoint.x)) return true;
    }

    const auto isMasked = [&](const CutoutMaskSlot& slot) { return EvaluateSlot(slot, localPoint, cutoutThreshold); };
    return isMasked(windowSlot) || std::ranges::any_of(additionalSlots, isMasked);
}

// ---- cuts

void ProceduralCutoutWall::AddCutout(const vec3& worldPoint, float worldRadius) {
    const vec3 scale = glm::max(glm::abs(GetTransform().GetScale()), 1e-4f);
    // The radius is divided by the mean of the x and y scales, so the hole is round in the wall's
    // own space: 0.6 m at scales 2 and 4 becomes 0.2.
    AddCutoutLocal(GetTransform().ToLocal(worldPoint), worldRadius / ((scale.x + scale.y) / 2));
}

void ProceduralCutoutWall::AddCutoutLocal(const vec2& localPoint, float localRadius) {
    if (localRadius <= 0 || !enableRuntimeCutouts) return;
    _pendingRuntimeCutouts.push_back({localPoint, localRadius});
    StartBatch();
}

void ProceduralCutoutWall::ClearRuntimeCutouts(bool regenerate) {
    _runtimeCutouts.clear();
    _pendingRuntimeCutouts.clear();
    if (regenerate) GenerateWall();
}

void ProceduralCutoutWall::StartBatch() {
    if (_isBatchWaiting || _pendingRuntimeCutouts.empty() || !IsActiveAndEnabled()) return;
    _isBatchWaiting = true;
    StartSequence(CutPending());
}

Task<> ProceduralCutoutWall::CutPending() {
    co_await Seconds(runtimeCutoutBatchDelay);
    _runtimeCutouts.insert(_runtimeCutouts.end(), _pendingRuntimeCutouts.begin(), _pendingRuntimeCutouts.end());
    _pendingRuntimeCutouts.clear();
    _isBatchWaiting = false;
    // Both lists are empty here if ClearRuntimeCutouts ran during the wait; then nothing is
    // rebuilt.
    if (!_runtimeCutouts.empty()) GenerateWall();
}

// A wall that is switched off during a batch cuts the holes once it is back.
void ProceduralCutoutWall::OnEnable() { StartBatch(); }

void ProceduralCutoutWall::OnDisable() {
    StopSequences();
    // The stopped sequence can't reset this itself, and StartBatch would refuse each later batch
    // if it stayed true.
    _isBatchWaiting = false;
}

}  // namespace game
