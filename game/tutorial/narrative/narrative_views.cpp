/*
 * Performs dialogues on screen. The start event resets the portraits and the bubble and activates
 * the view; each step event then replaces the running sequence with one that closes the bubble and
 * triggers the step. The step drives the portraits and the bubble through the view, and when it
 * ends, the view asks the manager for the next. A step that speaks hands over its lines instead,
 * and the player's clicks lead through them.
 */
#include "game/tutorial/narrative/narrative_views.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/ui/label.h"
#include "engine/ui/ui_tweens.h"
#include "game/presentation/audio/audio_player.h"

namespace game {

REGISTER(NarrativeCharacterView)
REGISTER(NarrativeTextView)
REGISTER(NarrativeView)
REGISTER(DebugNarrative)

void SpeechParameters::Describe(Fields<SpeechParameters>& fields) { FIELDS(Speech, VoiceKey); }

// ---- NarrativeCharacterView

void NarrativeCharacterView::Describe(Fields<NarrativeCharacterView>& fields) {
    FIELDS(SlideStart, SlideEnd, PortraitHolder);
}

void NarrativeCharacterView::Init() {
    // A motion still running would carry the holder away again after the reset.
    _currentTween.Complete();
    SetCharacter(nullptr);
    PortraitHolder->SetLocalPosition(SlideStart->GetLocalPosition());
    PortraitHolder->SetLocalEulerAngles(vec3(0));
}

void NarrativeCharacterView::SetCharacter(Template* character) {
    if (_currentVisual) _currentVisual->Destroy();
    _currentVisual =
        character ? &SceneObject::Instantiate(character->GetRoot(), &PortraitHolder->GetObject()) : nullptr;
    // The template is kept, not its instance, because SlideBoth compares it with its own visual.
    CurrentCharacter = character;
}

void NarrativeCharacterView::SlideIn(float duration) {
    // A motion starts from where the holder stands. One that interrupts SlideOut thus begins at
    // SlideStart and not halfway.
    _currentTween.Complete();
    _currentTween = MoveLocalTo(*PortraitHolder, SlideEnd->GetLocalPosition(), duration).With(Ease::OutBack).Unscaled();
}

void NarrativeCharacterView::SlideOut(float duration) {
    _currentTween.Complete();
    _currentTween =
        MoveLocalTo(*PortraitHolder, SlideStart->GetLocalPosition(), duration).With(Ease::OutQuad).Unscaled();
}

void NarrativeCharacterView::Shake(float duration) {
    constexpr float Punch = 0.35f, Elasticity = 1;
    constexpr int Vibrations = 5;
    _currentTween.Complete();
    _currentTween = PunchScale(*PortraitHolder, vec3(Punch), duration, Vibrations, Elasticity).Unscaled();
}

void NarrativeCharacterView::StartRotate(float duration) {
    _currentTween.Complete();
    // The turn starts from the front, whatever angle the holder was left at.
    PortraitHolder->SetLocalEulerAngles(vec3(0));
    _currentTween = RotateLocalTo(*PortraitHolder, Euler(vec3(0, 90, 0)), duration);
}

void NarrativeCharacterView::EndRotate(float duration) {
    // Completing the first half makes the way back start at 90 degrees.
    _currentTween.Complete();
    _currentTween = RotateLocalTo(*PortraitHolder, Euler(vec3(0)), duration);
}

// ---- NarrativeTextView

// The byte at which this letter of a UTF-8 text begins, or the text's size when it has fewer letters.
static size_t FindLetter(std::string_view text, int32_t letter) {
    // Bytes of the form 10xxxxxx continue a letter and aren't counted. In "aéb" the é takes bytes
    // 1 and 2, so letter 2 begins at byte 3, and letter 3 gives the size, 4.
    for (size_t index = 0; index < text.size(); ++index) {
        const bool continuesLetter = (text[index] & 0xC0) == 0x80;
        if (!continuesLetter && letter-- == 0) return index;
    }
    return text.size();
}

void NarrativeTextView::Describe(Fields<NarrativeTextView>& fields) {
    FIELDS(Text, DelayBetweenLetters, LeftArrow, RightArrow);
}

void NarrativeTextView::Init() {
    // Killing is enough, since the scale is set right below.
    _currentTween.Kill();
    _isPlaying = false;
    GetTransform().SetLocalScale(vec3(0));
}

void NarrativeTextView::Show(float duration, bool rightIsTalking) {
    LeftArrow->SetActive(!rightIsTalking);
    RightArrow->SetActive(rightIsTalking);
    ScaleBubble(1, duration, Ease::OutBack);
    _isPlaying = false;  // The line of a skipped step must not be typed on.
    Text->SetText("");
}

void NarrativeTextView::Hide(float duration) { ScaleBubble(0, duration, Ease::InBack); }

void NarrativeTextView::ScaleBubble(float scale, float duration, Ease ease) {
    constexpr float LeastSquaredDistance = 1e-10f;
    // This must come before the distance is measured. When Show follows the Hide of RunStep, the
    // bubble first snaps to 0, the squared distance to 1 is 3, and it grows from nothing. A closed
    // bubble that is hidden again gets no tween.
    _currentTween.Complete();
    const vec3 way = GetTransform().GetLocalScale() - vec3(scale);
    if (glm::dot(way, way) >= LeastSquaredDistance)
        _currentTween = ScaleTo(GetTransform(), scale, duration).With(ease).Unscaled();
}

void NarrativeTextView::PlayText(std::string text) {
    _text = std::move(text);
    if (DelayBetweenLetters <= 0) return FinishText();
    _timeSinceLastLetter = 0;
    // With the tag in front, the whole line is laid out but none of it is seen.
    Text->SetText(std::string(ALPHA_BALISE) + _text);
    _baliseIndex = 0;
    _isPlaying = true;
}

void NarrativeTextView::FinishText() {
    Text->SetText(_text);
    _isPlaying = false;
}

void NarrativeTextView::OnUpdate() {
    if (!_isPlaying) return;
    _timeSinceLastLetter += Clock::Current().GetUnscaledDelta();
    // A long frame shows several letters and keeps the rest of its time: with a delay of 0.1, a
    // frame of 0.25 seconds shows two and carries 0.05 over. The size in bytes is never less than
    // the number of letters, so it serves as the limit.
    while (DelayBetweenLetters <= _timeSinceLastLetter && _baliseIndex < std::ssize(_text)) {
        _timeSinceLastLetter -= DelayBetweenLetters;
        ++_baliseIndex;
    }
    const size_t seen = FindLetter(_text, _baliseIndex);
    // All letters are seen, or the line is empty. The tag goes, and the next click leads on.
    if (seen == _text.size()) return FinishText();
    Text->SetText(std::string(_text).insert(seen, ALPHA_BALISE));
}

// ---- NarrativeView

void NarrativeView::Describe(Fields<NarrativeView>& fields) {
    FIELDS(CharacterLeft, CharacterRight, TextView, FlashObject, AlphaGroup, AudioPlayer);
    fields.Call<&NarrativeView::OnClick>("OnClick");
    fields.Call<&NarrativeView::NextStep>("NextStep");
}

void NarrativeView::OnCreate() {
    NarrativeEvents& events = NarrativeEvents::Current();
    // Views are counted from creation to destruction and not by activity, because an inactive view
    // still has to hear the start of a dialogue.
    ++events.viewCount;
    WhileAlive(events.OnNarrativeView.Subscribe([this](bool isStarting) { OnNarrativeView(isStarting); }));
    WhileAlive(events.OnStep.Subscribe([this](INarrativeStep& step) { PlayStep(step); }));
    AlphaGroup->SetAlpha(1);
    GetObject().SetActive(false);
}

void NarrativeView::OnDestroy() { --NarrativeEvents::Current().viewCount; }

void NarrativeView::OnNarrativeView(bool isStarting) {
    if (isStarting) {
        TextView->Init();
        CharacterLeft->Init();
        CharacterRight->Init();
        FlashObject->SetActive(false);
    }
    // The parts are reset before the object appears, so nothing of the last dialogue is seen. The
    // manager raises this before the first step, so the view is active when its sequence starts.
    GetObject().SetActive(isStarting);
}

void NarrativeView::PlayStep(INarrativeStep& step) {
    // A step that was skipped or replaced must not ask for a next one later.
    StopSequences();
    _textIndex = -1;
    _currentStep = &step;
    // Clicks count only once PlayText has set the lines, so OnClick never meets the null below.
    _canClick = false;
    _speechParameters = nullptr;
    StartSequence(RunStep());
}

Task<> NarrativeView::RunStep() {
    constexpr float BubbleClosingSeconds = 0.3f;
    // Remembered, because another step may be current by the time Trigger ends.
    INarrativeStep* const step = _currentStep;
    TextView->Hide(BubbleClosingSeconds);
    co_await step->Trigger(*this);
    // A text step without lines has gone on by itself.
    if (step == _currentStep && !_speechParameters) _narrativeManager->PlayNextStep();
}

void NarrativeView::PlayText(const std::vector<SpeechParameters>& lines) {
    if (_textIndex >= 0) AudioPlayer->Stop().Forget();
    _speechParameters = &lines;
    if (++_textIndex >= std::ssize(lines)) {
        _canClick = false;
        return _narrativeManager->PlayNextStep();
    }
    const SpeechParameters& line = lines[_textIndex];
    TextView->PlayText(line.Speech);
    AudioPlayer->SetKey(line.VoiceKey);
    if (!line.VoiceKey.empty()) AudioPlayer->Play().Forget();
    _canClick = true;
}

void NarrativeView::OnClick() {
    if (!_canClick) return;
    if (TextView->IsPlaying())
        TextView->FinishText();
    else
        PlayText(*_speechParameters);
}

// ---- DebugNarrative

void DebugNarrative::Describe(Fields<DebugNarrative>& fields) {
    FIELDS(_textId);
    fields.Call<&DebugNarrative::PlayAuthored>("PlayDialog");
}

}  // namespace game
