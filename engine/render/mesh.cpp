/*
 * Joins and measures lists of vertices, and wraps them in a Mesh that knows when what it has
 * derived from them is out of date. Changes go through Edit, which raises the version, drops the
 * levels and marks the bounds as stale; GetLevels and GetBounds make theirs again when they are
 * next asked.
 */
#include "engine/render/mesh.h"

#include <algorithm>
#include <cassert>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/render/graphics.h"
#include "engine/render/mesh_levels.h"

namespace engine {

REGISTER(Mesh)

void MeshData::Clear() {
    positions.clear();
    normals.clear();
    uv.clear();
    uv2.clear();
    colors.clear();
    weights.clear();
    bindPoses.clear();
    boneNames.clear();
    blendShapes.clear();
    // One empty list stays, because code that builds shapes writes to submeshes[0] without adding
    // it first.
    submeshes.resize(1);
    submeshes[0].clear();
}

void MeshData::ShrinkToFit() {
    positions.shrink_to_fit();
    normals.shrink_to_fit();
    uv.shrink_to_fit();
    uv2.shrink_to_fit();
    colors.shrink_to_fit();
    weights.shrink_to_fit();
    for (auto& triangles : submeshes) triangles.shrink_to_fit();
}

size_t MeshData::CountTriangles() const {
    size_t corners = 0;
    for (const auto& triangles : submeshes) corners += triangles.size();
    return corners / 3;
}

void MeshData::RecalculateNormals() {
    normals.assign(positions.size(), vec3(0));
    for (const auto& triangles : submeshes) {
        for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
            const uint32_t a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
            // The cross product is as long as twice the triangle's area, so adding it without
            // normalizing gives larger triangles more weight.
            const vec3 normal = glm::cross(positions[b] - positions[a], positions[c] - positions[a]);
            normals[a] += normal;
            normals[b] += normal;
            normals[c] += normal;
        }
    }
    // The factor keeps the direction and lifts tiny sums: sides of 1 mm give a length of about
    // 1e-6, which becomes 1e-3.
    for (vec3& normal : normals) normal = Normalize(normal * 1e3f);
}

void MeshData::Append(const MeshData& other, const mat4& matrix, size_t submesh) {
    const size_t first = positions.size(), count = first + other.positions.size();
    // Fills the gaps on both sides. If 4 vertices without colours get 3 with colours, the list
    // first grows to 4 defaults and then takes the 3. A list that both lack stays empty.
    const auto append = [&]<class E>(std::vector<E>& list, const std::vector<E>& from, const E& missing) {
        if (list.empty() && from.empty()) return;
        list.resize(first, missing);
        list.insert(list.end(), from.begin(), from.end());
        list.resize(count, missing);
    };
    append(normals, other.normals, vec3(0, 1, 0));
    append(uv, other.uv, vec2(0));
    append(uv2, other.uv2, vec2(0));
    append(colors, other.colors, ColorBytes());
    append(weights, other.weights, BoneWeights());

    // The inverse transpose keeps normals upright on their surface when the matrix stretches
    // unevenly. They were copied unchanged above and are overwritten in place.
    const glm::mat3 normalMatrix = glm::transpose(glm::inverse(glm::mat3(matrix)));
    for (const vec3& position : other.positions) positions.push_back(vec3(matrix * vec4(position, 1)));
    for (size_t i = 0; i < other.normals.size(); ++i) normals[first + i] = Normalize(normalMatrix * other.normals[i]);

    // A mirrored piece keeps its front outside.
    const bool mirrored = glm::determinant(glm::mat3(matrix)) < 0;
    if (submeshes.size() < submesh + other.submeshes.size()) submeshes.resize(submesh + other.submeshes.size());
    for (size_t s = 0; s < other.submeshes.size(); ++s) {
        std::vector<uint32_t>& triangles = submeshes[submesh + s];
        const std::vector<uint32_t>& from = other.submeshes[s];
        for (size_t i = 0; i + 2 < from.size(); i += 3) {
            triangles.push_back(uint32_t(first) + from[i]);
            triangles.push_back(uint32_t(first) + from[mirrored ? i + 2 : i + 1]);
            triangles.push_back(uint32_t(first) + from[mirrored ? i + 1 : i + 2]);
        }
    }
}

float GetLargestScale(const mat4& matrix) {
    // The first three columns are where the axes of length 1 end up; the fourth, the translation,
    // stretches nothing.
    return std::max({glm::length(vec3(matrix[0])), glm::length(vec3(matrix[1])), glm::length(vec3(matrix[2]))});
}

// With a screen the levels are built while the mesh loads, so that its first picture isn't late.
void Mesh::SetAuthored(MeshData data) {
    data.ShrinkToFit();
    // Edit clears both flags and the old levels, so the flags must be set after it.
    Edit() = std::move(data);
    _isAuthored = _needsLevels = true;
    if (Application::Exists() && Graphics::Current().IsOpen()) GetLevels();
}

std::vector<MeshLevel> Mesh::BuildLevels() const { return SimplifySmoothMesh(*this); }

const std::vector<MeshLevel>& Mesh::GetLevels() {
    // The flag falls before the work, so an empty result isn't built again at the next call.
    if (std::exchange(_needsLevels, false)) {
        _levels = BuildLevels();
        for (MeshLevel& level : _levels) level.mesh->_isAuthored = true;
    }
    return _levels;
}

Mesh& Mesh::GetLevel(float tolerance) {
    Mesh* coarsest = this;
    // Errors grow along the list, so the last level that fits is the coarsest: of 0.001, 0.0018
    // and 0.00324, a tolerance of 0.002 takes the second. The next Edit destroys the level that is
    // returned.
    for (const MeshLevel& level : GetLevels())
        if (level.error <= tolerance) coarsest = level.mesh.get();
    return *coarsest;
}

MeshData& Mesh::Edit() {
    ++_version;
    _isAuthored = _needsLevels = false;
    _levels.clear();
    _boundsStale = true;
    return _data;
}

const Bounds& Mesh::GetBounds() const {
    if (_boundsStale) {
        _bounds = {};
        for (const vec3& position : _data.positions) _bounds.Include(position);
        _boundsStale = false;
    }
    return _bounds;
}

}  // namespace engine
