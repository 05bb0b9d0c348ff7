#pragma once
// Pictures on a canvas.
#include "engine/ui/graphic.h"
#include "engine/ui/sprite.h"

namespace engine {

// A sprite, stretched over its rectangle; one with borders keeps them. Without a sprite it is a plain area of colour.
class Image : public Graphic {
    REFLECTED(Image, Graphic)
    static void Describe(Fields<Image>& fields);

public:
    // Where the part that is seen begins when the fill amount is below 1.
    enum class FillFrom : uint8_t {
        Left,
        Right,
        Bottom,
        Top,
        Clockwise,
        CounterClockwise
    };  // round ones start at the top

    Sprite* GetSprite() const { return _sprite.Get(); }
    void SetSprite(Sprite* sprite);
    float GetFillAmount() const { return _fillAmount; }
    void SetFillAmount(float amount);  // 0 to 1
    // On: the sprite is as large as fits, in the middle of the rectangle.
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
