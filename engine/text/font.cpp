/*
 * Finds, measures and draws characters with FreeType, each step at first use and then from a
 * cache. GetFaces opens the font files, GetGlyph picks the face that has a character and measures
 * it, and GetPicture turns that glyph's outline into a distance picture on a shared texture page.
 * All of them work on one Faces object, which const methods fill as well. A face's number ties the
 * steps together: 0 to 3 are the cuts, higher ones the fallbacks.
 */
#include "engine/text/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <array>
#include <cmath>
#include <deque>
#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "engine/base/register.h"
#include "engine/render/texture.h"
#include "engine/text/distance_field.h"
#include "engine/text/font_file.h"

namespace engine {

REGISTER(Font)
void Font::Describe(Fields<Font>& fields) { fields("files", &Font::_files); }
void Font::Files::Describe(Fields<Files>& fields) {
    FIELDS(regular, bold, italic, boldItalic, fallbacks, fallbackWeight);
}

namespace {

constexpr int PageSize = 1024;
constexpr char32_t Common = 0x530;  // Latin, Greek and Cyrillic have a table, the others a map

// Collects edges while FreeType walks an outline. FreeType passes the object back as a plain
// pointer, and a callback returns 0 to let the walk go on. It closes each contour with a last
// piece to its start, as DrawDistances needs.
class Outline {
public:
    // Straight pieces of the outline in pixels; `offset` moves them.
    static std::vector<OutlineEdge> Flatten(FT_Outline& outline, float scale, glm::vec2 offset) {
        Outline walk{scale, offset};
        FT_Outline_Funcs calls{};
        calls.move_to = [](const FT_Vector* to, void* self) {
            static_cast<Outline*>(self)->_pen = static_cast<Outline*>(self)->ToPixels(to);
            return 0;
        };
        calls.line_to = [](const FT_Vector* to, void* self) {
            static_cast<Outline*>(self)->Line(static_cast<Outline*>(self)->ToPixels(to));
            return 0;
        };
        calls.conic_to = [](const FT_Vector* control, const FT_Vector* to, void* self) {
            auto& walk = *static_cast<Outline*>(self);
            // The start is copied because Line moves the pen with each piece. At the last step t
            // is 1 and u is 0, so the curve ends exactly on its end point and the contour has no
            // gap.
            const glm::vec2 a = walk._pen, b = walk.ToPixels(control), c = walk.ToPixels(to);
            for (int i = 1; i <= Steps; ++i) {
                const float t = float(i) / Steps, u = 1 - t;
                walk.Line(a * (u * u) + b * (2 * u * t) + c * (t * t));
            }
            return 0;
        };
        calls.cubic_to = [](const FT_Vector* control1, const FT_Vector* control2, const FT_Vector* to, void* self) {
            auto& walk = *static_cast<Outline*>(self);
            const glm::vec2 a = walk._pen, b = walk.ToPixels(control1), c = walk.ToPixels(control2),
                            d = walk.ToPixels(to);
            for (int i = 1; i <= Steps; ++i) {
                const float t = float(i) / Steps, u = 1 - t;
                walk.Line(a * (u * u * u) + b * (3 * u * u * t) + c * (3 * u * t * t) + d * (t * t * t));
            }
            return 0;
        };
        FT_Outline_Decompose(&outline, &calls, &walk);
        return std::move(walk._edges);
    }

private:
    static constexpr int Steps = 4;

    Outline(float scale, glm::vec2 offset) : _scale(scale), _offset(offset) {}
    glm::vec2 ToPixels(const FT_Vector* point) const {
        return glm::vec2(float(point->x), float(point->y)) * _scale + _offset;
    }
    void Line(glm::vec2 to) {
        _edges.push_back({_pen, to});
        _pen = to;
    }

    float _scale;
    glm::vec2 _offset;
    glm::vec2 _pen{0};
    std::vector<OutlineEdge> _edges;
};

}  // namespace

// Glyph pictures stand in rows, from the bottom upwards.
struct Font::Page {
    // Pictures hold the bare address of the texture, which stays the same when the vector of pages
    // grows and moves its elements.
    std::unique_ptr<Texture> texture = std::make_unique<Texture>(PageSize, PageSize, Texture::Format::Distance);
    int x = 0, y = 0, rowHeight = 0;

    // Leaves x and y at the corner of the free spot; the caller moves x on once it has used them.
    // With x at 980, a width of 60 would reach 1040, so a new row begins above the tallest picture
    // of the old one.
    bool Place(int width, int height) {
        if (x + width > PageSize) {
            x = 0;
            y += rowHeight;
            rowHeight = 0;
        }
        if (y + height > PageSize) return false;
        rowHeight = std::max(rowHeight, height);
        return true;
    }
};

struct Font::Faces {
    struct Cut {
        std::array<const Glyph*, Common> common{};
        std::unordered_map<char32_t, const Glyph*> others;
    };

