#pragma once
// The small components and drawn shapes of the wall screen and its popup.
#include <array>

#include "engine/space/math.h"
#include "engine/tween/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/pointers.h"
#include "game/wall_meta/wall_materials.h"

namespace engine {
class PushButton;
}

namespace game {

class Button;

// Shrinks the child "Label" of a button, or else its child "Portrait", while the button is pressed.
class WallPressScale : public Component, public IPressHandler, public IHoverHandler {
    REFLECTED(WallPressScale, Component, IPressHandler, IHoverHandler)

public:
    void OnPress(PointerEvent& event) override;
    void OnRelease(PointerEvent&) override { _press.PlayBackwards(); }
    void OnEnter(PointerEvent&) override {}
    void OnExit(PointerEvent&) override { _press.PlayBackwards(); }

protected:
    void OnStart() override;
    void OnDisable() override;
    void OnDestroy() override { _press.Kill(); }

private:
    Ref<PushButton> _button;
    Ref<Button> _uiButton;
    Tween _press;
    Ref<Transform> _visual;
};

// The outline of a slot's front face, which perspective makes an uneven quadrangle.
class WallSlotOutline : public Graphic {
    REFLECTED(WallSlotOutline, Graphic)

public:
    // The corners are the lower left, lower right, upper left and upper right one. They are measured from the upper
    // left corner of the rectangle, with y pointing up.
    void SetCorner(int index, vec2 point);
    float StrokeWidth() const { return _strokeWidth; }
    void SetStrokeWidth(float width);

protected:
    void Draw(UiBatch& picture, const Rect& rect) const override;

private:
    std::array<vec2, 4> _corners{};
    float _strokeWidth = 4;
};

// A piece of wall of one material, drawn at an angle. Its texture is the atlas of the wall's blocks.
class WallMaterialArt : public RawImage {
    REFLECTED(WallMaterialArt, RawImage)

public:
    static Rect GetCell(WallMaterial material, int variant);  // in the atlas

    void SetMaterial(WallMaterial material);

protected:
    void Draw(UiBatch& picture, const Rect& rect) const override;

private:
    WallMaterial _material = WallMaterial::Wood;
};

// A rectangle of one colour with round corners.
class WallBuildCostPill : public Graphic {
    REFLECTED(WallBuildCostPill, Graphic)

protected:
    void Draw(UiBatch& picture, const Rect& rect) const override;
};

}  // namespace game
