/*
 * Eases a scroll view towards a target page. OnStart works out the scroll value of each page;
 * OnUpdate then follows the finger, and on release pointer_up picks the page that in_drag names.
 * Easing pauses while ok_to_lerp is false, from press to release. Buttons change in_drag through
 * next and back, and the same easing carries the view there.
 */
#include "game/ui/widgets/scroll_snap.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/ui.h"
#include "game/core/layers.h"

namespace game {

REGISTER(scroll_snap)
void scroll_snap::Describe(Fields<scroll_snap>& fields) {
    FIELDS(sr, start_index, _next, _back);
    fields.Call<&scroll_snap::next>("next").Call<&scroll_snap::back>("back");
}

float scroll_snap::GetValue() const {
    const glm::vec2 position = sr->GetNormalizedPosition();
    return std::clamp(sr->ScrollsHorizontally() ? position.x : position.y, 0.f, 1.f);
}
void scroll_snap::SetValue(float value) {
    sr->SetNormalizedPosition(sr->ScrollsHorizontally() ? Axis::Horizontal : Axis::Vertical, value);
}

void scroll_snap::OnStart() {
    const int count = int(sr->GetContent()->GetObject().GetChildren().size());
    // Five pages lie 0.25 apart, at 0, 0.25, 0.5, 0.75 and 1. The inner maximum avoids a division
    // by zero with a single page.
    distance = 1 / float(std::max(count - 1, 1));
    for (int i = 0; i < count; ++i)
        pos.push_back(distance * float(sr->ScrollsHorizontally() ? i : count - 1 - i));  // the first page is on top
    // Going through ChangeInDrag lets listeners hear of the first page as well.
    if (start_index >= 0 && start_index < count) ChangeInDrag(start_index);
    if (!pos.empty()) SetValue(pos[in_drag]);
    ok_to_lerp = true;
}

void scroll_snap::OnUpdate() {
    const auto& fingers = Application::Current().input->GetFingers();
    const auto finger = std::ranges::find(fingers, 0, &Finger::index);
    const bool isThere = finger != fingers.end();
    // A press on BtnLayer starts no drag, so that the button alone decides the page.
    if (isThere && finger->phase == Finger::Phase::Began && !IsPointerOverUIElement()) pointer_down();
    if (is_mouse_down) {
        mouse_down_time += Clock::Current().GetDelta();
        last_value = GetValue();
    }
    // A finger that vanishes without an Ended phase counts as released, or else the drag would
    // never finish.
    if (is_mouse_down && (!isThere || finger->phase == Finger::Phase::Ended)) pointer_up();

    // The layout needs some frames until the pages are where they belong.
    constexpr int FramesAtRest = 10;
    // Each frame covers a tenth of the remaining way: from 0 towards 0.5 the view goes to 0.05,
    // then 0.095. The speed therefore depends on the frame rate.
    if (ok_to_lerp && frames_to_10 > FramesAtRest && in_drag >= 0 && in_drag < int(pos.size()))
        SetValue(GetValue() + (pos[in_drag] - GetValue()) * 0.1f);
    last_value = GetValue();
    frames_to_10 = std::min(frames_to_10 + 1, FramesAtRest + 1);
}

bool scroll_snap::IsPointerOverUIElement() const {
    return std::ranges::any_of(Ui::Current().FindAt(Application::Current().input->GetPointer()),
                               [](const auto& hit) { return hit.graphic->GetObject().GetLayer() == BtnLayer; });
}

void scroll_snap::pointer_down() {
    ok_to_lerp = false;
    on_down_value = GetValue();
    mouse_down_time = 0;
    is_mouse_down = true;
}

void scroll_snap::pointer_up() {
    constexpr float FlickSeconds = 0.5f, FlickWay = 0.03f;
    is_mouse_down = false;
    // The page whose value is less than half a distance away is the one the view has reached.
    const auto page =
        std::ranges::find_if(pos, [&](float value) { return std::abs(last_value - value) < distance / 2; });
    if (page == pos.end()) return;
    ok_to_lerp = true;
    const int index = int(page - pos.begin());
    if (index != in_drag) return ChangeInDrag(index);
    // A flick that didn't leave its page goes on to the next one.
    const float way = last_value - on_down_value;
    // With five pages, a drag from 0.25 to 0.3 within 0.2 seconds stays on page 1, but its way of
    // 0.05 exceeds 0.03, so it turns to page 2. Vertically a falling value means next.
    if (mouse_down_time > FlickSeconds || std::abs(way) <= FlickWay) return;
    (way > 0) == sr->ScrollsHorizontally() ? next() : back();
}

void scroll_snap::next() {
    if (in_drag < int(pos.size()) - 1) ChangeInDrag(in_drag + 1);
}
void scroll_snap::back() {
    if (in_drag >= 1) ChangeInDrag(in_drag - 1);
}
void scroll_snap::ChangeInDrag(int page) {
    in_drag = page;
    OnTargetChanged.Raise(page);
}

}  // namespace game
