#pragma once
#include "engine/ui/scroll_view.h"
#include "game/names.h"

namespace game {

// Brings one child of a list into view.
class AutoScroller : public Component {
    REFLECTED(AutoScroller, Component)
    static void Describe(Fields<AutoScroller>& fields);

public:
    // Both are none without a scroll view.
    RectTransform* Content() const { return scroll ? scroll->GetContent() : nullptr; }
    RectTransform* Viewport() const { return scroll ? &scroll->GetViewport() : nullptr; }

    void CenterChildIndex(int index);  // clamped

private:
    Ref<ScrollView> scroll;
};

}  // namespace game
