#pragma once
// A shine that runs across a widget again and again.
#include "engine/tween/tween.h"
#include "engine/ui/ui_component.h"
#include "game/names.h"

namespace game {

class FlashAnimation : public Component {
    REFLECTED(FlashAnimation, Component)
    static void Describe(Fields<FlashAnimation>& fields);

public:
    void Play();  // nothing while it plays
    void Stop();  // the shine goes back to its start

protected:
    void OnEnable() override;
    void OnDisable() override { Stop(); }

private:
    Task<> Sweep(CancelToken token);
    void PlaceFlash();

    float _startX = -300, _endX = 300;  // anchored, of the shine
    float _startDelay = 0, _duration = 0.6f, _loopDelay = 2;
    bool _isAutoPlay = true, _playOnce = false;
    Ref<RectTransform> _flash;

    CancelSource _tokenSource;
    Tween _tween;
    bool _isPlaying = false;
};

}  // namespace game
