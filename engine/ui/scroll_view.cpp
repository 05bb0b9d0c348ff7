/*
 * Moves a content rectangle behind a viewport by changing its anchored position. Drags and the
 * wheel place it at once, while OnLateUpdate carries on with the velocity after a drag, brings the
 * content back to its limits and reports changes to the scroll bars and to listeners.
 * GetContentArea and GetExcess, both in viewport space, are the common measure of where the
 * content is and how far it is out of bounds. Bars drive the view through their events, and the
 * view sets them silently.
 */
#include "engine/ui/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/space/math.h"

namespace engine {

REGISTER(ScrollView)
void ScrollView::Describe(Fields<ScrollView>& fields) {
    fields("content", &ScrollView::_content);
    fields("viewport", &ScrollView::_viewport);
    fields("horizontal", &ScrollView::_horizontal);
    fields("vertical", &ScrollView::_vertical);
    fields("edge", &ScrollView::_edge);
    fields("inertia", &ScrollView::_hasInertia);
    fields("elasticity", &ScrollView::_elasticity);
    fields("slowing", &ScrollView::_slowing);
    fields("wheelStep", &ScrollView::_wheelStep);
    fields("horizontalBar", &ScrollView::_horizontalBar);
    fields("verticalBar", &ScrollView::_verticalBar);
}

RectTransform& ScrollView::GetViewport() const { return _viewport ? *_viewport : GetRect(); }

void ScrollView::OnEnable() {
    // The lambda holds a bare `this`, so OnDisable drops both subscriptions.
    auto follow = [this](const Ref<ScrollBar>& bar, Axis axis) {
        return bar ? bar->OnChanged.Subscribe([this, axis](float value) { SetNormalizedPosition(axis, value); })
                   : Subscription();
    };
    _onHorizontalBar = follow(_horizontalBar, Axis::Horizontal);
    _onVerticalBar = follow(_verticalBar, Axis::Vertical);
    // Otherwise the first drag after enabling could measure its speed from a position of long ago.
    if (_content) _lastPosition = _content->GetAnchoredPosition();
}
void ScrollView::OnDisable() {
    _isDragged = false;
    StopMovement();
    _onHorizontalBar = {};
    _onVerticalBar = {};
}

// ---- where the content is

Rect ScrollView::GetContentArea() const {
    const RectTransform& viewport = GetViewport();
    const auto corners = _content->GetLocalCorners();
    // Starts inside out, so that the first corner sets both ends.
    Rect area{glm::vec2(1e9f), glm::vec2(-1e9f)};
    // An unrotated direct child needs no way through world space: its own position and scale give
    // the same corners.
    const bool isDirect = _content->GetParent() == &viewport && _content->GetLocalRotation() == glm::quat(1, 0, 0, 0);
    for (const glm::vec3& corner : corners) {
        const glm::vec2 point = isDirect ? glm::vec2(_content->GetLocalPosition() + corner * _content->GetLocalScale())
                                         : glm::vec2(viewport.ToLocal(_content->ToWorld(corner)));
        area.min = glm::min(area.min, point);
        area.max = glm::max(area.max, point);
    }
    // Content that is smaller than the window lies in it as its pivot says.
    const glm::vec2 missing = glm::max(viewport.GetSize() - area.GetSize(), glm::vec2(0));
    // Widens the area to the window's size, so that later code needs no case for small content. A
    // content of 100 in a window of 300 with pivot 1 gains 200 below, and so rests at the top.
    area.min -= missing * _content->GetPivot();
    area.max += missing * (1.f - _content->GetPivot());
    return area;
}

glm::vec2 ScrollView::GetExcess(glm::vec2 move) const {
    glm::vec2 excess(0);
    if (_edge == Edge::Free) return excess;
    const Rect window = GetViewport().GetRect(), area = GetContentArea();
    for (int axis = 0; axis < 2; ++axis) {
        if (!Scrolls(axis)) continue;
        // A negative `low` means a gap at the lower or left edge, a positive `high` one at the
        // other. With a window from 0 to 300, content from 50 to 650 gives -50, and content from
        // -500 to 100 gives 200. Both can't occur together, as the area is never smaller than the
        // window.
        const float low = window.min[axis] - area.min[axis] - move[axis];
        const float high = window.max[axis] - area.max[axis] - move[axis];
        if (low < -0.001f)
            excess[axis] = low;
        else if (high > 0.001f)
            excess[axis] = high;
    }
    return excess;
}

void ScrollView::MoveContent(glm::vec2 anchoredPosition) {
    const glm::vec2 present = _content->GetAnchoredPosition();
    if (!_horizontal) anchoredPosition.x = present.x;
    if (!_vertical) anchoredPosition.y = present.y;
    if (anchoredPosition != present) _content->SetAnchoredPosition(anchoredPosition);
}

glm::vec2 ScrollView::GetNormalizedPosition() const {
    if (!_content) return {0, 0};
    const Rect window = GetViewport().GetRect(), area = GetContentArea();
    const glm::vec2 hidden = area.GetSize() - window.GetSize();
    // An axis with nothing hidden reports left or top.
    glm::vec2 position(0, 1);
    for (int axis = 0; axis < 2; ++axis)
        if (hidden[axis] > 0.001f) position[axis] = (window.min[axis] - area.min[axis]) / hidden[axis];
    return position;
}

void ScrollView::SetNormalizedPosition(glm::vec2 position) {
    SetNormalizedPosition(Axis::Horizontal, position.x);
    SetNormalizedPosition(Axis::Vertical, position.y);
}

void ScrollView::SetNormalizedPosition(Axis axis, float position) {
    if (!_content) return;
    const int i = int(axis);
    const Rect window = GetViewport().GetRect(), area = GetContentArea();
    const float hidden = area.GetSize()[i] - window.GetSize()[i];
    if (hidden <= 0.001f) return;
    glm::vec2 moved = _content->GetAnchoredPosition();
    // Shifts the content by the difference between its wanted and present lower edge. With 300
    // hidden, 0.5 puts that edge 150 below the window's. The position isn't clamped here;
    // OnLateUpdate brings back what goes too far, unless the edge is Free.
    moved[i] += window.min[i] - position * hidden - area.min[i];
    _content->SetAnchoredPosition(moved);
    _velocity[i] = 0;
}

void ScrollView::ScrollTo(const RectTransform& element, float zone) {
    if (!_content) return;
    const RectTransform& viewport = GetViewport();
    const Rect window = viewport.GetRect();
    const float wanted = std::lerp(window.max.y, window.min.y, std::clamp(zone, 0.f, 1.f));
    const float middle = viewport.ToLocal(element.ToWorld({element.GetRect().GetCenter(), 0})).y;
    const float farthest = std::max(0.f, _content->GetSize().y - window.GetHeight());
    const glm::vec2 position = _content->GetAnchoredPosition();
    StopMovement();
    // The limits hold for content that hangs by its top from the top of the viewport: there its
    // anchored y is 0 at the start and grows as it moves up.
    MoveContent({position.x, std::clamp(position.y + wanted - middle, 0.f, farthest)});
}

// ---- fingers

bool ScrollView::WantsDrag(const PointerEvent& event) const {
    const glm::vec2 way = glm::abs(event.position - event.pressPosition);
    // The longer way decides, and a tie counts as vertical. A drag along an axis that doesn't
    // scroll is declined.
    return way.x > way.y ? _horizontal : _vertical;
}

void ScrollView::OnDragBegin(PointerEvent& event) {
    if (!_content || !IsActiveAndEnabled()) return;
    _isDragged = true;
    _dragStart = GetViewport().ScreenToLocal(event.position);
    _contentStart = _content->GetAnchoredPosition();
}

void ScrollView::OnDrag(PointerEvent& event) {
    if (!_isDragged || !_content) return;
    // Measured from the start of the drag, not from the last event, so that the damping below
    // never adds up and a finger that returns brings the content back with it.
    const glm::vec2 way = GetViewport().ScreenToLocal(event.position) - _dragStart;
    glm::vec2 position = _contentStart + way;
    const glm::vec2 excess = GetExcess(position - _content->GetAnchoredPosition());
    // Now the position is at the limit. Hard edges leave it there, and elastic ones give back a
    // part of the pull.
    position += excess;
    if (_edge == Edge::Elastic)
        for (int axis = 0; axis < 2; ++axis) {
            // The further it is pulled, the less it follows; never more than the window's size.
            const float size = GetViewport().GetSize()[axis];
            if (excess[axis] == 0 || size <= 0) continue;
            // In a window of 300, a pull of 300 beyond the limit shows as about 106.
            const float pulled = (1 - 1 / (std::abs(excess[axis]) * 0.55f / size + 1)) * size;
            // The excess points back inside, so subtracting moves the content out again.
            position[axis] -= std::copysign(pulled, excess[axis]);
        }
    MoveContent(position);
}

void ScrollView::OnWheel(const WheelSample& wheel) {
    if (!_content) return;
    StopMovement();
    glm::vec2 way = -wheel.notches * _wheelStep;
    // A view that only scrolls sideways takes the vertical wheel too. One notch up gives -120 in
    // y, which becomes 120 in x and shows what lies to the left.
    if (!_vertical) way.x = way.x != 0 ? way.x : -way.y;
    const glm::vec2 position = _content->GetAnchoredPosition() + way;
    MoveContent(position + GetExcess(position - _content->GetAnchoredPosition()));
}

void ScrollView::OnLateUpdate() {
    if (!_content) return;
    const float seconds = Clock::Current().GetUnscaledDelta();
    const glm::vec2 present = _content->GetAnchoredPosition();
    if (_isDragged) {
        // Blends towards the latest speed, a fifth of the way in a frame of 0.02 seconds, so that
        // one uneven frame doesn't decide the throw.
        if (_hasInertia && seconds > 0) _velocity = Lerp(_velocity, (present - _lastPosition) / seconds, seconds * 10);
    } else if (const glm::vec2 excess = GetExcess(glm::vec2(0));
               seconds > 0 && (_velocity != glm::vec2(0) || excess != glm::vec2(0))) {
        glm::vec2 position = present;
        for (int axis = 0; axis < 2; ++axis) {
            float& speed = _velocity[axis];
            if (_edge == Edge::Elastic && excess[axis] != 0) {
                position[axis] = SmoothDamp(present[axis], present[axis] + excess[axis], speed, _elasticity, seconds);
            } else {
                // The power makes the slowing independent of the frame rate: two frames of half a
                // second leave the same 0.135 of the speed as one of a second.
                speed = _hasInertia ? speed * std::pow(_slowing, seconds) : 0;
                position[axis] += speed * seconds;
            }
            // Ends the slow tail of a movement, and puts content less than a unit from its limit
            // exactly on it.
            if (std::abs(speed) < 1) {
                speed = 0;
                if (std::abs(excess[axis]) < 1) position[axis] = present[axis] + excess[axis];
            }
        }
        // The excess above was taken before this step, so it is measured again for the new
        // position.
        if (_edge == Edge::Hard) position += GetExcess(position - present);
        MoveContent(position);
    }
    _lastPosition = _content->GetAnchoredPosition();

    const glm::vec2 sizes = _content->GetSize() + GetViewport().GetSize();
    if (_lastPosition == _shownPosition && sizes == _shownSizes) return;
    // The first pass sets the bars but raises no event, as nothing has been scrolled yet.
    const bool isFirst = _shownSizes == glm::vec2(0);
    _shownPosition = _lastPosition;
    _shownSizes = sizes;
    ShowBars();
    if (!isFirst) OnScrolled.Raise(GetNormalizedPosition());
}

void ScrollView::ShowBars() {
    const glm::vec2 position = GetNormalizedPosition();
    const glm::vec2 window = GetViewport().GetSize(), content = GetContentArea().GetSize();
    for (int axis = 0; axis < 2; ++axis) {
        ScrollBar* bar = axis == 0 ? _horizontalBar.Get() : _verticalBar.Get();
        if (!bar) continue;
        bar->SetSize(content[axis] > 0 ? window[axis] / content[axis] : 1);
        // With a notification the bar would call SetNormalizedPosition, which clears the velocity
        // and would stop the content in mid-movement.
        bar->SetValue(position[axis], Notify::No);
    }
}

}  // namespace engine
