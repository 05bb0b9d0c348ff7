/*
 * Pops up a bubble when its button is clicked, holds it for a while and fades it out. Hidden means
 * a scale of zero, and the object stays active, so the view goes on receiving updates and input.
 * PointerUp clears the other bubbles and starts the tween. Stop ends it early, be it for a press,
 * a scroll, a button out of view or the view's own enabling and disabling.
 */
#include "game/screens/roads/progress_tool_tip_view.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/ui_tweens.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/services/touch/input_manager.h"
#include "game/ui/widgets/tooltip_label_controller.h"

namespace game {

REGISTER(ProgressToolTipView)
void ProgressToolTipView::Describe(Fields<ProgressToolTipView>& fields) {
    FIELDS(_toolTipButton, _scrollRect, _tooltipField, _hideIfPress);
}

void ProgressToolTipView::OnEnable() {
    UiElement::OnEnable();
    Stop();
    WhileEnabled(_toolTipButton->OnPointerClick.Subscribe([this] { PointerUp(); }));
    WhileEnabled(_inputManager->OnPointerDown.Subscribe([this](const InputData& data) { TryHideTooltip(data); }));
}
void ProgressToolTipView::OnDisable() {
    UiElement::OnDisable();
    Stop();
}

void ProgressToolTipView::OnUpdate() {
    if (!_scrollRect) return;
    UiElement::OnUpdate();
    const glm::vec2 velocity = _scrollRect->GetVelocity();
    // The squared speed is compared, so the limit of 0.01 stands for a speed of 0.1.
    const bool isMoving = glm::dot(velocity, velocity) > 0.01f;
    const bool isVisible = IsVisibleInViewport(static_cast<RectTransform&>(_toolTipButton->GetTransform()));
    // Only the start of a movement hides the bubble. One that is opened while the list still
    // glides stays, as long as the button is in view.
    if ((isMoving && !_wasMoving) || !isVisible) Stop();
    if (_toolTipButton->IsInteractable() != isVisible) _toolTipButton->SetIsInteractable(isVisible);
    _wasMoving = isMoving;
}

bool ProgressToolTipView::IsVisibleInViewport(const RectTransform& rect) const {
    // Corner 0 serves as the lower left and corner 2 as the upper right. All corners of the button
    // must lie inside, so a button cut off at the edge counts as out of view and cannot be
    // pressed.
    const auto corners = rect.GetWorldCorners(), window = _scrollRect->GetViewport().GetWorldCorners();
    return std::ranges::all_of(corners, [&](const glm::vec3& corner) {
        return corner.x >= window[0].x && corner.y >= window[0].y && corner.x <= window[2].x && corner.y <= window[2].y;
    });
}

AlphaGroup& ProgressToolTipView::GetGroup() const {
    AlphaGroup* group = GetObject().GetComponent<AlphaGroup>();
    return group ? *group : GetObject().AddComponent<AlphaGroup>();
}

void ProgressToolTipView::PointerUp() {
    // A click while the bubble is running changes nothing: it neither restarts nor hides it.
    if (_tween.IsActive()) return;
    // This comes before AnimateStat, since the search can find this view too and would hide the
    // bubble just shown.
    for (ProgressToolTipView* other : Scenes::Current().FindComponents<ProgressToolTipView>()) other->Stop();
    AnimateStat();
}

void ProgressToolTipView::TryHideTooltip(const InputData&) {
    if (_hideIfPress) Stop();
}

void ProgressToolTipView::AnimateStat() {
    if (auto* label = GetComponent<TooltipLabelController>()) label->SetText();
    Legacy::AudioManager::Play("UI_SpawnTooltip");
    // The last fade may have left the alpha at 0. The scale is 1 while ClampToScreen measures,
    // because at zero the bubble would have no width, and then it drops to 0 for the tween to grow
    // from.
    GetGroup().SetAlpha(1);
    GetTransform().SetLocalScale(glm::vec3(1));
    ClampToScreen();
    GetTransform().SetLocalScale(glm::vec3(0));
    _tween.Kill();
    _tween = TweenSequence(*this)
                 .Append(ScaleTo(GetTransform(), 1, 0.35f).With(Ease::OutBack, 1.5f))
                 .Append(FadeTo(GetGroup(), 0, 0.4f).With(Ease::InQuad).After(3));
}

void ProgressToolTipView::Stop() {
    _tween.Kill();
    GetGroup().SetAlpha(1);
    GetTransform().SetLocalScale(glm::vec3(0));
}

void ProgressToolTipView::ClampToScreen() {
    const Canvas* canvas = Canvas::FindAbove(GetObject());
    if (!_tooltipField || !canvas) return;
    // Corners are in world units, so the margin of 10 is scaled by the canvas. At scale 1 on a
    // screen from 0 to 1000, a bubble from -20 to 200 moves right by 30, and one from 850 to 1050
    // moves left by 60. The right edge is looked at only if the left one needs no shift.
    const float margin = canvas->GetRect().GetScale().x * 10;
    const auto corners = _tooltipField->GetWorldCorners(), screen = canvas->GetRect().GetWorldCorners();
    float shift = std::max(0.f, screen[0].x + margin - corners[0].x);
    if (shift == 0) shift = std::min(0.f, screen[2].x - margin - corners[2].x);
    if (shift != 0) _tooltipField->SetPosition(_tooltipField->GetPosition() + glm::vec3(shift, 0, 0));
}

}  // namespace game
