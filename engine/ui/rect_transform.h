#pragma once
// The place of an object on a canvas: a rectangle in that of its parent. Units are those of the canvas, x right, y up.
//
// Its corners hang on two anchors, points of the parent's rectangle from (0, 0) lower left to (1, 1) upper right. When
// both are the same point, the rectangle keeps its size and its distance from there; when they lie apart, it stretches
// with the parent. The pivot is the point of the rectangle that lies on the object's position, and about which it turns
// and scales.
//
//     rect.SetAnchors({0, 1}, {0, 1}).SetPivot({0, 1}).SetAnchoredPosition({20, -20}).SetSizeDelta({300, 80});
//     rect.Stretch();                     // over the whole parent
//     rect.Stretch({10, 10, 10, 10});     // with a margin on the left, bottom, right, top
//
// Content names the anchors: "anchors": "upper left", "fill", "fill top" (see rect_transform.cpp), or it gives their four
// numbers.
#include <array>
#include <string>

#include "engine/scene/transform.h"
#include "engine/ui/rect.h"

namespace engine {

class Json;

struct Anchors {
    glm::vec2 min{0.5f}, max{0.5f};

    Json ToJson() const;
    void FromJson(const Json& json);
};

class RectTransform : public Transform {
    REFLECTED(RectTransform, Transform)
    static void Describe(Fields<RectTransform>& fields);

public:
    // A new object below another, with a rectangle of 100 x 100 in its middle.
    static RectTransform& Create(std::string name, SceneObject& parent);

    RectTransform* GetParentRect() const;  // none below an object that has no rectangle

    glm::vec2 GetAnchorMin() const { return _anchors.min; }
    glm::vec2 GetAnchorMax() const { return _anchors.max; }
    glm::vec2 GetPivot() const { return _pivot; }
    // The offset of the pivot from its reference point, which divides the anchors as the pivot divides the rectangle.
    glm::vec2 GetAnchoredPosition() const { return _anchoredPosition; }
    // The size of the rectangle minus the distance between its anchors. With equal anchors this is simply the size.
    glm::vec2 GetSizeDelta() const { return _sizeDelta; }

    // The anchored position and size delta stay: the rectangle moves when its parent has a size.
    RectTransform& SetAnchors(glm::vec2 min, glm::vec2 max);
    RectTransform& SetAnchor(glm::vec2 point) { return SetAnchors(point, point); }
    RectTransform& SetPivot(glm::vec2 pivot);
    RectTransform& SetAnchoredPosition(glm::vec2 position);
    RectTransform& SetSizeDelta(glm::vec2 size);
    RectTransform& Stretch(glm::vec4 margins = glm::vec4(0));

    // Places the lower left corner so far from the lower anchor, and the upper right corner so far from the upper one.
    RectTransform& SetOffsets(glm::vec2 min, glm::vec2 max);

    // Gives it this size along one axis; the anchors stay.
    void SetSize(Axis axis, float size);
    // Anchors the rectangle to the parent's left or top edge, at the given distance and with the given length.
    void SetInset(Axis axis, float distance, float size);

    glm::vec2 GetSize() const { return _size; }
    // In its own space, where the pivot is (0, 0).
    Rect GetRect() const { return {-_pivot * _size, (1.f - _pivot) * _size}; }
    // Lower left, upper left, upper right, lower right.
    std::array<glm::vec3, 4> GetLocalCorners() const;
    std::array<glm::vec3, 4> GetWorldCorners() const;

    // Between pixels of the screen and the rectangle's own plane, through the camera of its canvas.
    glm::vec2 ScreenToLocal(glm::vec2 screenPoint) const;
    glm::vec2 LocalToScreen(glm::vec2 point) const;
    glm::vec3 ScreenToWorld(glm::vec2 screenPoint) const { return ToWorld({ScreenToLocal(screenPoint), 0}); }
    bool ContainsScreenPoint(glm::vec2 screenPoint) const { return GetRect().Contains(ScreenToLocal(screenPoint)); }

    // Moves its anchored position: it stays there until the parent's size changes.
    void SetLocalPosition(const glm::vec3& position) override;

protected:
    void OnParentChanged() override;
    void OnChildrenChanged() override;

private:
    friend class Layout;

    glm::vec2 GetParentSize() const;
    glm::vec2 GetAnchorPoint(const RectTransform* parent) const;  // in the parent's space
    // Brings size and position in line with the anchors, below too.
    RectTransform& Refresh();

    Anchors _anchors;
    glm::vec2 _pivot{0.5f};
    glm::vec2 _anchoredPosition{0}, _sizeDelta{100};
    glm::vec2 _size{100};
    Rect _known{glm::vec2(1), glm::vec2(0)};  // what the children and the components were told last; nothing yet
    bool _waitsForLayout = false;
};

}  // namespace engine
