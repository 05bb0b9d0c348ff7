#pragma once
// What one camera sees, in the order in which it is drawn: opaque surfaces by material and mesh, then transparent ones
// from far to near.
#include <optional>
#include <vector>

#include "engine/render/frustum.h"
#include "engine/render/gpu.h"
#include "engine/space/shapes.h"

namespace engine {

class Renderer;

class DrawList {
public:
    // Where the camera is, for those who turn things towards it.
    struct Eye {
        vec3 position{0}, right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1};
        // A mesh may stray by so many metres for each metre of its distance, and by `leastTolerance` anywhere.
        float tolerancePerMetre = 0, leastTolerance = 0;
    };
    // Alone is for chosen renderers that are drawn without the scenery that they belong to.
    enum class Kind : uint8_t { Picture, Shadow, Alone };

    // Without a frustum everything is seen.
    void Begin(Kind kind, const Eye& eye, const std::optional<Frustum>& frustum = {});
    void Sort();

    Kind GetKind() const { return _kind; }
    const Eye& GetEye() const { return _eye; }
    uint64_t GetRound() const { return _round; }  // grows with each Begin

    bool MaySee(const Bounds& bounds) const { return !_frustum || _frustum->MayHold(bounds); }
    // By how many metres a mesh in this box may stray from its true form without being noticed.
    float GetTolerance(const Bounds& bounds) const;

    // A submesh with the renderer's material of that slot. What is pointed to stays as it is until the camera is done.
    void Add(const Renderer& owner, size_t slot, Mesh& mesh, size_t submesh, const mat4& matrix, const vec3& center,
             const Gpu::Bones* bones = nullptr);
    // All submeshes.
    void Add(const Renderer& owner, Mesh& mesh, const mat4& matrix, const vec3& center,
             const Gpu::Bones* bones = nullptr);

    // Chosen triangles of a mesh that lies in the world.
    void AddSelection(const Renderer& owner, size_t slot, Mesh& mesh, IndexSelection& selection);
    // A box whose shader works on what was drawn inside of it. It is drawn wherever the camera is, after all that is opaque.
    void AddVolume(const Renderer& owner, Mesh& box, const mat4& matrix);

    struct Item {
        uint64_t key;
        Gpu::Draw draw;
    };
    std::vector<Item>& GetOpaque() { return _opaque; }
    const std::vector<Item>& GetVolumes() const { return _volumes; }
    std::vector<Item>& GetTransparent() { return _transparent; }

private:
    Gpu::Draw MakeDraw(const Renderer& owner, size_t slot, Mesh& mesh, size_t submesh, const mat4& matrix) const;
    void Add(const Gpu::Draw& draw, const vec3& center);

    Kind _kind = Kind::Picture;
    Eye _eye;
    std::optional<Frustum> _frustum;
    uint64_t _round = 0;
    std::vector<Item> _opaque, _volumes, _transparent;
};

}  // namespace engine
