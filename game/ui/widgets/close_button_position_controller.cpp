/*
 * Places a popup's close button at its default height, or lower when the popup leaves too little
 * room. Enabling starts a one-frame wait, after which Refresh measures, moves the button and
 * records the screen size. From then on OnUpdate compares sizes and calls Refresh when they
 * differ.
 */
#include "game/ui/widgets/close_button_position_controller.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/ui.h"

namespace game {

REGISTER(CloseButtonPositionController)
void CloseButtonPositionController::Describe(Fields<CloseButtonPositionController>& fields) {
    FIELDS(_popupRect, _closeButton, _gap, _bottomMargin);
    fields.Call<&CloseButtonPositionController::Refresh>("Refresh");
}

void CloseButtonPositionController::OnCreate() { _defaultY = _closeButton->GetAnchoredPosition().y; }

void CloseButtonPositionController::OnEnable() {
    // Zero keeps OnUpdate from refreshing before the delayed call has run.
    _lastScreenSize = glm::ivec2(0);
    StartSequence(RefreshNextFrame());
}
Task<> CloseButtonPositionController::RefreshNextFrame() {
    co_await NextFrame();
    Refresh();
}

void CloseButtonPositionController::OnUpdate() {
    if (_lastScreenSize != glm::ivec2(0) && _lastScreenSize != Application::Current().screen.size) Refresh();
}

void CloseButtonPositionController::Refresh() {
    _lastScreenSize = Application::Current().screen.size;
    Ui::Current().Update();
    const RectTransform& parent = *_closeButton->GetParentRect();
    const float popupBottom = parent.ToLocal(_popupRect->GetWorldCorners()[0]).y;
    const float room = popupBottom - parent.GetRect().min.y - _gap;
    const float above = _closeButton->GetSize().y * (1 - _closeButton->GetPivot().y);
    const float below = _closeButton->GetSize().y * _closeButton->GetPivot().y;
    // Button 100 high, pivot 0.5, default 90: with room 120 its top would reach 140, so y becomes
    // 70. With room 100, the bottom margin of 10 wins over the gap and y is 60.
    const float y = _defaultY + above > room ? std::max(room - above, below + _bottomMargin) : _defaultY;
    _closeButton->SetAnchoredPosition({_closeButton->GetAnchoredPosition().x, y});
}

}  // namespace game
