#pragma once
// The steps that any template may use: switch, colour, fade, scale, play.
#include <string>

#include "engine/animation/clip_player.h"
#include "engine/particles/particle_effect.h"
#include "engine/tween/tween.h"
#include "engine/ui/groups.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/ui/behaviours/behaviour.h"

namespace game {

class Interactable;

// ---- at once

class EnableDisableElementBehaviour : public Behaviour {
    REFLECTED(EnableDisableElementBehaviour, Behaviour)
    static void Describe(Fields<EnableDisableElementBehaviour>& fields);
    void Finish() override;
    std::vector<Ref<SceneObject>> _enableElements, _disableElements;
};

// A value for each of several elements: [ { "element": "#Icon", "value": "gold" } ].
template <class Element, class Value>
struct ElementValue {
    Ref<Element> element;
    Value value{};
    static void Describe(Fields<ElementValue>& fields) { FIELDS(element, value); }
};

class SetImagesColorBehaviour : public Behaviour {
    REFLECTED(SetImagesColorBehaviour, Behaviour)
    static void Describe(Fields<SetImagesColorBehaviour>& fields);
    void Finish() override;
    std::vector<ElementValue<Graphic, Color>> _imagesColor;
};

class SetTextsColorBehaviour : public Behaviour {
    REFLECTED(SetTextsColorBehaviour, Behaviour)
    static void Describe(Fields<SetTextsColorBehaviour>& fields);
    void Finish() override;
    std::vector<ElementValue<Label, Color>> _textsColor;
};

class SetImagesSpriteBehaviour : public Behaviour {
    REFLECTED(SetImagesSpriteBehaviour, Behaviour)
    static void Describe(Fields<SetImagesSpriteBehaviour>& fields);
    void Finish() override;
    std::vector<ElementValue<Image, Ref<Sprite>>> _imagesSprite;
};

class SetTextsValueBehaviour : public Behaviour {
    REFLECTED(SetTextsValueBehaviour, Behaviour)
    static void Describe(Fields<SetTextsValueBehaviour>& fields);
    void Finish() override;
    std::vector<ElementValue<Label, std::string>> _textsValue;  // shown without a translation
};

class TransformScaleBehaviour : public Behaviour {
    REFLECTED(TransformScaleBehaviour, Behaviour)
    static void Describe(Fields<TransformScaleBehaviour>& fields);
    void Finish() override;
    Ref<Transform> _rect;
    glm::vec3 _scale{1};
};

// ---- over time

class FadeBehaviour : public Behaviour {
    REFLECTED(FadeBehaviour, Behaviour)
    static void Describe(Fields<FadeBehaviour>& fields);
    Task<> Run(CancelToken token) override;
    void Finish() override;

    Ref<AlphaGroup> _alphaGroup;
    float _startAlfa = 0, _endAlfa = 1, _duration = 0.25f;
    bool _isPauseTween = false;  // fades from what there is, and stays there when it is interrupted
    bool _dontWaitCompletion = false;
    Tween _tween;
};

class TransformScaleOverTimeBehaviour : public Behaviour {
    REFLECTED(TransformScaleOverTimeBehaviour, Behaviour)
    static void Describe(Fields<TransformScaleOverTimeBehaviour>& fields);
    Task<> Run(CancelToken token) override;
    void Finish() override;

    Ref<Transform> _rect;
    glm::vec3 _startScale{0}, _endScale{1};
    Ease _ease = Ease::OutQuad;
    float _duration = 0.25f;
    Tween _tween;
};

// Plays the first clip of a ClipPlayer. Until then the object shows the clip's first pose.
class PlayAnimationBehaviour : public Behaviour {
    REFLECTED(PlayAnimationBehaviour, Behaviour)
    static void Describe(Fields<PlayAnimationBehaviour>& fields);

public:
    void Initialize(DataRef data) override;

private:
    Task<> Run(CancelToken token) override;
    void Finish() override;

    Ref<ClipPlayer> _animation;
    bool _isWaitEnd = false;
};

class PlayVFXBehaviour : public Behaviour {
    REFLECTED(PlayVFXBehaviour, Behaviour)
    static void Describe(Fields<PlayVFXBehaviour>& fields);

public:
    void Initialize(DataRef data) override;

private:
    Task<> Run(CancelToken token) override;
    void Finish() override;

    Ref<ParticleEffect> _particle;
    bool _isWaitEnd = false;
};

// Plays a sound each time it is executed, and doesn't wait for its end.
class PlayAudioBehaviour : public Behaviour {
    REFLECTED(PlayAudioBehaviour, Behaviour)
    static void Describe(Fields<PlayAudioBehaviour>& fields);

public:
    Task<> Execute() override;
    void Interrupt() override {}

private:
    std::string _spawnItem;  // the sound's id
};

// Waits until the player presses the button.
class WaitButonClickBehaviour : public Behaviour {
    REFLECTED(WaitButonClickBehaviour, Behaviour)
    static void Describe(Fields<WaitButonClickBehaviour>& fields);
    Task<> Run(CancelToken token) override;

    Ref<Interactable> _button;
};

// ---- bundles

// How a button looks in one of its states, and while it is pressed then. Its steps run side by side.
class ButtonStateBehaviour : public Behaviour {
    REFLECTED(ButtonStateBehaviour, Behaviour)
    static void Describe(Fields<ButtonStateBehaviour>& fields);

public:
    void Initialize(DataRef data) override;
    Task<> Execute() override;
    Task<> ExecutePressed();
    void Interrupt() override { game::Interrupt(_defaultStateBehaviours); }

private:
    void Construct(Container& container);
    static Task<> Start(const Behaviours& steps);

    Behaviours _defaultStateBehaviours, _pressedStateBehaviours;
};

}  // namespace game
