// Draws all SVG files below a folder into a few big pictures, and a list of what is where. Part of the build.
//
//     draw_sprites content/sprites build/dev/sprites
//
// A sprite is named after its file ("ui/panel"). Its size is that of the SVG, in units of the screen. The root element
// may say more:
//     data-border="24"  or "left bottom right top": what keeps its size when the picture is stretched
//     data-pivot="0.5 0": the point that lies on the object's place, from the lower left corner; the middle if left out
//     data-scale="2": pixels a unit, for what is shown enlarged
// Those in the folder "title" have a small page to themselves: the first thing that the game draws. Those in the folder
// "textures" are no sprites: each gets a file of its own, which an SvgTexture reads.
#include <librsvg/rsvg.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>
#include <string>
#include <vector>

namespace fs = std::filesystem;

namespace {

constexpr int PageSize = 2048;
constexpr int Cell = 8;  // Pictures share no cell of the page, so that its copies down to an eighth don't mix them.
constexpr int Edge = Cell / 2;  // around each picture, at least
constexpr int Bleed = 4;        // how far colours run on into what is transparent

struct Picture {
    std::string name;
    int width = 0, height = 0;  // pixels
    double scale = 1;
    std::vector<uint8_t> pixels;  // red, green, blue, straight alpha; rows from the bottom upwards
    std::array<double, 4> border{};
    std::array<double, 2> pivot{0.5, 0.5};
    int page = 0, x = 0, y = 0;
};

// How much of the page a picture of this width or height takes.
int ToCells(int size) { return (size + 2 * Edge + Cell - 1) / Cell * Cell; }

std::vector<double> ReadNumbers(const std::string& root, const std::string& attribute) {
    const auto start = root.find(attribute + "=\"");
    if (start == root.npos) return {};
    const auto value = start + attribute.size() + 2;
    std::istringstream text(root.substr(value, root.find('"', value) - value));
    std::vector<double> numbers;
    for (double number; text >> number;) numbers.push_back(number);
    if (numbers.empty() || !text.eof()) throw std::runtime_error(attribute + " must hold numbers");
    return numbers;
}

// Transparent pixels take the colour of their neighbours: otherwise edges darken when the picture is scaled.
void BleedColors(Picture& picture) {
    std::vector<uint8_t> known(size_t(picture.width) * picture.height);
    for (size_t i = 0; i < known.size(); ++i) known[i] = picture.pixels[i * 4 + 3] != 0;
    for (int pass = 0; pass < Bleed; ++pass) {
        std::vector<uint8_t> next = known;
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x) {
                const size_t here = size_t(y) * picture.width + x;
                if (known[here]) continue;
                int sum[3] = {}, count = 0;
                for (int dy = -1; dy <= 1; ++dy)
                    for (int dx = -1; dx <= 1; ++dx) {
                        if (x + dx < 0 || y + dy < 0 || x + dx >= picture.width || y + dy >= picture.height) continue;
                        const size_t there = size_t(y + dy) * picture.width + x + dx;
                        if (!known[there]) continue;
                        for (int c = 0; c < 3; ++c) sum[c] += picture.pixels[there * 4 + c];
                        ++count;
                    }
                if (!count) continue;
                for (int c = 0; c < 3; ++c) picture.pixels[here * 4 + c] = uint8_t(sum[c] / count);
                next[here] = 1;
            }
        known = std::move(next);
    }
}

Picture Draw(const fs::path& file, std::string name) {
    std::ifstream stream(file);
    std::string text{std::istreambuf_iterator<char>(stream), {}};
    const auto start = text.find("<svg");
    if (start == text.npos) throw std::runtime_error("no <svg> element");
    const std::string root = text.substr(start, text.find('>', start) - start);

    Picture picture;
    picture.name = std::move(name);
    if (auto border = ReadNumbers(root, "data-border"); border.size() == 1)
        picture.border.fill(border[0]);
    else if (border.size() == 4)
        std::ranges::copy(border, picture.border.begin());
    else if (!border.empty())
        throw std::runtime_error("data-border must hold one or four numbers");
    if (auto pivot = ReadNumbers(root, "data-pivot"); pivot.size() == 2)
        picture.pivot = {pivot[0], pivot[1]};
    else if (!pivot.empty())
        throw std::runtime_error("data-pivot must hold two numbers");
    if (auto scale = ReadNumbers(root, "data-scale"); !scale.empty()) picture.scale = scale[0];

    GError* error = nullptr;
    RsvgHandle* handle = rsvg_handle_new_from_file(file.c_str(), &error);
    if (!handle) throw std::runtime_error(error->message);
    double width, height;
    if (!rsvg_handle_get_intrinsic_size_in_pixels(handle, &width, &height))
        throw std::runtime_error("width and height must be numbers");
    picture.width = int(std::lround(width * picture.scale));
    picture.height = int(std::lround(height * picture.scale));
    const int largest = picture.name.starts_with("textures/") ? PageSize : PageSize - 2 * Edge;
    if (picture.width < 1 || picture.height < 1 || picture.width > largest || picture.height > largest)
        throw std::runtime_error("too small or too big");

    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, picture.width, picture.height);
    cairo_t* context = cairo_create(surface);
    const RsvgRectangle viewport{0, 0, double(picture.width), double(picture.height)};
    if (!rsvg_handle_render_document(handle, context, &viewport, &error)) throw std::runtime_error(error->message);
    cairo_surface_flush(surface);
    const uint8_t* rows = cairo_image_surface_get_data(surface);
    const int stride = cairo_image_surface_get_stride(surface);
    picture.pixels.resize(size_t(picture.width) * picture.height * 4);
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            const auto from = reinterpret_cast<const uint32_t*>(rows + size_t(picture.height - 1 - y) * stride)[x];
            const int alpha = int(from >> 24);
            uint8_t* to = &picture.pixels[(size_t(y) * picture.width + x) * 4];
            for (int c = 0; c < 3; ++c) {
                const int value = int(from >> (16 - 8 * c) & 0xFF);
                to[c] = uint8_t(alpha ? std::min(255, (value * 255 + alpha / 2) / alpha) : 0);
            }
            to[3] = uint8_t(alpha);
        }
    cairo_destroy(context);
    cairo_surface_destroy(surface);
    g_object_unref(handle);
    BleedColors(picture);
    return picture;
}

