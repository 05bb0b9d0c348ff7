#include "engine/render/mesh.h"

#include <cassert>

#include "engine/base/register.h"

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
    submeshes.resize(1);
    submeshes[0].clear();
}

void MeshData::RecalculateNormals() {
    normals.assign(positions.size(), vec3(0));
    for (const auto& triangles : submeshes) {
        for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
            const uint32_t a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
            const vec3 normal = glm::cross(positions[b] - positions[a], positions[c] - positions[a]);
            normals[a] += normal;
            normals[b] += normal;
            normals[c] += normal;
        }
    }
    for (vec3& normal : normals) normal = Normalize(normal * 1e3f);
}

void MeshData::Append(const MeshData& other, const mat4& matrix, size_t submesh) {
    const size_t first = positions.size(), count = first + other.positions.size();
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

MeshData& Mesh::Edit() {
    ++_version;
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
