/*
 * Works out where a rectangle lies from its anchors, pivot, anchored position and size delta.
 * Changes to anchors, pivot or size end in Refresh, which derives size and local position from the
 * parent's rectangle. If the rectangle itself changed, Refresh goes on to the children and then to
 * the object's own UI components. Sizes thus flow downwards, so a parent must be up to date before
 * its children are worked out.
 */
#include "engine/ui/rect_transform.h"

#include <algorithm>

#include "engine/base/json.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui.h"

namespace engine {

namespace {

struct NamedAnchors {
    std::string_view name;
    glm::vec2 min, max;
};
constexpr NamedAnchors named[] = {
    {"center", {0.5f, 0.5f}, {0.5f, 0.5f}},
    {"left", {0, 0.5f}, {0, 0.5f}},
    {"right", {1, 0.5f}, {1, 0.5f}},
    {"top", {0.5f, 1}, {0.5f, 1}},
    {"bottom", {0.5f, 0}, {0.5f, 0}},
    {"lower left", {0, 0}, {0, 0}},
    {"upper left", {0, 1}, {0, 1}},
    {"upper right", {1, 1}, {1, 1}},
    {"lower right", {1, 0}, {1, 0}},
    // These stretch with the parent: in all directions, or along one edge or the middle.
    {"fill", {0, 0}, {1, 1}},
    {"fill left", {0, 0}, {0, 1}},
    {"fill right", {1, 0}, {1, 1}},
    {"fill top", {0, 1}, {1, 1}},
    {"fill bottom", {0, 0}, {1, 0}},
    {"fill width", {0, 0.5f}, {1, 0.5f}},
    {"fill height", {0.5f, 0}, {0.5f, 1}},
};

}  // namespace

void Anchors::FromJson(const Json& json) {
    if (json.IsText()) {
        const auto* found = std::ranges::find(named, json.GetText(), &NamedAnchors::name);
        if (found == std::end(named)) throw FormatError("there are no anchors " + json.GetText());
        *this = {found->min, found->max};
        return;
    }
    const Json::List& numbers = json.GetList();
    if (numbers.size() != 4) throw FormatError("expected a name or four numbers");
    auto number = [&](size_t i) { return float(numbers[i].GetNumber()); };
    *this = {{number(0), number(1)}, {number(2), number(3)}};
}

// The name is not kept: "fill" is written as 0, 0, 1, 1, the order in which FromJson reads
// numbers.
Json Anchors::ToJson() const { return Json::List{min.x, min.y, max.x, max.y}; }

REGISTER(RectTransform)
void Rect::Describe(Fields<Rect>& fields) { FIELDS(min, max); }
void RectTransform::Describe(Fields<RectTransform>& fields) {
    fields("anchors", &RectTransform::_anchors);
    fields("pivot", &RectTransform::_pivot);
    fields("anchoredPosition", &RectTransform::_anchoredPosition);
    fields("size", &RectTransform::_sizeDelta);
}

RectTransform& RectTransform::Create(std::string name, SceneObject& parent) {
    return SceneObject::Create(std::move(name), &parent).ReplaceTransform<RectTransform>().Refresh();
}

RectTransform* RectTransform::GetParentRect() const { return Cast<RectTransform>(GetParent()); }

glm::vec2 RectTransform::GetParentSize() const {
    const RectTransform* parent = GetParentRect();
    return parent ? parent->_size : glm::vec2(0);
}

RectTransform& RectTransform::SetAnchors(glm::vec2 min, glm::vec2 max) {
    _anchors.min = min;
    _anchors.max = max;
    return Refresh();
}
RectTransform& RectTransform::SetPivot(glm::vec2 pivot) {
    _pivot = pivot;
    return Refresh();
}
RectTransform& RectTransform::SetAnchoredPosition(glm::vec2 position) {
    _anchoredPosition = position;
    return Refresh();
}
RectTransform& RectTransform::SetSizeDelta(glm::vec2 size) {
    _sizeDelta = size;
    return Refresh();
}
// Follows from Refresh: with anchors 0 to 1, a parent 400 wide, pivot 0.5 and offsets 10 and -10,
// the size delta is -20 and the anchored position 0, which gives a width of 380.
RectTransform& RectTransform::SetOffsets(glm::vec2 min, glm::vec2 max) {
    _sizeDelta = max - min;
    _anchoredPosition = min + _sizeDelta * _pivot;
    return Refresh();
}
RectTransform& RectTransform::Stretch(glm::vec4 margins) {
    _anchors.min = glm::vec2(0);
    _anchors.max = glm::vec2(1);
    return SetOffsets({margins.x, margins.y}, {-margins.z, -margins.w});
}

void RectTransform::SetSize(Axis axis, float size) {
    const int i = int(axis);
    // Solves the size formula of Refresh for the size delta: 300 wanted in a parent of 400 with
    // anchors 0 to 1 gives -100.
    _sizeDelta[i] = size - GetParentSize()[i] * (_anchors.max[i] - _anchors.min[i]);
    Refresh();
}

void RectTransform::SetInset(Axis axis, float distance, float size) {
    const int i = int(axis);
    const bool isVertical = axis == Axis::Vertical;
    _anchors.min[i] = _anchors.max[i] = isVertical ? 1 : 0;
    _sizeDelta[i] = size;
    // The position is that of the pivot, not of the edge. Distance 20, size 80 and pivot 0.5 give
    // 60 from the left, but -60 from the top, since y points up.
    _anchoredPosition[i] = isVertical ? -distance - size * (1 - _pivot[i]) : distance + size * _pivot[i];
    Refresh();
}

std::array<glm::vec3, 4> RectTransform::GetLocalCorners() const {
    const Rect rect = GetRect();
    return {{{rect.min, 0}, {rect.min.x, rect.max.y, 0}, {rect.max, 0}, {rect.max.x, rect.min.y, 0}}};
}
std::array<glm::vec3, 4> RectTransform::GetWorldCorners() const {
    std::array<glm::vec3, 4> corners = GetLocalCorners();
    for (glm::vec3& corner : corners) corner = ToWorld(corner);
    return corners;
}

glm::vec2 RectTransform::GetAnchorPoint(const RectTransform* parent) const {
    // The parent's space has its origin at the parent's pivot, hence the start at its lower left
    // corner. Without a parent rectangle the anchored position is simply the local position.
    return parent ? parent->GetRect().min + parent->_size * glm::mix(_anchors.min, _anchors.max, _pivot) : glm::vec2(0);
}

void RectTransform::SetLocalPosition(const glm::vec3& position) {
    // Kept in step with the position, or the next Refresh would move the object back to its old
    // place.
    _anchoredPosition = glm::vec2(position) - GetAnchorPoint(GetParentRect());
    Transform::SetLocalPosition(position);
}

RectTransform& RectTransform::Refresh() {
    const RectTransform* parent = GetParentRect();
    const Rect before = _known;
    _size = (parent ? parent->_size : glm::vec2(0)) * (_anchors.max - _anchors.min) + _sizeDelta;
    _known = GetRect();
    // Calls the base method, as the override would work the anchored position out anew from the
    // result. The depth isn't governed by anchors and stays.
    Transform::SetLocalPosition({GetAnchorPoint(parent) + _anchoredPosition, _localPosition.z});
    // Children depend on this rectangle alone, not on where it lies, so a mere move ends here. As
    // _known is already stored, a component that calls back into Refresh without changing the
    // rectangle ends here too.
    if (_known == before) return *this;
    for (const auto& child : GetObject().GetChildren())
        if (auto* rect = Cast<RectTransform>(&child->GetTransform())) rect->Refresh();
    for (const auto& component : GetObject().GetComponents())
        if (component->IsActiveAndEnabled() && component->GetType().IsA(UiComponent::type))
            static_cast<UiComponent&>(*component).OnRectChanged();
    return *this;
}

void RectTransform::OnParentChanged() { Refresh(); }

void RectTransform::OnChildrenChanged() {
    Ui& ui = Ui::Current();
    ui.MarkChanged();
    ui.layout.Request(*this);
}

glm::vec2 RectTransform::ScreenToLocal(glm::vec2 screenPoint) const {
    const Canvas* canvas = Canvas::FindAbove(GetObject());
    if (!canvas) return glm::vec2(ToLocal({screenPoint, 0}));
    // The matrix works on points with a third coordinate of 1, and a camera with perspective
    // leaves another value there, so the result must be divided by it.
    const glm::vec3 point = glm::inverse(canvas->GetRoot().GetToPixels(*this)) * glm::vec3(screenPoint, 1);
    return glm::vec2(point) / point.z;
}

glm::vec2 RectTransform::LocalToScreen(glm::vec2 point) const {
    const Canvas* canvas = Canvas::FindAbove(GetObject());
    if (!canvas) return glm::vec2(ToWorld({point, 0}));
    const glm::vec3 pixels = canvas->GetRoot().GetToPixels(*this) * glm::vec3(point, 1);
    return glm::vec2(pixels) / pixels.z;
}

}  // namespace engine