// Rows of pictures, the high ones first; what is in one folder stays together. Returns the heights of the pages.
std::vector<int> Place(std::vector<Picture>& pictures) {
    auto folder = [](const Picture& picture) { return picture.name.substr(0, picture.name.find('/')); };
    auto isTitle = [&](const Picture& picture) { return folder(picture) == "title"; };
    std::ranges::sort(pictures, [&](const Picture& a, const Picture& b) {
        return std::tuple(!isTitle(a), folder(a), -a.height, a.name) <
               std::tuple(!isTitle(b), folder(b), -b.height, b.name);
    });
    std::vector<int> heights(1);
    int x = 0, y = 0, rowHeight = 0;
    const Picture* last = nullptr;
    for (Picture& picture : pictures) {
        const int width = ToCells(picture.width), height = ToCells(picture.height);
        if (x + width > PageSize) {
            x = 0;
            y += rowHeight;
            rowHeight = 0;
        }
        if (y + height > PageSize || (last && isTitle(*last) && !isTitle(picture))) {
            heights.push_back(0);
            x = y = 0;
            rowHeight = 0;
        }
        picture.page = int(heights.size()) - 1;
        picture.x = x + Edge;
        picture.y = y + Edge;
        x += width;
        rowHeight = std::max(rowHeight, height);
        heights.back() = y + rowHeight;
        last = &picture;
    }
    return heights;
}

void WritePage(const fs::path& file, const std::vector<Picture>& pictures, int page, int height) {
    std::vector<uint8_t> pixels(size_t(PageSize) * height * 4);
    for (const Picture& picture : pictures) {
        if (picture.page != page) continue;
        // The outermost pixels are repeated around the picture.
        for (int y = -Edge; y < ToCells(picture.height) - Edge; ++y)
            for (int x = -Edge; x < ToCells(picture.width) - Edge; ++x) {
                const int fromX = std::clamp(x, 0, picture.width - 1), fromY = std::clamp(y, 0, picture.height - 1);
                std::copy_n(&picture.pixels[(size_t(fromY) * picture.width + fromX) * 4], 4,
                            &pixels[(size_t(picture.y + y) * PageSize + picture.x + x) * 4]);
            }
    }
    std::ofstream(file, std::ios::binary)
        .write(reinterpret_cast<const char*>(pixels.data()), std::streamsize(pixels.size()));
}

// The file holds the width and the height as 32-bit numbers, and then the pixels.
bool WriteTexture(const fs::path& file, const Picture& picture) {
    fs::create_directories(file.parent_path());
    const int32_t size[] = {picture.width, picture.height};
    std::ofstream stream(file, std::ios::binary);
    stream.write(reinterpret_cast<const char*>(size), sizeof(size));
    stream.write(reinterpret_cast<const char*>(picture.pixels.data()), std::streamsize(picture.pixels.size()));
    return bool(stream.flush());
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 3) {
        std::cerr << "usage: draw_sprites FOLDER_OF_SVG_FILES OUTPUT_FOLDER\n";
        return 2;
    }
    const fs::path source = arguments[1], target = arguments[2];
    std::vector<Picture> pictures;
    bool failed = false;
    for (const auto& entry : fs::recursive_directory_iterator(source)) {
        if (entry.path().extension() != ".svg") continue;
        try {
            Picture picture =
                Draw(entry.path(), entry.path().lexically_relative(source).replace_extension().generic_string());
            if (!picture.name.starts_with("textures/"))
                pictures.push_back(std::move(picture));
            else if (!WriteTexture(target / (picture.name + ".rgba"), picture))
                throw std::runtime_error("can't write its texture");
        } catch (const std::exception& error) {
            std::cerr << entry.path().string() << ": " << error.what() << "\n";
            failed = true;
        }
    }
    if (failed) return 1;

    fs::create_directories(target);
    const std::vector<int> heights = Place(pictures);

    std::ofstream list(target / "sprites.json");
    list << "{ \"width\": " << PageSize << ", \"heights\": [";
    for (int page = 0; page < int(heights.size()); ++page) {
        WritePage(target / ("page" + std::to_string(page) + ".rgba"), pictures, page, heights[page]);
        list << (page ? ", " : "") << heights[page];
    }
    list << "], \"sprites\": {";
    const char* separator = "\n";
    for (const Picture& picture : pictures) {
        list << separator << "  \"" << picture.name << "\": { \"page\": " << picture.page << ", \"pixels\": ["
             << picture.x << ", " << picture.y << ", " << picture.width << ", " << picture.height
             << "], \"scale\": " << picture.scale << ", \"pivot\": [" << picture.pivot[0] << ", " << picture.pivot[1]
             << "], \"border\": [" << picture.border[0] << ", " << picture.border[1] << ", " << picture.border[2]
             << ", " << picture.border[3] << "] }";
        separator = ",\n";
    }
    list << "\n} }\n";
    list.close();
    return list ? 0 : 1;
}
