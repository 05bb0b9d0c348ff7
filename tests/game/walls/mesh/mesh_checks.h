#pragma once
// Checks of a mesh that should be closed all round.
#include <gtest/gtest.h>

#include <span>

#include "engine/render/mesh.h"
#include "game/names.h"

namespace game {

// All numbers are finite, and each triangle is wound the way that its normal points.
testing::AssertionResult IsSound(const MeshData& mesh);

// Looks at each target along the direction, from far outside, and fails where the first thing seen is the back of a
// triangle. That happens through a gap, and at a face that is wound inward. With `mustHit` it also fails where nothing is seen.
testing::AssertionResult ShowsOnlyFronts(const MeshData& mesh, const vec3& direction, std::span<const vec3> targets,
                                         bool mustHit);

}  // namespace game
