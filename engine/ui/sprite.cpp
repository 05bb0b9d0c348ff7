/*
 * Gives out sprites by name, each a part of a larger texture page with its shape. The constructor
 * of Sprites reads only the list; the pixels of a page are read when its texture is first asked
 * for, or earlier through ReadAhead. Sprites on one page share it, so it is read once for all of
 * them.
 */
#include "engine/ui/sprite.h"

#include <fstream>

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/render/texture.h"
#include "engine/ui/ui.h"

namespace engine {

REGISTER(Sprite)

// A texture that may still wait in a file.
struct Sprite::Page {
    std::filesystem::path file;
    glm::ivec2 size{0};
    Texture::Filter filter = Texture::Filter::Mipmaps;
    std::shared_ptr<Texture> texture;

    Texture* Get() {
        // The file holds bare pixels, and their size comes from the list. The texture is stored
        // only once it is filled, so after a failed read the page stays unread and the next call
        // tries again.
        if (!texture) {
            auto read = std::make_shared<Texture>(size.x, size.y);
            std::ifstream stream(file, std::ios::binary);
            const auto pixels = read->EditPixels();
            if (!stream.read(reinterpret_cast<char*>(pixels.data()), std::streamsize(pixels.size())))
                throw std::runtime_error("can't read " + file.string());
            read->filter = filter;
            texture = std::move(read);
        }
        return texture.get();
    }
};

Sprite::Sprite(std::shared_ptr<Texture> texture, const Rect& pixels, Shape shape) : _shape(shape) {
    const glm::vec2 size(texture->GetWidth(), texture->GetHeight());
    _uv = {pixels.min / size, pixels.max / size};
    // A shape without a size takes one unit for each pixel.
    if (_shape.size == glm::vec2(0)) _shape.size = pixels.GetSize();
    _page = std::make_shared<Page>();
    _page->texture = std::move(texture);
}
Sprite::Sprite(std::shared_ptr<Texture> texture)
    : Sprite(texture, {{0, 0}, {texture->GetWidth(), texture->GetHeight()}}, {}) {}

Sprite* Sprite::FindByName(std::string_view name) { return Ui::Current().GetSprites().Get(name); }
// The first call for a page waits for its file and throws if that can't be read.
Texture* Sprite::GetTexture() const { return _page ? _page->Get() : nullptr; }

Sprites::Sprites(const std::filesystem::path& folder) {
    const std::filesystem::path file = folder / "sprites.json";
    const Json list = ParseJson(ReadFile(file));
    for (const Json& height : list["heights"].GetList()) {
        // Named before the page is added, so numbering starts at page0.rgba. The order of the
        // heights is also what the "page" number of a sprite refers to.
        const std::string file = "page" + std::to_string(_pages.size()) + ".rgba";
        _pages.push_back(std::make_shared<Sprite::Page>());
        _pages.back()->file = folder / file;
        _pages.back()->size = {list["width"].GetInteger(), height.GetInteger()};
    }
    if (!_pages.empty())
        _pages.front()->filter = Texture::Filter::Linear;  // the title's: never small, and there at once
    auto number = [](const Json& numbers, size_t i) { return float(numbers.GetList().at(i).GetNumber()); };
    for (const auto& [name, entry] : list["sprites"].GetMap()) {
        auto sprite = std::make_unique<Sprite>();
        const Json &pixels = entry["pixels"], &pivot = entry["pivot"], &border = entry["border"];
        const glm::vec2 corner(number(pixels, 0), number(pixels, 1)), size(number(pixels, 2), number(pixels, 3));
        sprite->_page = _pages.at(size_t(entry["page"].GetInteger()));
        const glm::vec2 pageSize = sprite->_page->size;
        sprite->_uv = {corner / pageSize, (corner + size) / pageSize};
        // The scale is pixels per unit: 128 pixels at scale 2 make a size of 64.
        sprite->_shape = {size / float(entry["scale"].GetNumber()),
                          {number(pivot, 0), number(pivot, 1)},
                          {number(border, 0), number(border, 1), number(border, 2), number(border, 3)}};
        _sprites.Add(name, std::move(sprite));
    }
}
Sprites::~Sprites() = default;

Sprite* Sprites::Get(std::string_view name) const {
    const auto* sprite = _sprites.Find(name);
    return sprite ? sprite->get() : nullptr;
}

Texture* Sprites::ReadAhead() const {
    // Reads at most one page a call, the first without a texture, so a caller can spread the work
    // by calling until it gets null.
    const auto page = std::ranges::find(_pages, nullptr, &Sprite::Page::texture);
    return page == _pages.end() ? nullptr : (*page)->Get();
}

Sprite* Sprites::Find(std::string_view name) {
    Sprite* sprite = Ui::Current().GetSprites().Get(name);
    // Unlike Get and FindByName, which return null silently, this also logs the missing name.
    if (!sprite) Log::Error("there is no sprite " + std::string(name));
    return sprite;
}

}  // namespace engine
