#pragma once
// Dialogues are short scenes between two portraits. The manager walks through the steps of one, and the NarrativeView of
// the scene performs them. The two know each other only through NarrativeEvents.
#include <functional>

#include "engine/base/event.h"
#include "engine/content/asset.h"
#include "engine/scene/container.h"
#include "engine/tasks/task.h"
#include "game/names.h"

namespace game {

class NarrativeView;

class INarrativeStep : public Object {
    REFLECTED(INarrativeStep, Object)
    static void Describe(Fields<INarrativeStep>& fields);

public:
    using InScene = void;  // A step ends with the view's sequence that awaits it.

    virtual Task<> Trigger(NarrativeView& view) = 0;

protected:
    explicit INarrativeStep(std::string name) : Name(std::move(name)) {}

private:
    std::string Name;  // It is only a label for authors.
};

class NarrativeDialogData : public Asset {
    REFLECTED(NarrativeDialogData, Asset)
    static void Describe(Fields<NarrativeDialogData>& fields);

public:
    std::string ID;
    std::vector<std::shared_ptr<INarrativeStep>> NarrativeSteps;
};

class NarrativeGlobalConfig : public Asset {
    REFLECTED(NarrativeGlobalConfig, Asset)
    static void Describe(Fields<NarrativeGlobalConfig>& fields);

public:
    std::vector<Ref<NarrativeDialogData>> Dialogs;
};

class NarrativeEvents : public Object {
    REFLECTED(NarrativeEvents, Object)

public:
    static NarrativeEvents& Current();

    Event<bool> OnNarrativeView;  // True when a dialogue starts, and false when it ends.
    Event<INarrativeStep&> OnStep;
    int viewCount = 0;  // How many views listen.
};

class NarrativeManager : public Object {
    REFLECTED(NarrativeManager, Object)

public:
    // The callback runs when the dialogue has ended, and at once when there is no such dialogue or no view. A dialogue
    // that is still playing is dropped with its callback. The case of the id's letters doesn't matter.
    void Play(std::string_view textId, std::function<void()> callback);
    void Play(NarrativeDialogData* dialog, std::function<void()> callback);
    void PlayNextStep();
    void Hide();

private:
    void Construct(Needs needs);

    NarrativeGlobalConfig* Config = nullptr;
    std::function<void()> _callback;
    Ref<NarrativeDialogData> _currentDialog;
    int32_t _dialogStep = 0;  // The index of the next step.
    Container* _objectResolver = nullptr;
};

}  // namespace game
