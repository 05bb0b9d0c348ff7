/*
 * Turns indents given as pixels, as percentages of the screen, or as the sum of both into pixels,
 * reading the screen's size anew at each call that involves a percentage.
 */
#include "game/presentation/markers/screen_limits.h"

#include "engine/application.h"
#include "engine/base/register.h"

namespace game {

REGISTER(ConstScreenLimits)
void ConstScreenLimits::Describe(Fields<ConstScreenLimits>& fields) {
    FIELDS(_downIndent, _upIndent, _leftIndent, _rightIndent);
}

REGISTER(RelativeScreenLimits)
void RelativeScreenLimits::Describe(Fields<RelativeScreenLimits>& fields) {
    FIELDS(_downIndentPercent, _upIndentPercent, _leftIndentPercent, _rightIndentPercent);
}

// Both axes are computed and the caller picks one: 10 percent of a 1920 by 1080 screen gives {192,
// 108}, so a left indent is 192 and an upper one 108.
static glm::vec2 ToPixels(float percent) { return percent / 100 * glm::vec2(Application::Current().screen.size); }

float RelativeScreenLimits::DownIndent() const { return ToPixels(_downIndentPercent).y; }
float RelativeScreenLimits::UpIndent() const { return ToPixels(_upIndentPercent).y; }
float RelativeScreenLimits::LeftIndent() const { return ToPixels(_leftIndentPercent).x; }
float RelativeScreenLimits::RightIndent() const { return ToPixels(_rightIndentPercent).x; }

REGISTER(ComplexScreenLimits)
void ComplexScreenLimits::Describe(Fields<ComplexScreenLimits>& fields) {
    FIELDS(_constDownIndent, _constUpIndent, _constLeftIndent, _constRightIndent);
}

}  // namespace game
