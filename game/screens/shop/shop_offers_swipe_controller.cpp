/*
 * Keeps a row of cards resting with one of them in the middle of the viewport. Refresh collects
 * the active cards, and every other step relies on that list and on _currentIndex pointing into
 * it. The scroll view moves the content during a drag; at its end a target card is picked and a
 * tween slides the content there. Stop comes before each new placement, so that neither an old
 * tween nor leftover scroll speed works against it.
 */
#include "game/screens/shop/shop_offers_swipe_controller.h"

#include <algorithm>
#include <cmath>

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/ui.h"
#include "engine/ui/ui_tweens.h"

namespace game {
REGISTER(ShopOffersSwipeController)

void ShopOffersSwipeController::Describe(Fields<ShopOffersSwipeController>& fields) {
    FIELDS(_scrollRect, _content, _snapDuration, _snapEase, _swipeThreshold);
}

void ShopOffersSwipeController::OnCreate() { _scrollRect->SetScrolls(Axis::Vertical, false); }
void ShopOffersSwipeController::OnEnable() { RefreshNextFrame(UntilDisabled()).Forget(); }

Task<> ShopOffersSwipeController::RefreshNextFrame(CancelToken token) {
    // The cards may still be switched on or off in the frame that enables this object, so
    // measuring waits until the next frame's late updates are over. The token ends the wait if the
    // object is disabled.
    co_await NextFrame(token);
    co_await AfterLateUpdates(token);
    Refresh();
}

void ShopOffersSwipeController::Refresh() {
    // The layout must be up to date before anything is measured, because the centred position
    // comes from where the cards really are.
    Ui::Current().Update();
    Ui::Current().layout.Rebuild(*_content);
    _activeElements.clear();
    for (const auto& child : _content->GetObject().GetChildren())
        if (auto* card = Cast<RectTransform>(&child->GetTransform()); card && child->IsActiveSelf())
            _activeElements.emplace_back(card);

    Stop();
    SetInteraction(CanSwipe());
    // The list may have shrunk. With index 2 of three cards and one gone, the index becomes 1.
    _currentIndex = Clamp(_currentIndex);
    if (!_activeElements.empty())
        _content->SetAnchoredPosition({GetCentredPosition(), _content->GetAnchoredPosition().y});
}

void ShopOffersSwipeController::SnapToIndex(int index) {
    if (_activeElements.empty()) return;
    _currentIndex = Clamp(index);
    Stop();
    _snapTween = SlideTo(*_content, Axis::Horizontal, GetCentredPosition(), _snapDuration).With(_snapEase);
}

// ---- fingers

bool ShopOffersSwipeController::WantsDrag(const PointerEvent& event) const {
    return CanSwipe() && _scrollRect->WantsDrag(event);
}

void ShopOffersSwipeController::OnDragBegin(PointerEvent& event) {
    if (!CanSwipe()) return;
    Stop();
    _dragStartPosition = event.position;
}

void ShopOffersSwipeController::OnDragEnd(PointerEvent& event) {
    if (!CanSwipe()) return;
    const float delta = event.position.x - _dragStartPosition.x;
    // With a threshold of 50, a drag of -30 goes to the nearest card, while one of -80 from card 0
    // goes to card 1. A finger moving left brings the next card. At either end SnapToIndex clamps,
    // so the content slides back.
    if (std::abs(delta) < _swipeThreshold) return SnapToIndex(FindClosestIndex());
    SnapToIndex(delta < 0 ? _currentIndex + 1 : _currentIndex - 1);
}

// ---- places

void ShopOffersSwipeController::Stop() {
    _snapTween.Kill();
    _scrollRect->StopMovement();
}

void ShopOffersSwipeController::SetInteraction(bool isOn) {
    _scrollRect->SetScrolls(Axis::Vertical, false);
    _scrollRect->SetScrolls(Axis::Horizontal, isOn);
    _scrollRect->SetEnabled(isOn);
}

int ShopOffersSwipeController::Clamp(int index) const {
    // An empty list gives 0, which is no valid index then, so callers check for cards before they
    // use it. The cast matters, since an unsigned size of 0 minus 1 would wrap round.
    return std::max(0, std::min(index, static_cast<int>(_activeElements.size()) - 1));
}

float ShopOffersSwipeController::GetLocalDifference(const RectTransform& card) const {
    // Going through world space makes the card's centre comparable with the viewport's, whatever
    // parents lie between. The result is positive for a card to the right of the middle.
    const RectTransform& viewport = _scrollRect->GetViewport();
    return viewport.ToLocal(card.ToWorld({card.GetRect().GetCenter(), 0})).x - viewport.GetRect().GetCenter().x;
}

float ShopOffersSwipeController::GetCentredPosition() const {
    // Moves the content by the opposite of the card's offset. With the content at -100 and the
    // card 300 right of the middle, the result is -400.
    return _content->GetAnchoredPosition().x - GetLocalDifference(*_activeElements[_currentIndex]);
}

int ShopOffersSwipeController::FindClosestIndex() const {
    const auto distance = [this](const Ref<RectTransform>& card) { return std::abs(GetLocalDifference(*card)); };
    return static_cast<int>(std::ranges::min_element(_activeElements, {}, distance) - _activeElements.begin());
}

}  // namespace game
