#pragma once
#include "engine/scene/component.h"
#include "engine/tween/tween.h"
#include "game/names.h"

namespace game {

// Springs up to its size whenever it appears.
class AppearAnimation : public Component {
    REFLECTED(AppearAnimation, Component)
    static void Describe(Fields<AppearAnimation>& fields);

protected:
    void OnEnable() override;

private:
    float _startScale = 0.8f;
    float _duration = 0.25f;
    Tween _tween;
};

}  // namespace game
