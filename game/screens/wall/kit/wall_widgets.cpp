/*
 * Draws the wall screen's shapes as coloured or textured vertices, and shrinks part of a button
 * while it is pressed. The Draw methods turn a rectangle and the stored state into quads or a
 * triangle fan, and the setters request a new drawing when their value changes. The press
 * animation is built once at the start, then played, reversed or rewound by the pointer and
 * lifetime handlers.
 */
#include "game/screens/wall/kit/wall_widgets.h"

#include "engine/base/register.h"
#include "engine/render/material.h"
#include "engine/render/texture.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/transform_tweens.h"
#include "engine/ui/controls.h"
#include "game/ui/buttons/button.h"
#include "game/walls/mesh/wall_atlas.h"

namespace game {

REGISTER(WallPressScale)
REGISTER(WallSlotOutline)
REGISTER(WallMaterialArt)
REGISTER(WallBuildCostPill)

namespace {

// The corners show the lower left, upper left, upper right and lower right corner of the cell.
void AddQuad(UiBatch& picture, Texture* texture, const std::array<vec2, 4>& corners, const Rect& cell,
             const Color& color) {
    // Both triangles share the diagonal from corner 0 to corner 2, so the corners must go around
    // the quad in order.
    static constexpr uint16_t Triangles[] = {0, 1, 2, 0, 2, 3};
    const UiVertex vertices[] = {{corners[0], cell.min, color},
                                 {corners[1], {cell.min.x, cell.max.y}, color},
                                 {corners[2], cell.max, color},
                                 {corners[3], {cell.max.x, cell.min.y}, color}};
    picture.Add({texture, nullptr, {}}, vertices, Triangles);
}

Rect ToRect(const vec4& cell) { return {{cell.x, cell.y}, {cell.z, cell.w}}; }

}  // namespace

// ---- WallPressScale

void WallPressScale::OnStart() {
    constexpr float PressedScale = 0.95f, PressSeconds = 0.07f;
    _button = GetComponent<PushButton>();
    _uiButton = GetComponent<Button>();
    const SceneObject* visual = GetObject().Find("Label");
    if (!visual) visual = GetObject().Find("Portrait");
    if (!visual) return;
    _visual = &visual->GetTransform();
    // The tween is built once and kept paused, so that a press can play it and a release can run
    // it back. Unscaled time keeps it moving while the game is paused.
    _press = ScaleTo(*_visual, PressedScale, PressSeconds).Unscaled().BoundTo(GetObject());
    _press.Pause();
}

void WallPressScale::OnPress(PointerEvent&) {
    // One interactable button of either kind is enough. The release handlers skip this check, so a
    // button disabled during its press still grows back.
    if ((_button && _button->IsInteractable()) || (_uiButton && _uiButton->IsInteractable())) _press.Play();
}

void WallPressScale::OnDisable() {
    // Without this, an object hidden in mid-press would come back shrunk.
    _press.Rewind();
    if (_visual) _visual->SetLocalScale(vec3(1));
}

// ---- WallSlotOutline

void WallSlotOutline::SetCorner(int index, vec2 point) {
    // The comparison is with the stored corner, so a slow drift adds up until it exceeds 0.00001
    // units and is drawn.
    const vec2 move = point - _corners.at(index);
    if (glm::dot(move, move) < 1e-10f) return;
    _corners[index] = point;
    RequestDrawing();
}

void WallSlotOutline::SetStrokeWidth(float width) {
    if (std::exchange(_strokeWidth, width) != width) RequestDrawing();
}

void WallSlotOutline::Draw(UiBatch& picture, const Rect& rect) const {
    // Goes lower left, lower right, upper right, upper left and back. The stored order 0, 1, 2, 3
    // would draw a diagonal.
    constexpr int Round[] = {0, 1, 3, 2, 0};
    const vec2 origin(rect.min.x, rect.max.y);
    for (int edge = 0; edge < 4; ++edge) {
        const vec2 from = origin + _corners[Round[edge]], to = origin + _corners[Round[edge + 1]];
        const vec2 along = Normalize(to - from);
        // Half the stroke lies on either side of the edge. An edge pointing right with a width of
        // 4 gets the side (0, 2).
        const vec2 side = vec2(-along.y, along.x) * (_strokeWidth / 2);
        AddQuad(picture, nullptr, {from - side, from + side, to + side, to - side}, {}, GetColor());
    }
}

// ---- WallMaterialArt

Rect WallMaterialArt::GetCell(WallMaterial material, int variant) {
    return ToRect(WallAtlas::Cell(material, variant, false));
}

void WallMaterialArt::SetMaterial(WallMaterial material) {
    if (std::exchange(_material, material) != material) RequestDrawing();
}

void WallMaterialArt::Draw(UiBatch& picture, const Rect& rect) const {
    constexpr float SideWidth = 18, SideRise = 12, FaceRise = 24, Rim = 0.02f;
    constexpr int Variants = 4;
    // Maps u from left to right and v from bottom to top. In a rectangle of 100 by 60 the face is
    // 82 wide, its lower edge falls from (0, 24) to (82, 0), and its upper left corner reaches 24
    // above the rectangle.
    const auto onFace = [&](float u, float v) {
        return rect.min + vec2((rect.GetWidth() - SideWidth) * u, rect.GetHeight() * v + FaceRise * (1 - u));
    };
    const auto addFace = [&](vec2 from, vec2 to, const Rect& cell, const Color& color) {
        AddQuad(picture, GetTexture(),
                {onFace(from.x, from.y), onFace(from.x, to.y), onFace(to.x, to.y), onFace(to.x, from.y)}, cell, color);
    };

    // The dark backing must come first. The blocks then cover it except for the rim.
    addFace(vec2(-Rim), vec2(1 + Rim), ToRect(WallAtlas::WhiteCell), ColorBytes(12, 19, 28));

    const int courses = _material == WallMaterial::Metal ? 1 : 3;
    const int units = _material == WallMaterial::Metal ? 1 : _material == WallMaterial::Wood ? 2 : 3;
    for (int course = 0; course < courses; ++course) {
        const float shift = course % 2 ? 0.5f : 0;
        // Starting at -1 fills the gap left of a shifted course. Wood's second course gets blocks
        // from 0 to 0.25, 0.25 to 0.75 and 0.75 to 1. In an unshifted course the block at -1 has
        // no width and is skipped, so the variant below is never negative.
        for (int unit = -1; unit < units; ++unit) {
            const vec2 from(std::max(0.f, (shift + unit) / units), float(course) / courses);
            const vec2 to(std::min(1.f, (shift + unit + 1) / units), float(course + 1) / courses);
            if (to.x > from.x) addFace(from, to, GetCell(_material, (unit + course) % Variants), Color::White);
        }
    }

    const vec2 bottom = onFace(1, 0), top = onFace(1, 1), depth(SideWidth, SideRise);
    AddQuad(picture, GetTexture(), {bottom, top, top + depth, bottom + depth}, GetCell(_material, 0),
            {0.48f, 0.48f, 0.48f, 1});
}

// ---- WallBuildCostPill

void WallBuildCostPill::Draw(UiBatch& picture, const Rect& rect) const {
    constexpr float LargestRadius = 12;
    constexpr int Steps = 6, RimVertices = 4 * (Steps + 1);
    // At most half the shorter side, so that the arcs can't overlap. A pill of 60 by 20 gets a
    // radius of 10 and half circles as its ends.
    const float radius = std::min(LargestRadius, std::min(rect.GetWidth(), rect.GetHeight()) / 2);
    const Rect core{rect.min + radius, rect.max - radius};
    const vec2 arcCenters[] = {core.max, {core.max.x, core.min.y}, core.min, {core.min.x, core.max.y}};

    std::vector<UiVertex> vertices{{rect.GetCenter(), vec2(0), GetColor()}};
    for (int corner = 0; corner < 4; ++corner)
        for (int step = 0; step <= Steps; ++step) {
            // Runs clockwise in steps of 15 degrees: the first corner goes from 90 to 0, the next
            // from 0 to -90. The centres follow the same order from the upper right.
            const float angle = glm::radians(90 * (1 - corner - float(step) / Steps));
            vertices.push_back(
                {arcCenters[corner] + radius * vec2(std::cos(angle), std::sin(angle)), vec2(0), GetColor()});
        }
    std::vector<uint16_t> triangles;
    // Vertex 0 is the middle of the fan. The remainder leads rim vertex 28 back to 1 and closes
    // the outline.
    for (uint16_t rim = 1; rim <= RimVertices; ++rim)
        triangles.insert(triangles.end(), {0, rim, uint16_t(rim % RimVertices + 1)});
    picture.Add({}, vertices, triangles);
}

}  // namespace game
