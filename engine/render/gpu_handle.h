#pragma once
// A handle owns one object of the graphics driver. Textures, meshes and shaders may be destroyed at any time, even
// after the window. Their handles then put the object's name on a list, which is emptied while there is a context.
#include <memory>
#include <utility>
#include <vector>

namespace engine {

enum class GpuKind : unsigned char { Buffer, Texture, VertexArray, Framebuffer, Renderbuffer, Program };

struct GpuTrash {
    std::vector<std::pair<GpuKind, unsigned>> names;

    // Deletes the objects. Their context must be current.
    void Empty();
};

class GpuHandle {
public:
    GpuHandle() = default;
    GpuHandle(GpuKind kind, unsigned name, std::shared_ptr<GpuTrash> trash)
        : _trash(std::move(trash)), _name(name), _kind(kind) {}
    GpuHandle(GpuHandle&& other) noexcept
        : _trash(std::move(other._trash)), _name(std::exchange(other._name, 0)), _kind(other._kind) {}
    GpuHandle& operator=(GpuHandle&& other) noexcept {
        std::swap(_trash, other._trash);
        std::swap(_name, other._name);
        std::swap(_kind, other._kind);
        return *this;
    }
    ~GpuHandle() {
        if (_name) _trash->names.emplace_back(_kind, _name);
    }

    unsigned Get() const { return _name; }
    // False when the object belongs to an earlier context, where it can't be used any more.
    bool IsFrom(const std::shared_ptr<GpuTrash>& trash) const { return _name && _trash == trash; }

private:
    std::shared_ptr<GpuTrash> _trash;
    unsigned _name = 0;
    GpuKind _kind = GpuKind::Buffer;
};

}  // namespace engine
