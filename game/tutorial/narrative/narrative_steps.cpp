// The steps of which dialogues are made. Only content names them. All times are seconds: Duration is how long the
// dialogue waits for a step, and AnimSpeed how long its motion takes.
#include <algorithm>
#include <array>

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/core/localization/localization.h"
#include "game/tutorial/narrative/narrative_views.h"

namespace game {

namespace {

// What a step has for one side of the dialogue.
template <class T>
struct Side {
    NarrativeCharacterView& view;
    T value;
};

// Pairs each portrait with its value, so that a step treats both sides in one loop, the left one
// first. Both portraits must be set in the view, even for a step that touches only one.
template <class T>
std::array<Side<T>, 2> GetSides(const NarrativeView& view, const T& left, const T& right) {
    return {Side<T>{*view.CharacterLeft, left}, Side<T>{*view.CharacterRight, right}};
}

}  // namespace

// One side says its lines, and the player taps through them.
class TextDialog : public INarrativeStep {
    REFLECTED(TextDialog, INarrativeStep)
    static void Describe(Fields<TextDialog>& fields) { FIELDS(RightIsTalking, SpeechParameters, AnimSpeed); }

public:
    TextDialog() : INarrativeStep("Text") {}

    // Opens the bubble empty, waits until it has grown and hands over the lines. The task ends
    // when the first line starts; from then on the view's PlayText asks for the next step, after
    // the last line.
    Task<> Trigger(NarrativeView& view) override {
        view.TextView->Show(AnimSpeed, RightIsTalking);
        co_await Seconds(AnimSpeed);
        view.PlayText(SpeechParameters);
    }

protected:
    // The type needs its namespace here, because the field has the same name.
    std::vector<game::SpeechParameters> SpeechParameters;  // The view reads them until the next step.

private:
    bool RightIsTalking = false;
    float AnimSpeed = 0.4f;
};

// The same in the player's language. Each of the keys is a line.
class TranslatedDialog : public TextDialog {
    REFLECTED(TranslatedDialog, TextDialog)
    static void Describe(Fields<TranslatedDialog>& fields) { FIELDS(Keys); }

public:
    void AfterRead() {
        for (const std::string& key : Keys) Localization::CheckAuthoredKey(key);
    }

    // The lines are built anew each time the step is played. Without the clearing, a second play
    // would say them twice. They get no voice key, so they are shown without a sound.
    Task<> Trigger(NarrativeView& view) override {
        SpeechParameters.clear();
        for (const std::string& key : Keys) SpeechParameters.emplace_back().Speech = Localization::GetTranslation(key);
        return TextDialog::Trigger(view);
    }

private:
    std::vector<std::string> Keys;
};

// A side without a visual stays as it is.
class SlideIn : public INarrativeStep {
    REFLECTED(SlideIn, INarrativeStep)
    static void Describe(Fields<SlideIn>& fields) {
        FIELDS(Duration, CharacterLeftVisual, CharacterRightVisual, AnimSpeed);
    }

public:
    SlideIn() : INarrativeStep("SlideIn") {}

    Task<> Trigger(NarrativeView& view) override {
        for (const auto& [side, visual] : GetSides(view, CharacterLeftVisual, CharacterRightVisual)) {
            if (!visual) continue;
            // The holder isn't moved by the swap. A side that already stands in its shown place
            // therefore just changes its portrait.
            side.SetCharacter(visual.Get());
            side.SlideIn(AnimSpeed);
        }
        // The motion itself isn't awaited. With a Duration of 0.1 and an AnimSpeed of 0.4, the
        // next step begins while the portrait is still on its way.
        co_await Seconds(Duration);
    }

private:
    float Duration = 0.4f;
    Ref<Template> CharacterLeftVisual, CharacterRightVisual;
    float AnimSpeed = 0.4f;
};

// Moves the chosen sides out of sight. Their visuals aren't removed, so GetCharacter still returns
// them afterwards.
class SlideOut : public INarrativeStep {
    REFLECTED(SlideOut, INarrativeStep)
    static void Describe(Fields<SlideOut>& fields) { FIELDS(Duration, LeftSlideOut, RightSlideOut, AnimSpeed); }

public:
    SlideOut() : INarrativeStep("SlideOut") {}

    Task<> Trigger(NarrativeView& view) override {
        for (const auto& [side, leaves] : GetSides(view, LeftSlideOut, RightSlideOut))
            if (leaves) side.SlideOut(AnimSpeed);
        co_await Seconds(Duration);
    }

private:
    float Duration = 0.2f;
    bool LeftSlideOut = false, RightSlideOut = false;
    float AnimSpeed = 0.2f;
};

// Each side that shows somebody else slides him out and its visual in. A side without a visual ends up empty.
class SlideBoth : public INarrativeStep {
    REFLECTED(SlideBoth, INarrativeStep)
    static void Describe(Fields<SlideBoth>& fields) {
        FIELDS(Duration, CharacterLeftVisual, CharacterRightVisual, AnimOutSpeed, AnimInSpeed);
    }

public:
    SlideBoth() : INarrativeStep("SlideBoth") {}

