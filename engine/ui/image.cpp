/*
 * Turns sprites and textures into triangles for a batch. An Image first fits its rectangle to the
 * sprite, then splits it at the sprite's borders into one cell or nine. Full cells go into the
 * batch as rectangles; at a partial fill each cell becomes a polygon that Cut trims and Add splits
 * into triangles. A RawImage is one plain rectangle. Setters that find a new value request
 * drawing, and a new sprite also requests layout, because the wanted size comes from it.
 */
#include "engine/ui/image.h"

#include <algorithm>
#include <cmath>

#include "engine/base/register.h"
#include "engine/render/material.h"
#include "engine/render/texture.h"

namespace engine {

REGISTER(Image)
REGISTER(RawImage)

void Image::Describe(Fields<Image>& fields) {
    fields("sprite", &Image::_sprite);
    fields("fillAmount", &Image::_fillAmount);
    fields("fillFrom", &Image::_fillFrom);
    fields("keepsAspect", &Image::_keepsAspect);
}

void Image::SetSprite(Sprite* sprite) {
    if (_sprite == sprite) return;
    _sprite = sprite;
    RequestDrawing();
    RequestLayout();
}
void Image::SetFillAmount(float amount) {
    amount = std::clamp(amount, 0.f, 1.f);
    if (amount == _fillAmount) return;
    _fillAmount = amount;
    RequestDrawing();
}
void Image::SetKeepsAspect(bool keeps) {
    if (_keepsAspect == keeps) return;
    _keepsAspect = keeps;
    RequestDrawing();
}
// A sprite with borders asks only for the room of the borders, as its middle can stretch: 10 on
// the left and 12 on the right give a preferred width of 22. Others ask for the sprite's own size.
// The flexible -1 has no effect in Layout::GetWantedSize, which takes the greatest value from 0
// up.
WantedSize Image::GetWantedSize(Axis axis) const {
    if (!_sprite) return {};
    const glm::vec4& border = _sprite->GetBorder();
    if (_sprite->HasBorder()) return {0, axis == Axis::Vertical ? border.y + border.w : border.x + border.z, -1};
    return {0, _sprite->GetSize()[int(axis)], -1};
}

namespace {

using Polygon = std::vector<UiVertex>;

// What lies on the side of the line to which `inside` points.
Polygon Cut(const Polygon& polygon, glm::vec2 point, glm::vec2 inside) {
    Polygon cut;
    for (size_t i = 0; i < polygon.size(); ++i) {
        const UiVertex &a = polygon[i], &b = polygon[(i + 1) % polygon.size()];
        // Distances from the line, positive on the kept side. `inside` needn't have length 1,
        // since only the signs and the ratio of the two count.
        const float da = glm::dot(a.position - point, inside), db = glm::dot(b.position - point, inside);
        if (da >= 0) cut.push_back(a);
        if ((da >= 0) == (db >= 0)) continue;
        // The edge crosses the line here: da = 3 and db = -1 give t = 0.75, three quarters of the
        // way to b. The signs differ at this point, so the divisor can't be 0.
        const float t = da / (da - db);
        UiVertex vertex = a;
        vertex.position = glm::mix(a.position, b.position, t);
        vertex.uv = glm::mix(a.uv, b.uv, t);
        cut.push_back(vertex);
    }
    return cut;
}

// Fans triangles out from the first corner: five corners give 0 1 2, 0 2 3 and 0 3 4. This needs a
// convex polygon, which a rectangle stays however often Cut trims it. One that was cut away wholly
// has no corners and adds nothing.
void Add(UiBatch& picture, const UiBatch::Look& look, const Polygon& polygon) {
    if (polygon.size() < 3) return;
    std::vector<uint16_t> indices;
    for (size_t i = 2; i < polygon.size(); ++i) indices.insert(indices.end(), {0, uint16_t(i - 1), uint16_t(i)});
    picture.Add(look, polygon, indices);
}

}  // namespace

void Image::Draw(UiBatch& picture, const Rect& whole) const {
    const UiBatch::Look look{_sprite ? _sprite->GetTexture() : nullptr, GetMaterial(), {}};
    const ColorBytes color(GetColor());
    if (color.a == 0 && !look.material) return;  // Such an image only catches fingers.
    Rect rect = whole;
    if (_keepsAspect && _sprite && !rect.IsEmpty()) {
        const glm::vec2 size = _sprite->GetSize(), room = rect.GetSize();
        // The smaller ratio fits both ways: a sprite of 100 by 50 in a room of 200 by 200 is
        // scaled by min(2, 4) = 2 to 200 by 100, which leaves 50 free above and below.
        const glm::vec2 fitted = size * std::min(room.x / size.x, room.y / size.y);
        rect.min += (room - fitted) * 0.5f;
        rect.max = rect.min + fitted;
    }
    const Rect uv = _sprite ? _sprite->GetUv() : Rect{};

    // Columns and rows of the picture: one, or three when it has borders.
    std::vector<glm::vec2> xs{{rect.min.x, uv.min.x}}, ys{{rect.min.y, uv.min.y}};  // place and uv
    if (_sprite && _sprite->HasBorder()) {
        const glm::vec4 border = _sprite->GetBorder();
        const glm::vec2 size = rect.GetSize();
        const glm::vec2 uvPerUnit = uv.GetSize() / _sprite->GetSize();
        // Borders shrink when they would leave less room between them than the picture does itself, or than a fifth:
        // small buttons have smaller corners.
        const glm::vec2 borders(border.x + border.z, border.y + border.w);
        // Borders of 20 and 20 in a sprite 100 wide take 0.4 of it, so the limit is 0.8. A
        // rectangle 40 wide then has 32 for them, s becomes 32 / 40 = 0.8, and each border is
        // drawn 16 wide.
        const glm::vec2 most = glm::max(borders / _sprite->GetSize(), glm::vec2(0.8f)) * size;
        // One scale for both axes keeps the corners' proportions. The 1e-3 avoids a division by 0
        // on an axis without borders.
        const float s = std::min({1.f, most.x / std::max(borders.x, 1e-3f), most.y / std::max(borders.y, 1e-3f)});
        // Only the place is scaled by s, not the uv, so a smaller corner still shows its whole
        // part of the texture.
        xs.push_back({rect.min.x + border.x * s, uv.min.x + border.x * uvPerUnit.x});
        xs.push_back({rect.max.x - border.z * s, uv.max.x - border.z * uvPerUnit.x});
        ys.push_back({rect.min.y + border.y * s, uv.min.y + border.y * uvPerUnit.y});
        ys.push_back({rect.max.y - border.w * s, uv.max.y - border.w * uvPerUnit.y});
    }
    xs.push_back({rect.max.x, uv.max.x});
    ys.push_back({rect.max.y, uv.max.y});

    for (size_t y = 0; y + 1 < ys.size(); ++y)
        for (size_t x = 0; x + 1 < xs.size(); ++x) {
            const glm::vec2 min(xs[x].x, ys[y].x), max(xs[x + 1].x, ys[y + 1].x);
            const glm::vec2 uvMin(xs[x].y, ys[y].y), uvMax(xs[x + 1].y, ys[y + 1].y);
            // A side without a border gives a column or row of no size.
            if (max.x <= min.x || max.y <= min.y) continue;
            if (_fillAmount == 1) {
                picture.AddRectangle(look, min, max, uvMin, uvMax, color);
                continue;
            }
            if (_fillAmount == 0) continue;
            const Polygon cell{{min, uvMin, color},
                               {{min.x, max.y}, {uvMin.x, uvMax.y}, color},
                               {max, uvMax, color},
                               {{max.x, min.y}, {uvMax.x, uvMin.y}, color}};
            // The fill is measured on the whole rectangle, not on the cell, so one line cuts all
            // nine cells alike. From the left at 0.25, a rectangle from 0 to 200 is cut at x = 50,
            // and cells beyond that vanish.
            const glm::vec2 size = rect.GetSize();
            switch (_fillFrom) {
                case FillFrom::Left:
                    Add(picture, look, Cut(cell, rect.min + size * _fillAmount, {-1, 0}));
                    break;
                case FillFrom::Right:
                    Add(picture, look, Cut(cell, rect.max - size * _fillAmount, {1, 0}));
                    break;
                case FillFrom::Bottom:
                    Add(picture, look, Cut(cell, rect.min + size * _fillAmount, {0, -1}));
                    break;
                case FillFrom::Top:
                    Add(picture, look, Cut(cell, rect.max - size * _fillAmount, {0, 1}));
                    break;
                default: {
                    // Two halves, each of at most half a turn.
                    const float way = _fillFrom == FillFrom::Clockwise ? 1.f : -1.f;
                    const glm::vec2 middle = rect.GetCenter();
                    const float turn = _fillAmount * 2 * 3.14159265f;
                    // Clockwise at 0.25 this is (0, 1), which leaves the upper right quarter of
                    // the first half. At 0.75 it is (0, -1) and leaves the lower left quarter of
                    // the second. Counterclockwise mirrors x.
                    const glm::vec2 edge(-std::cos(turn) * way, std::sin(turn));  // towards what is behind the hand
                    const Polygon first = Cut(cell, middle, {way, 0});
                    // A filled part of more than half a turn isn't convex, so it can't come from
                    // cuts of a single polygon. The first half is then added whole, and the hand
                    // cuts only the second.
                    if (_fillAmount <= 0.5f) {
                        Add(picture, look, Cut(first, middle, edge));
                    } else {
                        Add(picture, look, first);
                        Add(picture, look, Cut(Cut(cell, middle, {-way, 0}), middle, edge));
                    }
                }
            }
        }
}

// ---- RawImage

void RawImage::Describe(Fields<RawImage>& fields) {
    fields("texture", &RawImage::_texture);
    fields("uv", &RawImage::_uv);
}
void RawImage::SetTexture(Texture* texture) {
    if (_texture == texture) return;
    _texture = texture;
    RequestDrawing();
}
void RawImage::SetUv(const Rect& uv) {
    if (_uv == uv) return;
    _uv = uv;
    RequestDrawing();
}
void RawImage::Draw(UiBatch& picture, const Rect& rect) const {
    // Unlike an Image without a sprite, this draws nothing at all rather than a plain area of
    // colour.
    if (!_texture) return;
    picture.AddRectangle({_texture, GetMaterial(), {}}, rect.min, rect.max, _uv.min, _uv.max, ColorBytes(GetColor()));
}

}  // namespace engine
