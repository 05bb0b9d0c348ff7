#pragma once
#include "engine/ui/graphic.h"

namespace engine {

class Sprite;

// Shows the ParticleEffect of its object on the canvas, at its place among the other elements; a metre of the effect is
// a unit of the canvas.
class UiParticles : public Graphic {
    REFLECTED(UiParticles, Graphic)
    static void Describe(Fields<UiParticles>& fields);

public:
    UiParticles() { SetCatchesPointers(false); }

protected:
    void Draw(UiBatch& picture, const Rect& rect) const override;
    void OnEnable() override;
    void OnLateUpdate() override;

private:
    Ref<Sprite> _sprite;  // of each particle; particles without one are plain
    bool _wasPlaying = false;
};

}  // namespace engine
