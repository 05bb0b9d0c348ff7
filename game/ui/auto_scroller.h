#pragma once
#include "engine/ui/scroll_view.h"
#include "game/names.h"

namespace game {

// Brings one child of a list into view.
class AutoScroller : public Component {
    REFLECTED(AutoScroller, Component)
    static void Describe(Fields<AutoScroller>& fields);

public:
    void CenterChildIndex(int index);  // clamped

private:
    Ref<ScrollView> scroll;
};

}  // namespace game
