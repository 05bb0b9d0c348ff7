/*
 * Scrolls a list by moving its content so that the chosen child lands at a fixed place in the
 * view.
 */
#include "game/ui/widgets/auto_scroller.h"

#include <algorithm>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/ui.h"

namespace game {

REGISTER(AutoScroller)
void AutoScroller::Describe(Fields<AutoScroller>& fields) { FIELDS(scroll); }

void AutoScroller::CenterChildIndex(int index) {
    RectTransform* content = Content();
    if (!content || content->GetObject().GetChildren().empty()) return;
    const auto& children = content->GetObject().GetChildren();
    index = std::clamp(index, 0, int(children.size()) - 1);
    Log::Info(Format("The list scrolls to its child {0}", index));

    Ui& ui = Ui::Current();
    // The positions read below are valid only after the layout has run, for instance when children
    // were just added.
    ui.Update();
    ui.layout.Rebuild(*content);
    ui.Update();
    constexpr glm::vec2 Place(0, -350);  // of the child, from the pivot of the scroll view
    auto inView = [&](const Transform& transform) {
        return glm::vec2(scroll->GetRect().ToLocal(transform.GetPosition()));
    };
    // The present scroll position cancels out. With the content at y 100 and the child at -500,
    // the result is 100 + 500 - 350 = 250; the child, 600 below the content, then stands at -350.
    content->SetAnchoredPosition(inView(*content) - inView(children[index]->GetTransform()) + Place);
}

}  // namespace game
