#pragma once
// How texts of one kind look, wherever they stand: font, weight, outline, shadow. Screens share a few of them.
#include "engine/space/color.h"
#include "engine/text/font.h"

namespace engine {

class TextStyle : public Object {
    REFLECTED(TextStyle, Object)
    static void Describe(Fields<TextStyle>& fields);

public:
    Ref<Font> font;  // none: the usual one
    FontCut cut = Regular;
    float characterSpacing = 0;  // lengths here are in em: they grow with the text
    float lineSpacing = 0;

    float outline = 0;  // up to Font::MaxGrowth
    Color outlineColor{0, 0, 0, 1};

    bool hasShadow = false;
    glm::vec2 shadowOffset{0, -0.06f};
    float shadowSoftness = 0;  // up to Font::MaxGrowth, with the outline
    Color shadowColor{0, 0, 0, 0.5f};
};

}  // namespace engine
