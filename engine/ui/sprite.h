#pragma once
// A sprite is a part of a texture, with its size, the point that lies on the object's place, and the borders that keep
// their size when it is stretched. Those of content/sprites are found by name; code may make others.
//
//     image.SetSprite(Sprites::Find("ui/panel"));
#include <filesystem>
#include <glm/vec4.hpp>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/base/map.h"
#include "engine/base/object.h"
#include "engine/ui/rect.h"

namespace engine {

class Texture;

class Sprite : public Object {
    REFLECTED(Sprite, Object)

public:
    // Units are those of the canvas; without a size, one pixel is one unit. Borders: left, bottom, right, top.
    struct Shape {
        glm::vec2 size{0};
        glm::vec2 pivot{0.5f};
        glm::vec4 border{0};
    };

    Sprite() = default;
    // `pixels` is the part of the texture, from its lower left corner.
    Sprite(std::shared_ptr<Texture> texture, const Rect& pixels, Shape shape);
    Sprite(std::shared_ptr<Texture> texture);

    // How content refers to one.
    static Sprite* FindByName(std::string_view name);

    Texture* GetTexture() const;
    const Rect& GetUv() const { return _uv; }
    glm::vec2 GetSize() const { return _shape.size; }
    glm::vec2 GetPivot() const { return _shape.pivot; }
    const glm::vec4& GetBorder() const { return _shape.border; }
    bool HasBorder() const { return _shape.border != glm::vec4(0); }

private:
    friend class Sprites;
    struct Page;

    std::shared_ptr<Page> _page;
    Rect _uv{glm::vec2(0), glm::vec2(1)};
    Shape _shape;
};

// The sprites that the build has drawn from content/sprites.
class Sprites {
public:
    // Reads the list; each atlas is read when it is first drawn.
    explicit Sprites(const std::filesystem::path& folder);
    ~Sprites();

    // By the name of the file without its ending: "ui/panel". None, and a line in the log, when there is no such sprite.
    static Sprite* Find(std::string_view name);
    Sprite* Get(std::string_view name) const;
    // Reads an atlas that hasn't been drawn yet, and returns it. Returns none when there is no such atlas left.
    Texture* ReadAhead() const;

private:
    std::vector<std::shared_ptr<Sprite::Page>> _pages;
    Map<std::string, std::unique_ptr<Sprite>> _sprites;
};

}  // namespace engine
