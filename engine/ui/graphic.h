#pragma once
// A graphic is a visible element of a canvas. It draws into a batch of its own, and again only when it has changed;
// moving, fading and scrolling cost nothing but a new place. Draw a shape of your own by deriving from it:
//
//     void Arrow::Draw(UiBatch& picture) const { picture.Add({}, corners, indices); }
#include "engine/render/ui_batch.h"
#include "engine/space/color.h"
#include "engine/ui/ui_component.h"

namespace engine {

class Material;

class Graphic : public UiComponent {
    REFLECTED(Graphic, UiComponent)
    static void Describe(Fields<Graphic>& fields);

public:
    const Color& GetColor() const { return _color; }
    void SetColor(const Color& color);
    void SetAlpha(float alpha) { SetColor(_color.WithAlpha(alpha)); }

    // Multiplies the colour: how a control shows that it is pressed or disabled.
    const Color& GetTint() const { return _tint; }
    void SetTint(const Color& tint);

    // Whether a finger stops here: what lies below doesn't feel it.
    bool CatchesPointers() const { return _catchesPointers; }
    void SetCatchesPointers(bool catches) { _catchesPointers = catches; }

    Material* GetMaterial() const { return _material.Get(); }  // none: the usual one
    void SetMaterial(Material* material);

    // In the rectangle's space, with effects.
    const UiBatch& GetPicture() const;

    void OnRectChanged() override { RequestDrawing(); }

protected:
    // Where `rect` is GetRect().GetRect(): the pivot is (0, 0).
    virtual void Draw(UiBatch& picture, const Rect& rect) const = 0;
    // Marks the batch as out of date, so that the graphic is drawn again.
    void RequestDrawing();

    void OnEnable() override { RequestDrawing(); }
    void OnDisable() override { RequestDrawing(); }
    void OnMoved() override;

private:
    friend class Effect;

    Color _color;
    Color _tint;
    bool _catchesPointers = true;
    Ref<Material> _material;
    mutable UiBatch _picture;
    mutable bool _isStale = true;
};

// Modifies the batches of the graphics on the same object.
class Effect : public UiComponent {
    REFLECTED(Effect, UiComponent)

public:
    virtual void Change(UiBatch& picture) const = 0;

protected:
    void RequestDrawing();
    void OnEnable() override { RequestDrawing(); }
    void OnDisable() override { RequestDrawing(); }
};

// The same shapes once more behind the graphic, in one colour.
class Shadow : public Effect {
    REFLECTED(Shadow, Effect)
    static void Describe(Fields<Shadow>& fields);

public:
    void SetLook(const Color& color, glm::vec2 offset);
    void Change(UiBatch& picture) const override;

private:
    Color _color{0, 0, 0, 0.5f};
    glm::vec2 _offset{3, -4};
};

}  // namespace engine
