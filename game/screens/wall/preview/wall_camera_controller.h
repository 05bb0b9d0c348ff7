#pragma once
// The controller turns fingers and the mouse wheel on the picture of the wall into the zoom and pan of its preview. One
// finger pans and two fingers zoom. Beyond its limits the view resists like a rubber band, and it springs back when it
// is let go. A flick makes it glide.
//
// Distances of fingers are in dp, which are equally long on all screens. Times are unscaled.
#include <array>

#include "engine/space/math.h"
#include "engine/ui/pointers.h"
#include "engine/ui/rect_transform.h"
#include "game/names.h"

namespace game {

class WallPreview;

class WallCameraController : public Component {
    REFLECTED(WallCameraController, Component)

public:
    static constexpr float TapSlop = 8;  // dp that a finger moves before its press becomes a drag
    static constexpr float ZoomMin = 1, ZoomMax = 3;
    static constexpr float ReferenceWidth = 540, ReferenceDpi = 160;
    static constexpr float RubberResistance = 0.55f;
    static constexpr float ReturnTime = 0.3f, PanToTime = 0.4f;  // seconds
    static constexpr float FlingMin = 50, FlingMax = 8000;       // dp a second
    static constexpr float OverflingDp = 6;                      // how far a fling may pass the limits
    static constexpr float FlingDecay = 0.995f;                  // the share of the speed that is left after 1 ms
    static constexpr float DecayRate = 5.0125f;                  // the same decay as a rate for each second
    static constexpr float StaleVelocityTime = 0.1f;             // A finger that rested so long flings nothing.
    static constexpr float WheelZoomPerNotch = 0.15f;            // of the zoom's logarithm
    static constexpr int VelocitySamples = 4;
    static constexpr float HintSize = 60, HintFadeIn = 0.15f, HintFadeOut = 0.6f;  // of the screen's edge hints

    // `rect` is the rectangle that shows the preview.
    void Initialize(WallPreview& preview, RectTransform& rect);
    void RefreshScreenScale();  // after the rectangle has changed
    void SetBlocked(bool isBlocked);
    // Ends every gesture and glide. The view snaps into its limits.
    void CancelGesture();
    void PanTo(int column, int row);

    void PointerDown(PointerEvent& event);
    void PointerMove(PointerEvent& event);
    void PointerUp(PointerEvent& event);
    void TurnWheel(const WheelSample& wheel);

    // Whether the finger that is being lifted has moved the view, so that it taps no slot.
    bool SuppressClick() const;
    bool IsPinching() const { return _pointers[0] && _pointers[1]; }
    float Zoom() const;
    float MaximumZoom() const;
    vec2 Pan() const;
    vec2 Velocity() const { return _velocity; }  // of the pan, for each second
    vec2 Overscroll() const;
    static float DpScale();       // screen pixels in one dp
    float PixelsPerUnit() const;  // screen pixels in one unit of the pan
    static float TapThreshold() { return DpScale() * TapSlop; }

    // Returns how far a view of this size passes its limit when it is pulled so far, and the inverse of that.
    static float Rubber(float pull, float view);
    static float Unrubber(float shown, float view);
    static float PanEase(float t);  // a fast start and a long, soft arrival

protected:
    void OnLateUpdate() override;
    void OnDisable() override { CancelGesture(); }
    void OnAppFocus(bool hasFocus) override;

private:
    int FindPointer(const PointerEvent& event) const;  // -1 when it isn't tracked
    bool HasPointer() const { return _pointers[0] || _pointers[1]; }
    vec2 Midpoint() const;
    vec2 ToViewportOffset(vec2 localPoint) const;
    float AllowedZoom() const { return std::clamp(Zoom(), ZoomMin, MaximumZoom()); }
    float DpToPan(float dp) const { return dp * DpScale() / PixelsPerUnit(); }

    void Consume();
    void Rebase();
    void ProcessGesture();
    float Pinch();
    void SampleVelocity(vec2 move);
    void ReleaseLastFinger(bool wasPinching);
    void ProcessWheel(const WheelSample& wheel);

    void StartGlide(vec2 target, float zoom, float duration);
    void StartReturn();
    void Glide(float seconds);
    void Fling(float seconds);

    Ref<WallPreview> _preview;
    Ref<RectTransform> _rect;
    float _screenWidth = ReferenceWidth;  // of the rectangle, in pixels

    // The engine keeps one event for each finger, as long as the application runs.
    std::array<PointerEvent*, 2> _pointers{};
    std::array<vec2, 2> _positions{};  // in the rectangle's space
    std::array<vec2, 2> _starts{};     // on the screen
    WheelSample _wheel;                // what the wheel has done in this frame

    std::array<vec2, VelocitySamples> _samples{};  // the latest moves of the pan
    std::array<float, VelocitySamples> _sampleTimes{};
    int _sampleIndex = 0, _sampleCount = 0;
    double _sampleTime = 0;

    vec2 _lastMid{0};
    float _lastDistance = 0;
    vec2 _rawPan{0};        // what the fingers ask for, before the rubber band resists
    float _rawLogZoom = 0;  // likewise
    vec2 _zoomAnchor{0};    // the point of the last zoom, as an offset from the middle of the viewport
    vec2 _velocity{0};
    double _lastMotion = 0;
    int64_t _lastMotionFrame = -1, _suppressFrame = -1;

    vec2 _glideStart{0}, _glideTarget{0};
    float _glideZoomStart = 1, _glideZoomTarget = 1;
    float _glideTime = 0, _glideDuration = 0;
    bool _gliding = false;
    bool _returning = false;  // The glide leads back into the limits.

    bool _dragging = false;  // The fingers drive the view.
    bool _consumed = false;  // The gesture is no tap.
    bool _dirty = false;     // A finger has moved since the view last followed.
    bool _blocked = false;
};

// Hands the pointer events of its object to the controller.
class WallCameraInput : public Component, public IPressHandler, public IDragHandler, public IWheelHandler {
    REFLECTED(WallCameraInput, Component, IPressHandler, IDragHandler, IWheelHandler)

public:
    Ref<WallCameraController> Owner;

    void OnPress(PointerEvent& event) override { Owner->PointerDown(event); }
    void OnRelease(PointerEvent& event) override { Owner->PointerUp(event); }
    void OnDragPrepare(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override { Owner->PointerMove(event); }
    void OnDragEnd(PointerEvent& event) override { Owner->PointerUp(event); }
    void OnWheel(const WheelSample& wheel) override { Owner->TurnWheel(wheel); }
};

}  // namespace game
