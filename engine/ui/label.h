#pragma once
// A text on a canvas. Tags in it change colour, size and cut (engine/text/text_layout.h).
#include "engine/text/text_layout.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text_style.h"

namespace engine {

class Label : public Graphic {
    REFLECTED(Label, Graphic)
    static void Describe(Fields<Label>& fields);

public:
    Label();

    const std::string& GetText() const { return _text; }
    void SetText(std::string text);
    std::string GetPlainText() const;  // without tags

    void SetReadsTags(bool reads);  // Switch this off for texts that the player typed.

    // Returns the game's usual style unless another is set.
    const TextStyle& GetStyle() const;
    void SetStyle(TextStyle* style);  // null for the usual one
    const Font& GetFont() const;
    // Both add to the cut that the style has.
    void SetBold(bool isBold);
    void SetItalic(bool isItalic);

    // ---- size of the font, in the canvas's units

    float GetFontSize() const { return _fontSize; }
    void SetFontSize(float size);  // the greatest one when the size is automatic
    // The greatest size between the two at which the text fits its rectangle.
    void SetAutomaticSize(float min, float max);
    void SetAutomaticSize(bool isAutomatic);  // within the limits that it has
    bool HasAutomaticSize() const { return _hasAutomaticSize; }
    float GetShownFontSize() const;  // the one that was found

    // ---- how it lies in its rectangle

    void SetAlign(TextAlign align, TextPlace place);
    TextAlign GetAlign() const { return _align; }
    TextPlace GetPlace() const { return _place; }
    bool Wraps() const { return _wraps; }
    void SetWraps(bool wraps);
    void SetOverflow(Overflow overflow);
    void SetMargins(glm::vec4 margins);  // left, bottom, right, top
    void SetRightToLeft(bool isRightToLeft);
    float GetCharacterSpacing() const { return _characterSpacing; }
    float GetLineSpacing() const { return _lineSpacing; }
    void SetSpacing(float characters, float lines);  // em, on top of its style

    // ---- characters: those that tags leave over, with spaces

    int GetCharacterCount() const;
    int GetShownCharacters() const { return _shownCharacters; }
    void SetShownCharacters(int count);  // the others keep their place
    static constexpr int All = 1 << 30;
    // Returns the point where this character begins, halfway up its line, in the rectangle's space. An index behind the
    // last character gives the end of the text.
    glm::vec2 GetPlaceOf(int character) const;

    // Returns the size that the text needs when it may be so wide. Both include the margins.
    glm::vec2 GetPreferredSize(float width = TextLayout::Unlimited) const;

    WantedSize GetWantedSize(Axis axis) const override;
    void OnRectChanged() override;

protected:
    void Draw(UiBatch& picture, const Rect& rect) const override;

private:
    TextFormat GetFormat() const;
    TextLayout& GetLayout() const;
    TextLayout& Place() const;  // in its rectangle
    void Change(bool needsReading);

    std::string _text;
    bool _readsTags = true;
    Ref<TextStyle> _style;
    float _fontSize = 40, _minFontSize = 20;
    bool _hasAutomaticSize = false;
    bool _isBold = false, _isItalic = false;
    TextAlign _align = TextAlign::Center;
    TextPlace _place = TextPlace::Middle;
    Overflow _overflow = Overflow::Show;
    bool _wraps = true, _isRightToLeft = false;
    glm::vec4 _margins{0};
    float _characterSpacing = 0, _lineSpacing = 0;
    int _shownCharacters = All;

    mutable TextLayout _layout;
    mutable bool _isRead = false;  // _layout holds the present text
};

}  // namespace engine
