#pragma once
// What one camera sees, in the order in which it is drawn: opaque surfaces by material and mesh, then transparent ones
// from far to near.
#include <vector>

#include "engine/render/gpu.h"
#include "engine/space/shapes.h"

namespace engine {

class Renderer;

class DrawList {
public:
    // Where the camera is, for those who turn things towards it.
    struct Eye {
        vec3 position{0}, right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1};
    };
    enum class Kind : uint8_t { Picture, Shadow };

    void Begin(Kind kind, const Eye& eye);
    void Sort();

    Kind GetKind() const { return _kind; }
    const Eye& GetEye() const { return _eye; }

    // A submesh with the renderer's material of that slot. What is pointed to stays as it is until the camera is done.
    void Add(const Renderer& owner, size_t slot, Mesh& mesh, size_t submesh, const mat4& matrix, const vec3& center,
             const Gpu::Bones* bones = nullptr);
    // All submeshes.
    void Add(const Renderer& owner, Mesh& mesh, const mat4& matrix, const vec3& center,
             const Gpu::Bones* bones = nullptr);

    // A box whose shader works on what was drawn inside of it. It is drawn wherever the camera is, after all that is opaque.
    void AddVolume(const Renderer& owner, Mesh& box, const mat4& matrix);

    struct Item {
        uint64_t key;
        Gpu::Draw draw;
    };
    const std::vector<Item>& GetOpaque() const { return _opaque; }
    const std::vector<Item>& GetVolumes() const { return _volumes; }
    const std::vector<Item>& GetTransparent() const { return _transparent; }

private:
    Kind _kind = Kind::Picture;
    Eye _eye;
    Gpu::Draw MakeDraw(const Renderer& owner, size_t slot, Mesh& mesh, size_t submesh, const mat4& matrix) const;

    std::vector<Item> _opaque, _volumes, _transparent;
    uint32_t _lastPlace = 0;
};

}  // namespace engine
