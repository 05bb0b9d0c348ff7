#pragma once
// What the player sees of a dialogue: two portraits and a speech bubble.
#include "engine/content/template.h"
#include "engine/tween/tween.h"
#include "game/tutorial/narrative/narrative_manager.h"

namespace engine {
class AlphaGroup;
class Label;
}  // namespace engine

namespace game {

class AudioPlayer;

struct SpeechParameters {
    static void Describe(Fields<SpeechParameters>& fields);

    std::string Speech;    // It is shown as it stands.
    std::string VoiceKey;  // A key without a sound is silent.
};

// One side of the dialogue. Each of its motions first brings the running one to its end.
class NarrativeCharacterView : public Component {
    REFLECTED(NarrativeCharacterView, Component)
    static void Describe(Fields<NarrativeCharacterView>& fields);

public:
    // Removes the portrait and moves its holder out of sight.
    void Init();
    // Without a character, the portrait is removed.
    void SetCharacter(Template* character);
    Template* GetCharacter() const { return CurrentCharacter.Get(); }
    Transform& GetPortraitHolder() const { return *PortraitHolder; }

    void SlideIn(float duration);
    void SlideOut(float duration);
    void Shake(float duration);
    void StartRotate(float duration);  // It turns the portrait edge-on.
    void EndRotate(float duration);

private:
    Ref<Transform> SlideStart, SlideEnd;  // They mark the holder's hidden and shown place.
    Ref<Transform> PortraitHolder;
    Ref<Template> CurrentCharacter;
    Ref<SceneObject> _currentVisual;
    Tween _currentTween;
};

// The speech bubble, which types its line letter by letter.
class NarrativeTextView : public Component {
    REFLECTED(NarrativeTextView, Component)
    static void Describe(Fields<NarrativeTextView>& fields);

public:
    void Init();
    void Show(float duration, bool rightIsTalking);
    void Hide(float duration);

    void PlayText(std::string text);
    void FinishText();
    bool IsPlaying() const { return _isPlaying; }

protected:
    void OnUpdate() override;

private:
    // The letters behind this tag keep their place but are transparent, so the line doesn't move while it is typed.
    static constexpr std::string_view ALPHA_BALISE = "<alpha=#00>";

    void ScaleBubble(float scale, float duration, Ease ease);

    Ref<Label> Text;
    float DelayBetweenLetters = 0.1f;  // Seconds. With 0 or less the whole line is there at once.
    Ref<SceneObject> LeftArrow, RightArrow;
    float _timeSinceLastLetter = 0;
    std::string _text;
    int32_t _baliseIndex = 0;  // So many letters are seen.
    bool _isPlaying = false;
    Tween _currentTween;
};

// Performs the steps that the NarrativeManager announces. It is inactive between dialogues.
class NarrativeView : public Component {
    REFLECTED(NarrativeView, Component)
    static void Describe(Fields<NarrativeView>& fields);

public:
    Ref<NarrativeCharacterView> CharacterLeft, CharacterRight;
    Ref<NarrativeTextView> TextView;
    Ref<SceneObject> FlashObject;

    // Says the next of these lines, or goes on to the next step after the last.
    void PlayText(const std::vector<SpeechParameters>& lines);
    // Completes the line that is being typed, or goes on.
    void OnClick();
    void NextStep() { _narrativeManager->PlayNextStep(); }

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void Construct(Needs needs) { needs(_narrativeManager); }
    void OnNarrativeView(bool isStarting);
    void PlayStep(INarrativeStep& step);
    Task<> RunStep();

    Ref<engine::AlphaGroup> AlphaGroup;
    Ref<game::AudioPlayer> AudioPlayer;
    INarrativeStep* _currentStep = nullptr;
    bool _canClick = false;
    int32_t _textIndex = -1;
    const std::vector<SpeechParameters>* _speechParameters = nullptr;  // The lines of the current step, if it has any.
    NarrativeManager* _narrativeManager = nullptr;
};

// Lets a developer play a dialogue by a button.
class DebugNarrative : public Component {
    REFLECTED(DebugNarrative, Component)
    static void Describe(Fields<DebugNarrative>& fields);

public:
    void PlayDialog(std::string_view textId) { _narrativeManager->Play(textId, nullptr); }

private:
    void Construct(Needs needs) { needs(_narrativeManager); }
    void PlayAuthored() { PlayDialog(_textId); }

    std::string _textId;  // Content plays this dialogue by the call "PlayDialog".
    NarrativeManager* _narrativeManager = nullptr;
};

}  // namespace game
