/*
 * Collects finger and wheel input and turns it into the zoom and pan of the preview, mostly once a
 * frame in OnLateUpdate. While fingers are down, an unresisted pan and zoom follow them, and the
 * view shows these bent by the rubber band. After the last finger lifts, the view flings on with
 * its measured velocity or glides back into its limits. Initialize must come first, because
 * without a preview the input is ignored.
 */
#include "game/screens/wall/preview/wall_camera_controller.h"

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "game/screens/wall/preview/wall_preview.h"

namespace game {

REGISTER(WallCameraController)
REGISTER(WallCameraInput)

namespace {

double Now() { return Clock::Current().GetUnscaledTime(); }
int64_t Frame() { return Clock::Current().GetFrame(); }

// Applies Rubber or Unrubber to the part of a pan that lies beyond the limits.
vec2 BendPan(const WallPreview& preview, vec2 pan, float zoom, float (*bend)(float, float)) {
    // Inside the limits the excess is 0 and the pan stays as it is. Each axis bends on its own, in
    // proportion to the size of the view.
    const vec2 allowed = preview.ClampPan(pan, zoom), view = preview.ViewSizeAt(zoom);
    return allowed + vec2(bend(pan.x - allowed.x, view.x), bend(pan.y - allowed.y, view.y));
}

// Works on the logarithm, where equal ratios of the finger distance are equal steps. The range
// serves as the view size, so with a maximum of 3 the shown zoom stays between 1/3 and 9.
float BendLogZoom(float logZoom, float maximumZoom, float (*bend)(float, float)) {
    const float range = std::log(maximumZoom), allowed = std::clamp(logZoom, 0.f, range);
    return allowed + bend(logZoom - allowed, range);
}

// A critically damped spring, scaled so that it arrives at t = 1.
float ReturnEase(float t) { return (1 - (1 + 8 * t) * std::exp(-8 * t)) / 0.99698085f; }

}  // namespace

// A press on an edge hint keeps the usual threshold. Otherwise the slightest roll of the finger would cancel its click.
void WallCameraInput::OnDragPrepare(PointerEvent& event) {
    if (event.pressed == &GetObject()) event.usesDragThreshold = false;
}

void WallCameraController::Initialize(WallPreview& preview, RectTransform& rect) {
    _preview = &preview;
    _rect = &rect;
    RefreshScreenScale();
}

void WallCameraController::RefreshScreenScale() {
    if (!_rect) return;
    const Rect rect = _rect->GetRect();
    const vec2 left = _rect->LocalToScreen(rect.min), right = _rect->LocalToScreen({rect.max.x, rect.min.y});
    // The lower limit of one pixel keeps PixelsPerUnit above 0, since DpToPan divides by it.
    _screenWidth = std::max(1.f, glm::distance(left, right));
}

void WallCameraController::SetBlocked(bool isBlocked) {
    if (std::exchange(_blocked, isBlocked) != isBlocked) CancelGesture();
}

void WallCameraController::CancelGesture() {
    // A finger that is still down is forgotten here. Its later moves are ignored until it is
    // pressed again.
    for (PointerEvent* pointer : std::exchange(_pointers, {}))
        if (pointer) pointer->mayClick = false;
    _dragging = _consumed = _dirty = _gliding = false;
    _velocity = vec2(0);
    if (_preview) _preview->SetView(AllowedZoom(), _preview->ClampPan(Pan(), AllowedZoom()));
}

void WallCameraController::OnAppFocus(bool hasFocus) {
    if (!hasFocus) CancelGesture();
}

// ---- values

bool WallCameraController::SuppressClick() const { return _consumed || _suppressFrame == Frame(); }
float WallCameraController::Zoom() const { return _preview ? _preview->Zoom() : ZoomMin; }
float WallCameraController::MaximumZoom() const { return _preview ? _preview->MaxZoom : ZoomMax; }
vec2 WallCameraController::Pan() const { return _preview ? _preview->Pan() : vec2(0); }
vec2 WallCameraController::Overscroll() const { return _preview ? Pan() - _preview->ClampPan(Pan()) : vec2(0); }
float WallCameraController::PixelsPerUnit() const { return _screenWidth / (_preview ? _preview->ViewSize().x : 1); }

float WallCameraController::DpScale() {
    const Screen& screen = Application::Current().screen;
    // A screen of 320 dpi gives 2. When the density is unknown, the width decides: 1080 pixels
    // give 2.5.
    return screen.dpi > 0 ? screen.dpi / ReferenceDpi : float(screen.size.x) * 1.25f / ReferenceWidth;
}

float WallCameraController::Rubber(float pull, float view) {
    // The result approaches the view size without reaching it. With a view of 10, a pull of 10
    // shows about 3.5.
    return std::copysign(view * (1 - 1 / (RubberResistance * std::abs(pull) / view + 1)), pull);
}

float WallCameraController::Unrubber(float shown, float view) {
    // The lower bound avoids a division by 0 when the shown distance is as large as the view.
    return shown / (std::max(1 - std::abs(shown) / view, 0.001f) * RubberResistance);
}

float WallCameraController::PanEase(float t) {
    constexpr vec2 FirstControl{0.05f, 0.7f}, SecondControl{0.1f, 1};
    constexpr int Bisections = 16;
    if (t >= 1) return 1;
    // The curve runs from (0, 0) to (1, 1), with time as x and progress as y. As x grows steadily
    // with s, halving the interval finds the s that belongs to t.
    const auto bezier = [&](float s) {
        return 3 * s * (1 - s) * (1 - s) * FirstControl + 3 * s * s * (1 - s) * SecondControl + s * s * s;
    };
    float low = 0, high = 1;
    for (int i = 0; i < Bisections; ++i) {
        const float middle = (low + high) / 2;
        (bezier(middle).x < t ? low : high) = middle;
    }
    return bezier((low + high) / 2).y;
}

// ---- fingers

int WallCameraController::FindPointer(const PointerEvent& event) const {
    return _pointers[0] == &event ? 0 : _pointers[1] == &event ? 1 : -1;
}

vec2 WallCameraController::Midpoint() const {
    // The remaining finger can be in either place, because lifting the first one leaves the second
    // where it is.
    return IsPinching() ? (_positions[0] + _positions[1]) / 2.f : _positions[_pointers[0] ? 0 : 1];
}

vec2 WallCameraController::ToViewportOffset(vec2 localPoint) const {
    // The offset is a share of the rectangle: 0 is the middle and 0.5 an edge.
    return (localPoint - _rect->GetRect().GetCenter()) / _rect->GetSize();
}

void WallCameraController::PointerDown(PointerEvent& event) {
    if (_blocked || !_preview || FindPointer(event) >= 0) return;
    // A third finger isn't tracked, but it loses its click so that it can't tap a slot during a
    // pinch.
    if (IsPinching()) {
        event.mayClick = false;
        return;
    }
    if (!HasPointer()) {
        _dragging = _consumed = false;
        _suppressFrame = -1;
    }
    const int index = _pointers[0] ? 1 : 0;
    _pointers[index] = &event;
    _positions[index] = _rect->ScreenToLocal(event.position);
    _starts[index] = event.position;
    // Touching the picture catches a moving view.
    _gliding = false;
    _velocity = vec2(0);
    // A second finger rules out a tap at once, without waiting for the threshold.
    if (IsPinching()) Consume();
    Rebase();
}

void WallCameraController::PointerMove(PointerEvent& event) {
    const int index = FindPointer(event);
    if (index < 0) return;
    _positions[index] = _rect->ScreenToLocal(event.position);
    // The distance counts from where the finger came down, in screen pixels like the threshold.
    if (!_consumed && glm::distance(event.position, _starts[index]) >= TapThreshold()) Consume();
    if (_consumed) event.mayClick = false;
    _dirty = true;
}

void WallCameraController::PointerUp(PointerEvent& event) {
    const int index = FindPointer(event);
    // A drag reports both its release and its end, so the second call finds no finger and stops
    // here.
    if (index < 0) return;
    if (_rect->ScreenToLocal(event.position) != _positions[index]) PointerMove(event);
    // The last move must be applied while the finger is still tracked, since Rebase would discard
    // it.
    ProcessGesture();
    const bool wasPinching = IsPinching();
    if (_consumed) {
        event.mayClick = false;
        // The flag is cleared when the last finger lifts, so the frame number carries the
        // suppression through the rest of this frame.
        _suppressFrame = Frame();
    }
    _pointers[index] = nullptr;
    if (HasPointer()) return Rebase();
    ReleaseLastFinger(wasPinching);
}

void WallCameraController::ReleaseLastFinger(bool wasPinching) {
    constexpr int StaleFrames = 3;
    _dragging = false;
    // Both the frames and the time must have passed. One slow frame of 0.15 seconds therefore
    // doesn't cancel a fling.
    const bool hasRested =
        _lastMotionFrame < 0 || (Frame() - _lastMotionFrame >= StaleFrames && Now() - _lastMotion > StaleVelocityTime);
    if (wasPinching || hasRested || glm::length(_velocity) < DpToPan(FlingMin)) _velocity = vec2(0);
    // The return has priority over a fling, because StartGlide sets the velocity to 0.
    if (Overscroll() != vec2(0) || Zoom() != AllowedZoom()) StartReturn();
    _consumed = false;
}

void WallCameraController::Consume() {
    _dragging = _consumed = true;
    _suppressFrame = Frame();
    for (PointerEvent* pointer : _pointers)
        if (pointer) pointer->mayClick = false;
}

// The gesture begins anew whenever a finger comes or goes. It starts from what is shown, so that nothing jumps.
void WallCameraController::Rebase() {
    _lastMid = Midpoint();
    _lastDistance = IsPinching() ? glm::distance(_positions[0], _positions[1]) : 0;
    // The shown values are turned back into unresisted ones. Taking them directly would apply the
    // resistance twice.
    _rawPan = BendPan(*_preview, Pan(), Zoom(), Unrubber);
    _rawLogZoom = BendLogZoom(std::log(Zoom()), MaximumZoom(), Unrubber);
    _sampleIndex = _sampleCount = 0;
    _sampleTime = _lastMotion = Now();
    // Until a new move sets the frame, lifting the finger counts as having rested and flings
    // nothing.
    _lastMotionFrame = -1;
    _dirty = false;
}

void WallCameraController::ProcessGesture() {
    // Before the threshold is passed, the last midpoint stays at the press. The first step of a
    // drag thus includes the distance moved so far.
    if (!_dirty || !_dragging) return;
    _dirty = false;
    const vec2 mid = Midpoint();
    const float zoom = IsPinching() ? Pinch() : Zoom();
    _rawPan += _preview->GesturePan(ToViewportOffset(_lastMid), ToViewportOffset(mid), zoom);
    const vec2 pan = BendPan(*_preview, _rawPan, zoom, Rubber);
    if (mid != _lastMid) {
        // Must come before SetView, because the move is measured against the pan that is still
        // shown.
        SampleVelocity(pan - Pan());
        _lastMotion = Now();
        _lastMotionFrame = Frame();
    }
    _preview->SetView(zoom, pan);
    _lastMid = mid;
}

// Returns the zoom that the two fingers ask for.
float WallCameraController::Pinch() {
    constexpr float SmallestDistance = 0.001f;
    const float distance = glm::distance(_positions[0], _positions[1]);
    // Fingers on the same point have no usable ratio. Going from 100 to 200 adds log 2, which
    // doubles the zoom before resistance.
    if (distance > SmallestDistance && _lastDistance > SmallestDistance)
        _rawLogZoom += std::log(distance / _lastDistance);
    _zoomAnchor = ToViewportOffset(Midpoint());
    _lastDistance = distance;
    return std::exp(BendLogZoom(_rawLogZoom, MaximumZoom(), Rubber));
}

void WallCameraController::SampleVelocity(vec2 move) {
    const auto seconds = float(Now() - _sampleTime);
    // A second sample at the same clock time is dropped, which also keeps the division below from
    // meeting 0.
    if (seconds <= 0) return;
    _sampleTime = Now();
    _samples[_sampleIndex] = move;
    _sampleTimes[_sampleIndex] = seconds;
    _sampleIndex = (_sampleIndex + 1) % VelocitySamples;
    _sampleCount = std::min(_sampleCount + 1, VelocitySamples);

    vec2 way(0);
    float time = 0;
    for (int i = 0; i < _sampleCount; ++i) {
        way += _samples[i];
        time += _sampleTimes[i];
    }
    // Total way over total time weights long frames properly. Moving from 0 towards that speed
    // caps its length and keeps its direction.
    _velocity = IsPinching() ? vec2(0) : MoveToward(vec2(0), way / time, DpToPan(FlingMax));
}

// ---- wheel

void WallCameraController::TurnWheel(const WheelSample& wheel) {
    _wheel = {wheel.position, _wheel.notches + wheel.notches};
}

void WallCameraController::ProcessWheel(const WheelSample& wheel) {
    constexpr float SmallestRawDelta = 10, RawDeltaPerNotch = 120, MostNotches = 3;
    float notches = wheel.notches.y;
    if (HasPointer() || NearlyEqual(notches, 0) || !_rect->ContainsScreenPoint(wheel.position)) return;
    // Large values are taken as raw deltas, so 240 becomes 2 notches. Smaller ones already count
    // notches.
    if (std::abs(notches) >= SmallestRawDelta) notches /= RawDeltaPerNotch;
    // One notch zooms by about 1.16, and the cap limits a frame to about 1.57.
    const float factor = std::exp(std::clamp(notches, -MostNotches, MostNotches) * WheelZoomPerNotch);
    const float zoom = std::clamp(Zoom() * factor, ZoomMin, MaximumZoom());
    if (NearlyEqual(zoom, Zoom())) return;
    _gliding = false;
    _velocity = vec2(0);
    _zoomAnchor = ToViewportOffset(_rect->ScreenToLocal(wheel.position));
    // Using the same offset before and after keeps the point under the mouse in place, as far as
    // the limits allow. The wheel stops at the limits without a rubber band.
    _preview->SetView(zoom, _preview->ClampPan(Pan() + _preview->GesturePan(_zoomAnchor, _zoomAnchor, zoom), zoom));
}

// ---- glides

void WallCameraController::PanTo(int column, int row) {
    if (!_preview) return;
    StartGlide(_preview->ClampPan(_preview->PanToSlot(column, row), AllowedZoom()), AllowedZoom(), PanToTime);
}

// The point of the last zoom stays in place as far as the limits allow.
void WallCameraController::StartReturn() {
    const float zoom = AllowedZoom();
    StartGlide(_preview->ClampPan(Pan() + _preview->GesturePan(_zoomAnchor, _zoomAnchor, zoom), zoom), zoom,
               ReturnTime);
    // Must follow StartGlide, which clears the flag.
    _returning = true;
}

void WallCameraController::StartGlide(vec2 target, float zoom, float duration) {
    _returning = false;
    _velocity = vec2(0);
    _glideStart = Pan();
    _glideTarget = target;
    _glideZoomStart = Zoom();
    _glideZoomTarget = zoom;
    _glideTime = 0;
    _glideDuration = duration;
    _gliding = target != Pan() || zoom != Zoom();
}

void WallCameraController::OnLateUpdate() {
    // Taken even while blocked, so that turns of the wheel don't pile up and zoom all at once
    // later.
    const WheelSample wheel = std::exchange(_wheel, {});
    if (!_preview || _blocked) return;
    ProcessWheel(wheel);
    ProcessGesture();
    // A finger on the picture holds the view, so neither a glide nor a fling runs on.
    if (HasPointer()) return;
    const float seconds = Clock::Current().GetUnscaledDelta();
    if (_gliding)
        Glide(seconds);
    else if (_velocity != vec2(0))
        Fling(seconds);
}

void WallCameraController::Glide(float seconds) {
    _glideTime += seconds;
    const float t = Clamp01(_glideTime / _glideDuration);
    _gliding = t < 1;
    // The last step takes the targets themselves, because a rounding error would count as lying beyond the limits.
    if (!_gliding) return _preview->SetView(_glideZoomTarget, _glideTarget);
    const float eased = _returning ? ReturnEase(t) : PanEase(t);
    // The zoom changes by equal ratios: halfway from 1 to 3 it is about 1.73, not 2.
    _preview->SetView(_glideZoomStart * std::pow(_glideZoomTarget / _glideZoomStart, Clamp01(eased)),
                      glm::mix(_glideStart, _glideTarget, eased));
}

void WallCameraController::Fling(float seconds) {
    constexpr float SmallestTravel = 0.5f;  // pixels
    // After 16 ms about 92% of the speed is left. The way below is the sum of the decaying speed
    // over the frame, so a fling goes equally far at any frame rate.
    const float kept = std::pow(FlingDecay, seconds * 1000);
    const vec2 wanted = Pan() + _velocity * (1 - kept) / DecayRate, allowed = _preview->ClampPan(wanted);
    // The view may pass the limit by 6 dp at most, and the return then starts from there.
    _preview->SetView(Zoom(), MoveToward(allowed, wanted, DpToPan(OverflingDp)));
    // The speed divided by the decay rate is the way still to go. Once that is below half a pixel,
    // the fling ends.
    _velocity *= kept;
    if (wanted != allowed)
        StartReturn();
    else if (glm::length(_velocity) * PixelsPerUnit() / DecayRate < SmallestTravel)
        _velocity = vec2(0);
}

}  // namespace game
