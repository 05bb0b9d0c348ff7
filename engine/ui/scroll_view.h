#pragma once
// Shows a part of something larger, which the player moves with a finger or the wheel.
#include "engine/ui/controls.h"

namespace engine {

class ScrollView : public UiComponent, public IDragHandler, public IWheelHandler {
    REFLECTED(ScrollView, UiComponent, IDragHandler, IWheelHandler)
    static void Describe(Fields<ScrollView>& fields);

public:
    enum class Edge : uint8_t {
        Free,
        Elastic,  // gives way, and springs back
        Hard,
    };

    Event<glm::vec2> OnScrolled;  // the new normalised position

    RectTransform* GetContent() const { return _content.Get(); }
    void SetContent(RectTransform* content) { _content = content; }
    RectTransform& GetViewport() const;  // its own rectangle, when none is set

    bool ScrollsHorizontally() const { return _horizontal; }
    void SetEdge(Edge edge) { _edge = edge; }
    void SetInertia(bool hasInertia) { _hasInertia = hasInertia; }
    void SetScrolls(Axis axis, bool scrolls) { (axis == Axis::Horizontal ? _horizontal : _vertical) = scrolls; }

    glm::vec2 GetVelocity() const { return _velocity; }  // units a second
    void SetVelocity(glm::vec2 velocity) { _velocity = velocity; }
    void StopMovement() { _velocity = glm::vec2(0); }

    // At (0, 0) the lower left corner of the content is seen, and at (1, 1) the upper right one.
    glm::vec2 GetNormalizedPosition() const;
    void SetNormalizedPosition(glm::vec2 position);
    void SetNormalizedPosition(Axis axis, float position);
    // Scrolls up or down until the middle of an element of the content lies at `zone` of what is seen: 0 is the top, and
    // 1 the bottom. It stops at the ends of the content.
    void ScrollTo(const RectTransform& element, float zone = 0.5f);

    bool WantsDrag(const PointerEvent& event) const override;
    void OnDragPrepare(PointerEvent&) override { StopMovement(); }
    void OnDragBegin(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnDragEnd(PointerEvent&) override { _isDragged = false; }
    void OnWheel(const WheelSample& wheel) override;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;

private:
    bool Scrolls(int axis) const { return axis == 0 ? _horizontal : _vertical; }
    // The content's edges in the space of the viewport.
    Rect GetContentArea() const;
    // Returns the further move that would bring the content back into its limits after this one.
    glm::vec2 GetExcess(glm::vec2 move) const;
    void MoveContent(glm::vec2 anchoredPosition);
    void ShowBars();

    Ref<RectTransform> _content, _viewport;
    bool _horizontal = false, _vertical = true;
    Edge _edge = Edge::Elastic;
    bool _hasInertia = true;
    float _elasticity = 0.1f;  // seconds to spring back
    float _slowing = 0.135f;   // the part of its speed that is left after a second
    float _wheelStep = 120;    // units a notch
    Ref<ScrollBar> _horizontalBar, _verticalBar;

    bool _isDragged = false;
    glm::vec2 _velocity{0};
    glm::vec2 _dragStart{0};      // of the finger, in the viewport
    glm::vec2 _contentStart{0};   // anchored position then
    glm::vec2 _lastPosition{0};   // anchored position in the last frame
    glm::vec2 _shownPosition{0};  // what the scroll bars and OnScrolled were told last
    glm::vec2 _shownSizes{0};
    Subscription _onHorizontalBar, _onVerticalBar;
};

}  // namespace engine
