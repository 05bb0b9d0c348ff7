/*
 * Holds a text with its settings, has a TextLayout read and arrange it, and draws the glyphs as
 * quads. GetLayout reads the text only when a change has made that necessary, while Place arranges
 * it for the present rectangle at each call. Drawing and character positions go through Place;
 * measuring needs only GetLayout. All of them share the one mutable _layout, so even const methods
 * write to it.
 */
#include "engine/ui/label.h"

#include "engine/base/register.h"
#include "engine/render/material.h"
#include "engine/render/texture.h"
#include "engine/ui/ui.h"

namespace engine {

REGISTER(TextStyle)
REGISTER(Label)

void TextStyle::Describe(Fields<TextStyle>& fields) {
    FIELDS(font, cut, characterSpacing, lineSpacing, outline, outlineColor, hasShadow, shadowOffset);
    FIELDS(shadowSoftness, shadowColor);
}

void Label::Describe(Fields<Label>& fields) {
    fields("text", &Label::_text);
    fields("readsTags", &Label::_readsTags);
    fields("style", &Label::_style);
    fields("fontSize", &Label::_fontSize);
    fields("minFontSize", &Label::_minFontSize);
    fields("hasAutomaticSize", &Label::_hasAutomaticSize);
    fields("bold", &Label::_isBold);
    fields("italic", &Label::_isItalic);
    fields("align", &Label::_align);
    fields("place", &Label::_place);
    fields("overflow", &Label::_overflow);
    fields("wraps", &Label::_wraps);
    fields("rightToLeft", &Label::_isRightToLeft);
    fields("margins", &Label::_margins);
    fields("characterSpacing", &Label::_characterSpacing);
    fields("lineSpacing", &Label::_lineSpacing);
}

// Fingers pass through a text to the control behind it, where a Graphic would catch them by
// default.
Label::Label() { SetCatchesPointers(false); }

// Pass true when something that GetLayout hands to SetText has changed: the text, the font, the
// cut or the reading of tags. Sizes, wrapping, margins and spacing come in later, with Arrange and
// Measure. Layout is requested either way, as the wanted size may be another.
void Label::Change(bool needsReading) {
    if (needsReading) _isRead = false;
    RequestDrawing();
    RequestLayout();
}

void Label::SetText(std::string text) {
    if (text == _text) return;
    _text = std::move(text);
    Change(true);
}
void Label::SetReadsTags(bool reads) {
    if (reads == _readsTags) return;
    _readsTags = reads;
    Change(true);
}
const TextStyle& Label::GetStyle() const { return _style ? *_style : Ui::Current().GetUsualStyle(); }
void Label::SetStyle(TextStyle* style) {
    if (_style == style) return;
    _style = style;
    Change(true);
}
// A style may leave its font out. The usual style must have one, because nothing else stands in
// for it.
const Font& Label::GetFont() const {
    const Font* font = GetStyle().font.Get();
    return font ? *font : *Ui::Current().GetUsualStyle().font;
}
void Label::SetBold(bool isBold) {
    if (_isBold == isBold) return;
    _isBold = isBold;
    Change(true);
}
void Label::SetItalic(bool isItalic) {
    if (_isItalic == isItalic) return;
    _isItalic = isItalic;
    Change(true);
}

void Label::SetFontSize(float size) {
    if (size == _fontSize) return;
    _fontSize = size;
    Change(false);
}
// The upper limit shares its field with the fixed size: after (12, 40), switching the automatic
// size off shows the text at 40.
void Label::SetAutomaticSize(float min, float max) {
    _minFontSize = min;
    _fontSize = max;
    _hasAutomaticSize = true;
    Change(false);
}
void Label::SetAutomaticSize(bool isAutomatic) {
    _hasAutomaticSize = isAutomatic;
    Change(false);
}
// An automatic size is known only after the text has been fitted, so this call arranges it.
float Label::GetShownFontSize() const { return _hasAutomaticSize ? Place().GetSize() : _fontSize; }
void Label::SetRightToLeft(bool isRightToLeft) {
    _isRightToLeft = isRightToLeft;
    Change(true);
}

void Label::SetAlign(TextAlign align, TextPlace place) {
    _align = align;
    _place = place;
    Change(false);
}
void Label::SetWraps(bool wraps) {
    if (_wraps == wraps) return;
    _wraps = wraps;
    Change(false);
}
void Label::SetOverflow(Overflow overflow) {
    if (_overflow == overflow) return;
    _overflow = overflow;
    Change(false);
}
void Label::SetMargins(glm::vec4 margins) {
    if (_margins == margins) return;
    _margins = margins;
    Change(false);
}
void Label::SetSpacing(float characters, float lines) {
    _characterSpacing = characters;
    _lineSpacing = lines;
    Change(false);
}
// No layout is requested, because Draw skips the hidden characters only after all have been
// arranged. A text can appear letter by letter without moving anything.
void Label::SetShownCharacters(int count) {
    if (count == _shownCharacters) return;
    _shownCharacters = count;
    RequestDrawing();
}

// Both spacings add to those of the style: 0.02 here and 0.05 there give 0.07.
TextFormat Label::GetFormat() const {
    const TextStyle& style = GetStyle();
    return {.size = _fontSize,
            .minSize = _hasAutomaticSize ? _minFontSize : 0,
            .wraps = _wraps,
            .rightToLeft = _isRightToLeft,
            .align = _align,
            .place = _place,
            .overflow = _overflow,
            .characterSpacing = _characterSpacing + style.characterSpacing,
            .lineSpacing = _lineSpacing + style.lineSpacing};
}

TextLayout& Label::GetLayout() const {
    if (!_isRead) {
        // The cut is a set of bits, and the label can only add to it: SetBold(false) doesn't make
        // a bold style thin.
        const int cut = GetStyle().cut | (_isBold ? Bold : 0) | (_isItalic ? Italic : 0);
        _layout.SetText(GetFont(), _text, FontCut(cut), _readsTags);
        _isRead = true;
    }
    return _layout;
}

TextLayout& Label::Place() const {
    TextLayout& layout = GetLayout();
    // Left and right together, then bottom and top.
    const glm::vec2 margins(_margins.x + _margins.z, _margins.y + _margins.w);
    layout.Arrange(GetFont(), GetFormat(), GetRect().GetSize() - margins);
    return layout;
}

std::string Label::GetPlainText() const { return GetLayout().GetPlainText(); }
int Label::GetCharacterCount() const { return GetLayout().GetCharacterCount(); }

glm::vec2 Label::GetPlaceOf(int character) const {
    const TextLayout& layout = Place();
    const Rect rect = GetRect().GetRect();
    // The same upper left corner inside the margins from which Draw places the glyphs. Half the
    // height of a capital lifts the point from the pen to the middle of the line.
    return glm::vec2(rect.min.x + _margins.x, rect.max.y - _margins.w) +
           layout.GetPen(GetFont(), GetFormat(), uint32_t(character)) +
           glm::vec2(0, GetFont().GetCapHeight() * layout.GetSize() / 2);
}

glm::vec2 Label::GetPreferredSize(float width) const {
    const glm::vec2 margins(_margins.x + _margins.z, _margins.y + _margins.w);
    // At a width of 200 with margins of 10 on each side, the text is measured at 180 and the 20
    // are added again afterwards.
    return GetLayout().Measure(GetFont(), GetFormat(), width - margins.x) + margins;
}

WantedSize Label::GetWantedSize(Axis axis) const {
    // Layout handles the horizontal axis first, so the rectangle already has its new width when
    // the height is asked for. The wanted width itself is that of the text without a limit.
    const float width = axis == Axis::Vertical ? GetRect().GetSize().x : TextLayout::Unlimited;
    return {0, GetPreferredSize(width)[int(axis)], -1};
}

void Label::OnRectChanged() {
    // The base class requests the drawing, which an override would otherwise lose.
    Graphic::OnRectChanged();
    if (_wraps) RequestLayout();  // its height follows from its width
}

void Label::Draw(UiBatch& picture, const Rect& rect) const {
    const TextStyle& style = GetStyle();
    const Font& font = GetFont();
    const glm::vec2 corner(rect.min.x + _margins.x, rect.max.y - _margins.w);
    // Called for its effect on _layout, which the loops below read directly.
    Place();

    struct Layer {
        glm::vec2 offset;  // em
        float growth, softness;
        const Color* color;  // none: that of the text
    };
    // From back to front: shadow, outline, text. Three is the most that the lines below fill in.
    Layer layers[3];
    int count = 0;
    const float outline = Font::ToGrowth(style.outline);
    // The shadow grows by the outline's width, so that it matches the outlined letter and not the
    // bare one.
    if (style.hasShadow)
        layers[count++] = {style.shadowOffset, outline, Font::ToGrowth(style.shadowSoftness), &style.shadowColor};
    if (style.outline > 0) layers[count++] = {glm::vec2(0), outline, 0, &style.outlineColor};
    layers[count++] = {glm::vec2(0), 0, 0, nullptr};

    // Layer by layer, so that the outline of a letter doesn't cover its neighbour.
    for (int i = 0; i < count; ++i) {
        const Layer& layer = layers[i];
        for (const TextLayout::Placed& placed : _layout.GetPlaced()) {
            // With a count of 3, the characters 0, 1 and 2 are drawn.
            if (int(placed.index) >= _shownCharacters) continue;
            const GlyphPicture& glyph = font.GetPicture(*placed.glyph);
            if (!glyph.texture) continue;
            // A tag's colour replaces the label's but is multiplied by its alpha, and the layers
            // behind follow: a tag at 0.5 in a label at 0.5 gives 0.25, and an outline at 0.8 then
            // gets 0.2. Fading the label thus fades everything in it.
            const Color text = placed.color ? placed.color->WithAlpha(placed.color->a * GetColor().a) : GetColor();
            Color color = layer.color ? layer.color->WithAlpha(layer.color->a * text.a) : text;
            color.a *= placed.alpha;
            if (color.a <= 0) continue;
            // Offsets are in em and follow each glyph's own size: 0.05 is 2 units at size 40, and
            // less where a tag makes the text smaller.
            const glm::vec2 pen = corner + placed.pen + layer.offset * placed.size;
            const glm::vec2 from = pen + glyph.min * placed.size, to = pen + glyph.max * placed.size;
            const ColorBytes bytes(color);
            const UiVertex corners[] = {
                {from, glyph.uvMin, bytes, layer.growth, layer.softness},
                {{from.x, to.y}, {glyph.uvMin.x, glyph.uvMax.y}, bytes, layer.growth, layer.softness},
                {to, glyph.uvMax, bytes, layer.growth, layer.softness},
                {{to.x, from.y}, {glyph.uvMax.x, glyph.uvMin.y}, bytes, layer.growth, layer.softness}};
            static constexpr uint16_t indices[] = {0, 1, 2, 0, 2, 3};
            picture.Add({glyph.texture, GetMaterial(), {}}, corners, indices);
        }
    }
}

}  // namespace engine
