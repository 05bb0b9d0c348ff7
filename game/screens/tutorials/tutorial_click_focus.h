#pragma once
// This component sits on a pointing hand. While it is enabled, four panels dim everything around one control and catch
// the presses there. The control stays where it is, so the focus also serves for cards in lists and layout groups.
#include <array>

#include "engine/scene/component.h"
#include "engine/space/color.h"
#include "engine/ui/rect_transform.h"
#include "game/names.h"

namespace engine {
class Canvas;
class ScrollView;
class Sprite;
}  // namespace engine

namespace game {

class DataManager;

class TutorialClickFocus : public Component {
    REFLECTED(TutorialClickFocus, Component)
    static void Describe(Fields<TutorialClickFocus>& fields);

protected:
    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    // One focus at a time dims the screen. It stands in the registry under this id, and any other hides its hand.
    static constexpr const char* OwnerId = "TutorialClickFocus";

    void Construct(Needs needs) { needs(_dataManager); }
    RectTransform* FindTarget() const;
    static Canvas& FindHost(Canvas& targetCanvas);
    void BuildPanels(const Canvas& host);
    void PlacePanels();

    Ref<RectTransform> _target;  // Without one, the focus takes the task card that holds the hand, or else its parent.
    Color _dimColor{0, 0, 0, 0.75f};
    int32_t _handSortingOrder = 100;
    Ref<Sprite> _holeCorners;                   // dims the corners around a control whose own are round
    std::array<Ref<RectTransform>, 4> _panels;  // They lie below, above, left and right of the target.
    Ref<RectTransform> _focusTarget, _holder, _hole;
    Ref<ScrollView> _scrollView;
    bool _scrollDisabledByThis = false;
    bool _handHiddenByThis = false;
    DataManager* _dataManager = nullptr;
};

}  // namespace game