    // The library keeps the address of the stream.
    struct File {
        std::ifstream data;
        FT_StreamRec stream{};
    };

    // A deque, because adding to it leaves the earlier files, and so their streams, at their
    // addresses.
    std::deque<File> files;
    FT_Library library = nullptr;
    std::vector<FT_Face> faces;  // the four cuts, then the fallbacks
    std::array<Cut, 4> cuts;
    // Held by pointer, so that references from GetGlyph outlast the growth of the vector.
    std::vector<std::unique_ptr<Glyph>> glyphs;
    std::unordered_map<uint64_t, GlyphPicture> pictures;  // by face and index
    std::vector<Page> pages;
    float lineHeight = 0, capHeight = 0;

    // Runs before the members are destroyed, so the streams still exist while the library closes
    // its faces.
    ~Faces() { FT_Done_FreeType(library); }

    // By itself the library would map the whole file, and the pages that it has read would count as the game's memory.
    void Open(const std::string& name) {
        const std::filesystem::path file = FindFontFile(name);
        File& source = files.emplace_back(std::ifstream(file, std::ios::binary));
        // A file that didn't open gets size 0, so that opening the face fails below and the error
        // names the file.
        source.stream.size = source.data ? std::filesystem::file_size(file) : 0;
        source.stream.descriptor.pointer = &source.data;
        source.stream.read = [](FT_Stream stream, unsigned long offset, unsigned char* buffer, unsigned long count) {
            auto& data = *static_cast<std::ifstream*>(stream->descriptor.pointer);
            // A read that hit the end leaves the stream in a failed state, in which seekg would do
            // nothing.
            data.clear();
            data.seekg(static_cast<std::streamoff>(offset));
            // Without a count, the library only asks whether the place exists. Then 0 means yes.
            if (count == 0) return data ? 0ul : 1ul;
            data.read(reinterpret_cast<char*>(buffer), static_cast<std::streamsize>(count));
            return static_cast<unsigned long>(data.gcount());
        };
        FT_Open_Args arguments{};
        arguments.flags = FT_OPEN_STREAM;
        arguments.stream = &source.stream;
        FT_Face face;
        if (FT_Open_Face(library, &arguments, 0, &face))
            throw std::runtime_error("can't read the font " + file.string());
        faces.push_back(face);
    }
};

Font::Font() = default;
Font::Font(Files files) : _files(std::move(files)) {}
Font::~Font() = default;

Font::Faces& Font::GetFaces() const {
    if (_faces) return *_faces;
    auto faces = std::make_unique<Faces>();
    if (FT_Init_FreeType(&faces->library)) throw std::runtime_error("can't start the font library");
    // In the order of FontCut, since a cut is used as an index into the faces. A cut without a
    // file opens the regular again to keep its place.
    for (const std::string* cut : {&_files.regular, &_files.bold, &_files.italic, &_files.boldItalic})
        faces->Open(cut->empty() ? _files.regular : *cut);
    for (const std::string& fallback : _files.fallbacks) faces->Open(fallback);

    FT_Face regular = faces->faces[0];
    const float em = 1.0f / float(regular->units_per_EM);
    faces->lineHeight = float(regular->height) * em;
    faces->capHeight = 0.7f;
    // FreeType returns 0 for success. The top of the H above the baseline is the height of
    // capitals; 0.7 stays if it can't be loaded.
    if (!FT_Load_Char(regular, 'H', FT_LOAD_NO_SCALE))
        faces->capHeight = float(regular->glyph->metrics.horiBearingY) * em;
    // Stored only when everything has opened: after an exception the next call starts anew.
    _faces = std::move(faces);
    return *_faces;
}

// Leaves equal room above and below capitals: a line of 1.2 with capitals of 0.7 gives 0.95, so
// 0.25 remains on both sides.
float Font::GetAscent() const { return (GetFaces().lineHeight + GetFaces().capHeight) / 2; }
float Font::GetLineHeight() const { return GetFaces().lineHeight; }
float Font::GetCapHeight() const { return GetFaces().capHeight; }

const Glyph& Font::GetGlyph(char32_t character, FontCut cut) const {
    Faces& faces = GetFaces();
    Faces::Cut& known = faces.cuts[cut];
    // A reference to the slot itself, which is null at first sight and filled below.
    const Glyph*& glyph = character < Common ? known.common[character] : known.others[character];
    if (!glyph) {
        faces.glyphs.push_back(std::make_unique<Glyph>(MakeGlyph(character, cut)));
        glyph = faces.glyphs.back().get();
    }
    return *glyph;
}

Glyph Font::MakeGlyph(char32_t character, FontCut cut) const {
    const Faces& faces = GetFaces();
    auto find = [&](char32_t wanted) {
        Glyph glyph;
        // Tries the wanted cut, then the fallbacks, and skips the other cuts: for Bold the faces
        // are 1, 4, 5 and so on. Index 0 means that a face lacks the character.
        for (size_t face = cut; face < faces.faces.size(); face = std::max<size_t>(face + 1, 4)) {
            glyph.index = FT_Get_Char_Index(faces.faces[face], wanted);
            glyph.face = uint8_t(face);
            if (glyph.index) break;
        }
        return glyph;
    };
    Glyph glyph = find(character);
    if (!glyph.index) glyph = find(0xFFFD);
    FT_Face face = faces.faces[glyph.face];
    if (!FT_Load_Glyph(face, glyph.index, FT_LOAD_NO_SCALE))
        glyph.advance = float(face->glyph->metrics.horiAdvance) / float(face->units_per_EM);
    return glyph;
}

float Font::GetKerning(const Glyph& left, const Glyph& right) const {
    // Glyph indices mean something only within their own face, so a pair from two faces has no
    // kerning.
    if (left.face != right.face) return 0;
    FT_Face face = GetFaces().faces[left.face];
    if (!FT_HAS_KERNING(face)) return 0;
    FT_Vector kerning{0, 0};
    FT_Get_Kerning(face, left.index, right.index, FT_KERNING_UNSCALED, &kerning);
    return float(kerning.x) / float(face->units_per_EM);
}

const GlyphPicture& Font::GetPicture(const Glyph& glyph) const {
    auto& pictures = GetFaces().pictures;
    const uint64_t key = uint64_t(glyph.face) << 32 | glyph.index;
    const auto found = pictures.find(key);
    // Blanks are stored too and aren't loaded again. References into the map stay valid when it
    // grows.
    return found != pictures.end() ? found->second : pictures.emplace(key, DrawPicture(glyph)).first->second;
}

GlyphPicture Font::DrawPicture(const Glyph& glyph) const {
    Faces& faces = GetFaces();
    FT_Face face = faces.faces[glyph.face];
    // A space, for example, has no points and gets a picture without a texture.
    if (FT_Load_Glyph(face, glyph.index, FT_LOAD_NO_SCALE) || face->glyph->outline.n_points == 0) return {};

    constexpr float SpreadPixels = Spread * PictureSize;
    const float scale = float(PictureSize) / float(face->units_per_EM);
    FT_BBox box;
    FT_Outline_Get_CBox(&face->glyph->outline, &box);
    // Whole pixels, with 10 pixels of room on each side: at 2000 units an em, an xMin of 100 is
    // 3.2 pixels, less 10 is -6.8, and becomes -7.
    const glm::vec2 min = glm::floor(glm::vec2(float(box.xMin), float(box.yMin)) * scale - SpreadPixels);
    const glm::vec2 max = glm::ceil(glm::vec2(float(box.xMax), float(box.yMax)) * scale + SpreadPixels);
    const int width = int(max.x - min.x), height = int(max.y - min.y);

    // Only the last page is tried. A picture too tall even for an empty page stays blank.
    if (faces.pages.empty() || !faces.pages.back().Place(width, height)) {
        faces.pages.emplace_back();
        if (!faces.pages.back().Place(width, height)) return {};
    }
    Page& page = faces.pages.back();
    const bool isFallback = glyph.face >= 4;
    // Moving by -min puts the corner of the box at the picture's origin. The outline lies in the
    // face's only glyph slot, so no other glyph of this face may be loaded before this. A
    // fallbackWeight of 0.012 grows strokes by 0.768 pixels.
    const auto pixels = DrawDistances(Outline::Flatten(face->glyph->outline, scale, -min), width, height, SpreadPixels,
                                      isFallback ? _files.fallbackWeight * PictureSize : 0);
    page.texture->SetPixels(page.x, page.y, width, height, pixels);

    const GlyphPicture picture{page.texture.get(), min / float(PictureSize), max / float(PictureSize),
                               glm::vec2(page.x, page.y) / float(PageSize),
                               glm::vec2(page.x + width, page.y + height) / float(PageSize)};
    // Must follow the texture coordinates above, which still need the old x.
    page.x += width;
    return picture;
}

}  // namespace engine
