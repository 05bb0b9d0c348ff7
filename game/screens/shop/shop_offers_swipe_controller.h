#pragma once
#include <vector>

#include "engine/tween/tween.h"
#include "engine/ui/scroll_view.h"
#include "game/names.h"

namespace game {

// Turns the horizontal scroll view on its object into a carousel that always rests on one card. A short drag snaps to
// the nearest card, and a longer one moves on by exactly one.
class ShopOffersSwipeController : public Component, public IDragHandler {
    REFLECTED(ShopOffersSwipeController, Component, IDragHandler)
    static void Describe(Fields<ShopOffersSwipeController>& fields);

public:
    int CurrentIndex() const { return _currentIndex; }  // among the active cards
    bool CanSwipe() const { return _activeElements.size() > 1; }

    // Reads the active cards anew and centres the current one at once.
    void Refresh();
    void SnapToIndex(int index);  // clamped

    bool WantsDrag(const PointerEvent& event) const override;
    void OnDragBegin(PointerEvent& event) override;
    void OnDrag(PointerEvent&) override {}  // The scroll view follows the finger.
    void OnDragEnd(PointerEvent& event) override;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDestroy() override { _snapTween.Kill(); }

private:
    Task<> RefreshNextFrame(CancelToken token);
    void Stop();
    void SetInteraction(bool isOn);
    int Clamp(int index) const;
    float GetLocalDifference(const RectTransform& card) const;  // from the middle of the viewport, in its units
    float GetCentredPosition() const;                           // of the content, for the current card
    int FindClosestIndex() const;

    Ref<ScrollView> _scrollRect;
    Ref<RectTransform> _content;  // The cards are its children.
    float _snapDuration = 0.35f;  // seconds
    Ease _snapEase = Ease::OutCubic;
    float _swipeThreshold = 50;  // pixels of the screen

    std::vector<Ref<RectTransform>> _activeElements;
    glm::vec2 _dragStartPosition{0};
    Tween _snapTween;
    int _currentIndex = 0;
};

}  // namespace game