    Task<> Trigger(NarrativeView& view) override {
        const auto sides = GetSides(view, CharacterLeftVisual, CharacterRightVisual);
        // A side that is empty or already shows its visual has nobody to send away.
        for (const auto& [side, visual] : sides)
            if (side.GetCharacter() && side.GetCharacter() != visual.Get()) side.SlideOut(AnimOutSpeed);
        // The wait is the same when nobody leaves, so that new portraits on both sides come in
        // together. The old visual must stay until now, or its way out wouldn't be seen.
        co_await Seconds(AnimOutSpeed);
        for (const auto& [side, visual] : sides) {
            // This also skips a side that is empty and stays empty, as both are null then.
            if (side.GetCharacter() == visual.Get()) continue;
            side.SetCharacter(visual.Get());
            // SlideIn first completes the way out, so a portrait that replaces another starts from
            // the hidden place even if the wait ended a little early.
            if (visual) side.SlideIn(AnimInSpeed);
        }
        // Duration covers both halves: by default 0.1 seconds out leave 0.4 for the way in. With a
        // Duration of 0.05 the rest is cut to 0, and the step lasts the 0.1 seconds of the way
        // out.
        co_await Seconds(std::max(Duration - AnimOutSpeed, 0.f));
    }

private:
    float Duration = 0.5f;
    Ref<Template> CharacterLeftVisual, CharacterRightVisual;
    float AnimOutSpeed = 0.1f, AnimInSpeed = 0.4f;
};

// Shakes the chosen portraits, both at once if wanted. With neither chosen it is a pause of
// Duration.
class Shake : public INarrativeStep {
    REFLECTED(Shake, INarrativeStep)
    static void Describe(Fields<Shake>& fields) { FIELDS(Duration, ShakeLeft, ShakeRight, AnimSpeed); }

public:
    Shake() : INarrativeStep("Shake") {}

    Task<> Trigger(NarrativeView& view) override {
        for (const auto& [side, shakes] : GetSides(view, ShakeLeft, ShakeRight))
            if (shakes) side.Shake(AnimSpeed);
        co_await Seconds(Duration);
    }

private:
    float Duration = 0.4f;
    bool ShakeLeft = false, ShakeRight = false;
    float AnimSpeed = 0.4f;
};

// A portrait turns edge-on, is swapped for the visual, and turns back.
class Rotate : public INarrativeStep {
    REFLECTED(Rotate, INarrativeStep)
    static void Describe(Fields<Rotate>& fields) {
        FIELDS(Duration, CharacterLeftVisual, CharacterRightVisual, AnimSpeed);
    }

public:
    Rotate() : INarrativeStep("Rotate") {}

    Task<> Trigger(NarrativeView& view) override {
        const auto sides = GetSides(view, CharacterLeftVisual, CharacterRightVisual);
        // AnimSpeed covers the whole turn: 0.4 gives 0.2 seconds to the edge and 0.2 back.
        const float half = AnimSpeed / 2;
        for (const auto& [side, visual] : sides)
            if (visual) side.StartRotate(half);
        co_await Seconds(half);
        for (const auto& [side, visual] : sides) {
            if (!visual) continue;
            // The swap happens while the portrait is edge-on, where the change of picture can't be
            // seen.
            side.SetCharacter(visual.Get());
            side.EndRotate(half);
        }
        // By default 0.2 seconds are left for the turn back. With a Duration of 0.1 nothing is
        // left, and the step ends at the swap while the portrait is still turning back.
        if (Duration - half > 0) co_await Seconds(Duration - half);
    }

private:
    float Duration = 0.4f;
    Ref<Template> CharacterLeftVisual, CharacterRightVisual;
    float AnimSpeed = 0.4f;
};

class Flash : public INarrativeStep {
    REFLECTED(Flash, INarrativeStep)
    static void Describe(Fields<Flash>& fields) { FIELDS(Duration); }

public:
    Flash() : INarrativeStep("Flash") {}

    // The flash object plays whenever it becomes active.
    Task<> Trigger(NarrativeView& view) override {
        // A flash left active by an earlier step wouldn't become active again without this. The
        // step doesn't switch it off afterwards; the start of the next dialogue does.
        view.FlashObject->SetActive(false);
        view.FlashObject->SetActive(true);
        co_await Seconds(Duration);
    }

private:
    float Duration = 0.1f;
};

// An effect appears where a portrait stands.
class FX : public INarrativeStep {
    REFLECTED(FX, INarrativeStep)
    static void Describe(Fields<FX>& fields) { FIELDS(Duration, FXLeft, FXRight, DestroyAfterSeconds); }

public:
    FX() : INarrativeStep("FX") {}

    Task<> Trigger(NarrativeView& view) override {
        for (const auto& [side, effect] : GetSides(view, FXLeft, FXRight)) {
            if (!effect) continue;
            // The effect hangs on the side and not on the portrait's holder, so it takes the
            // holder's place of this moment but doesn't slide, turn or shake with it.
            SceneObject& instance = SceneObject::Instantiate(effect->GetRoot(), &side.GetObject());
            instance.GetTransform().SetPosition(side.GetPortraitHolder().GetPosition());
            // Not awaited, as the effect outlives its step: by default it stays 2 seconds, while
            // the dialogue goes on after 0.1.
            DestroyLater(&instance).Forget();
        }
        co_await Seconds(Duration);
    }

private:
    Task<> DestroyLater(Ref<SceneObject> instance) {
        co_await Seconds(DestroyAfterSeconds);
        // The effect may have been destroyed with its side during the wait.
        if (instance) instance->Destroy();
    }

    float Duration = 0.1f;
    Ref<Template> FXLeft, FXRight;
    float DestroyAfterSeconds = 2;
};

REGISTER(TextDialog)
REGISTER(TranslatedDialog)
REGISTER(SlideIn)
REGISTER(SlideOut)
REGISTER(SlideBoth)
REGISTER(Shake)
REGISTER(Rotate)
REGISTER(Flash)
REGISTER(FX)

}  // namespace game
