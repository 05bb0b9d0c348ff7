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

    // The tint multiplies the colour. Controls use it to show that they are pressed or disabled.
    const Color& GetTint() const { return _tint; }
    void SetTint(const Color& tint);

    // While this is on, fingers don't reach what lies behind the graphic.
    bool CatchesPointers() const { return _catchesPointers; }
    void SetCatchesPointers(bool catches) { _catchesPointers = catches; }

    Material* GetMaterial() const { return _material.Get(); }  // null for the default material

    // Returns what is drawn, in the rectangle's space and with all effects.
    const UiBatch& GetPicture() const;

    void OnRectChanged() override { RequestDrawing(); }

protected:
    // `rect` is the rectangle in its own space, where the pivot is (0, 0).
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

// Draws the graphic's shapes once more behind it, in one colour.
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
