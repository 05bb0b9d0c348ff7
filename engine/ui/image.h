#pragma once
// Graphics that show a sprite or a texture.
#include "engine/ui/graphic.h"
#include "engine/ui/sprite.h"

namespace engine {

// Stretches a sprite over the rectangle, but not the borders that the sprite may have. Without a sprite it fills the
// rectangle with its colour.
class Image : public Graphic {
    REFLECTED(Image, Graphic)
    static void Describe(Fields<Image>& fields);

public:
    // Where the visible part begins when the fill amount is below 1. The last two turn about the middle, from the top on.
    enum class FillFrom : uint8_t { Left, Right, Bottom, Top, Clockwise, CounterClockwise };

    Sprite* GetSprite() const { return _sprite.Get(); }
    void SetSprite(Sprite* sprite);
    float GetFillAmount() const { return _fillAmount; }
    void SetFillAmount(float amount);  // 0 to 1
    // With this on, the sprite keeps its proportions and lies in the middle of the rectangle.
    void SetKeepsAspect(bool keeps);

    WantedSize GetWantedSize(Axis axis) const override;

protected:
    void Draw(UiBatch& picture, const Rect& rect) const override;

private:
    Ref<Sprite> _sprite;
    float _fillAmount = 1;
    FillFrom _fillFrom = FillFrom::Left;
    bool _keepsAspect = false;
};

// A texture, or a part of it.
class RawImage : public Graphic {
    REFLECTED(RawImage, Graphic)
    static void Describe(Fields<RawImage>& fields);

public:
    Texture* GetTexture() const { return _texture.Get(); }
    void SetTexture(Texture* texture);
    const Rect& GetUv() const { return _uv; }
    void SetUv(const Rect& uv);  // from (0, 0), the texture's lower left corner, to (1, 1)

protected:
    void Draw(UiBatch& picture, const Rect& rect) const override;

private:
    Ref<Texture> _texture;
    Rect _uv{glm::vec2(0), glm::vec2(1)};
};

}  // namespace engine
