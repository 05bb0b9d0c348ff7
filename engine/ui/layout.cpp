/*
 * Collects rectangles whose layout is out of date and lays them out from the outside in. Request
 * climbs to the outermost group that a change can affect and queues it once, which _waitsForLayout
 * ensures. Update hands the queue to Rebuild, which does the width completely and then the height:
 * measuring goes from the children up, arranging from the parents down.
 */
#include "engine/ui/layout.h"

#include <algorithm>

#include "engine/scene/scene_object.h"
#include "engine/ui/layout_element.h"

namespace engine {

namespace {

template <class Call>
void ForEachPart(const RectTransform& rect, const Call& call) {
    for (const auto& component : rect.GetObject().GetComponents())
        if (component->IsActiveAndEnabled() && component->GetType().IsA(UiComponent::type))
            call(static_cast<UiComponent&>(*component));
}

bool Has(const RectTransform& rect, UiComponent::Arranges what) {
    bool has = false;
    ForEachPart(rect, [&](UiComponent& part) { has |= part.GetArranges() == what; });
    return has;
}

template <class Call>
void ForEachChild(const RectTransform& rect, const Call& call) {
    for (const auto& child : rect.GetObject().GetChildren())
        if (child->IsActive())
            if (auto* childRect = Cast<RectTransform>(&child->GetTransform())) call(*childRect);
}

int GetDepth(const RectTransform& rect) {
    int depth = 0;
    for (const SceneObject* object = rect.GetObject().GetParent(); object; object = object->GetParent()) ++depth;
    return depth;
}

}  // namespace

void Layout::Request(RectTransform& rect) {
    RectTransform* root = &rect;
    // The climb ends at the first parent that doesn't arrange its children, since the change can't
    // push anything beyond it.
    for (RectTransform* above = rect.GetParentRect(); above && Has(*above, UiComponent::Arranges::Children);
         above = above->GetParentRect())
        root = above;
    if (root->_waitsForLayout) return;
    // Neither a parent nor the rectangle itself arranges anything here, so there is nothing to do.
    if (root == &rect && !Has(rect, UiComponent::Arranges::Children) && !Has(rect, UiComponent::Arranges::Itself))
        return;
    root->_waitsForLayout = true;
    _waiting.emplace_back(root);
}

void Layout::Update() {
    // Arranging one group may change the size of another that lies further down.
    for (int round = 0; round < 10 && !_waiting.empty(); ++round) {
        // Taken out first, because a Rebuild may request more. That goes into the next round, and
        // what is left after ten rounds waits for the next Update.
        std::vector<Ref<RectTransform>> now = std::move(_waiting);
        _waiting.clear();
        // From the root downwards: what lies above decides on the size of what lies below.
        std::vector<std::pair<int, size_t>> order;
        for (size_t i = 0; i < now.size(); ++i)
            if (now[i]) order.emplace_back(GetDepth(*now[i]), i);
        // Equal depths keep the order of their requests, as the index is compared next.
        std::ranges::sort(order);
        for (const auto& [depth, i] : order)
            if (now[i]) Rebuild(*now[i]);
    }
}

void Layout::Rebuild(RectTransform& rect) {
    rect._waitsForLayout = true;  // what is requested below it meanwhile is part of this
    // Width before height, because the height of a wrapped text follows from its width.
    for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
        Measure(rect, axis);
        Arrange(rect, axis);
    }
    rect._waitsForLayout = false;
}

void Layout::Measure(RectTransform& rect, Axis axis) {
    // Children first, so that a group can add up sizes that are already known.
    if (Has(rect, UiComponent::Arranges::Children))
        ForEachChild(rect, [&](RectTransform& child) { Measure(child, axis); });
    ForEachPart(rect, [&](UiComponent& part) { part.Measure(axis); });
}

void Layout::Arrange(RectTransform& rect, Axis axis) {
    // Its own size first: the children lie in it.
    for (const auto what : {UiComponent::Arranges::Itself, UiComponent::Arranges::Children})
        ForEachPart(rect, [&](UiComponent& part) {
            if (part.GetArranges() == what) part.Arrange(axis);
        });
    if (Has(rect, UiComponent::Arranges::Children))
        ForEachChild(rect, [&](RectTransform& child) { Arrange(child, axis); });
}

WantedSize Layout::GetWantedSize(const RectTransform& rect, Axis axis) {
    // The parts' greatest wishes count: a label that prefers 80 and an image that prefers 100 give
    // 100. A LayoutElement with 60 then makes it 60, while its negative values leave the parts'
    // result as it is.
    WantedSize wanted{0, 0, 0}, own;
    ForEachPart(rect, [&](UiComponent& part) {
        const WantedSize size = part.GetWantedSize(axis);
        if (part.GetType().IsA(LayoutElement::type)) {
            own = size;
            return;
        }
        wanted.min = std::max(wanted.min, size.min);
        wanted.preferred = std::max(wanted.preferred, size.preferred);
        wanted.flexible = std::max(wanted.flexible, size.flexible);
    });
    // What is said about the element as a whole counts more than what its parts say.
    if (own.min >= 0) wanted.min = own.min;
    if (own.preferred >= 0) wanted.preferred = own.preferred;
    if (own.flexible >= 0) wanted.flexible = own.flexible;
    // A minimum of 50 lifts a preferred size of 30 to 50.
    wanted.preferred = std::max(wanted.preferred, wanted.min);
    return wanted;
}

}  // namespace engine
