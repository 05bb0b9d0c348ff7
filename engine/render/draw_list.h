#pragma once
// Lists what one camera sees, in the order in which it is drawn: opaque surfaces by material and mesh, so that what
// usually lies nearer comes first, and then transparent ones from far to near.
#include <optional>
#include <vector>

#include "engine/render/frustum.h"
#include "engine/render/gpu.h"
#include "engine/space/shapes.h"

namespace engine {

class Renderer;

class DrawList {
public:
    // The place and the axes of the camera.
    struct Eye {
        vec3 position{0}, right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1};
        // A simplified mesh may stray by so many metres for each metre of its distance, or at least by
        // `leastTolerance`.
        float tolerancePerMetre = 0, leastTolerance = 0;
    };
    // Alone draws chosen renderers by themselves, even when they are merged with others.
    enum class Kind : uint8_t { Picture, Shadow, Alone };

    // Without a frustum everything is seen.
    void Begin(Kind kind, const Eye& eye, const std::optional<Frustum>& frustum = {});
    void Sort();

    Kind GetKind() const { return _kind; }
    const Eye& GetEye() const { return _eye; }
    uint64_t GetRound() const { return _round; }  // grows with each Begin

    bool MaySee(const Bounds& bounds) const { return !_frustum || _frustum->MayHold(bounds); }
    // Returns how many metres a simplified mesh in this box may stray from its true form.
    float GetTolerance(const Bounds& bounds) const;
    // Returns in which ring around the camera this box lies. Scenery is drawn from the inner rings to the outer ones, so
    // that the GPU computes no colours for what is hidden. With exact distances the order would change in every frame.
    int GetRing(const Bounds& bounds) const;

    // Adds a submesh with the material of this slot. Mesh, matrix and bones must stay as they are until it is drawn.
    void Add(const Renderer& owner, size_t slot, Mesh& mesh, size_t submesh, const mat4& matrix, const vec3& center,
             const Gpu::Bones* bones = nullptr);
    // Adds all submeshes.
    void Add(const Renderer& owner, Mesh& mesh, const mat4& matrix, const vec3& center,
             const Gpu::Bones* bones = nullptr);

    // Adds chosen triangles of a mesh whose vertices are in the world's space.
    void AddSelection(const Renderer& owner, size_t slot, Mesh& mesh, IndexSelection& selection);
    // Adds a box whose shader works on the opaque surfaces inside it. The camera may be inside the box too.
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
