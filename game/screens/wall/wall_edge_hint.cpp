/*
 * Builds a tappable arrow at one side of the picture and fades it in and out. Follow picks the
 * target anew on each call from the slots' viewport rects, where 0 and 1 are the picture's edges.
 * A tap pans the camera to the target of that moment, which is a pointer into the caller's vector.
 */
#include "game/screens/wall/wall_edge_hint.h"

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/register.h"
#include "game/screens/wall/preview/wall_camera_controller.h"
#include "game/screens/wall/wall_slot.h"

namespace game {

REGISTER(WallEdgeHint)

WallEdgeHint& WallEdgeHint::Create(SceneObject& picture, Side side, WallCameraController& camera) {
    constexpr float Inset = 39, StrokeOffset = 14, StrokeAngle = 45;
    constexpr vec2 StrokeSize{8, 42}, Center{0.5f};
    const bool isLeft = side == Side::Left;
    const float outwards = isLeft ? -1 : 1;
    const vec2 anchor(isLeft ? 0 : 1, 0.5f);
    // The offset points inwards: 39 to the right on the left side, 39 to the left on the right
    // side.
    RectTransform& rect = WallUiKit::Rect(picture, isLeft ? "WallEdgeHint_L" : "WallEdgeHint_R", anchor, anchor,
                                          {-outwards * Inset, 0}, vec2(WallCameraController::HintSize));
    auto& hint = rect.GetObject().AddComponent<WallEdgeHint>();
    hint._side = side;
    const auto panToTarget = [&hint, &camera] {
        if (hint._target) camera.PanTo(hint._target->C, hint._target->R);
    };
    WallUiKit::Btn(rect, nullptr, panToTarget, {0, 0, 0, 0.25f});
    for (const int index : {0, 1}) {
        const float upwards = index == 0 ? 1 : -1;
        RectTransform& stroke = WallUiKit::Rect(rect.GetObject(), Format("Stroke{0}", index), Center, Center,
                                                {0, upwards * StrokeOffset}, StrokeSize);
        // On the right side the upper stroke turns by 45 degrees and the lower by -45, which makes
        // an arrowhead pointing outwards. The left side mirrors both.
        stroke.SetLocalEulerAngles({0, 0, outwards * upwards * StrokeAngle});
        WallUiKit::Img(stroke, nullptr);
    }
    hint._fade = &rect.GetObject().AddComponent<AlphaGroup>();
    hint._fade->SetAlpha(0);
    hint._fade->SetCatchesPointers(false);
    return hint;
}

void WallEdgeHint::Follow(const std::vector<WallSlot>& slots, bool isAllowed) {
    _target = nullptr;
    float nearest = std::numeric_limits<float>::infinity();
    for (const WallSlot& slot : slots) {
        const Rect& viewport = slot.Viewport;
        // A slot that is only partly cut off counts too. On the left, a slot ending at -0.1 beats
        // one ending at -0.5.
        const bool isBeyond = _side == Side::Left ? viewport.min.x < 0 : viewport.max.x > 1;
        const float distance = std::abs(_side == Side::Left ? viewport.max.x : viewport.min.x - 1);
        if (!isAllowed || !slot.Attention || !isBeyond || distance >= nearest) continue;
        nearest = distance;
        _target = &slot;
    }
    const float fadeTime = _target ? WallCameraController::HintFadeIn : WallCameraController::HintFadeOut;
    const float step = Clock::Current().GetUnscaledDelta() / fadeTime;
    _fade->SetAlpha(MoveToward(_fade->GetAlpha(), _target ? 1.f : 0.f, step));
    // The arrow stops taking taps as soon as the target is gone, even while it still fades out.
    if (_fade->CatchesPointers() != bool(_target)) _fade->SetCatchesPointers(_target);
}

}  // namespace game
