#pragma once
// Small widgets that tell how far the player has come.
#include "engine/ui/label.h"
#include "game/ui/framework/ui_element.h"

namespace game {

class ArenaManager;
class ProgressManager;

// This label shows the number of the player's arena: "Arena 3".
class LeagueLevelDisplay : public UiElement {
    REFLECTED(LeagueLevelDisplay, UiElement)
    static void Describe(Fields<LeagueLevelDisplay>& fields);

public:
    virtual Task<> UpdateState();

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs);

    Ref<Label> _amountText;
    ArenaManager* _arenaManager = nullptr;
};

// This label shows how many duels the player has won, in all arenas.
class VictoriesDisplay : public UiElement {
    REFLECTED(VictoriesDisplay, UiElement)
    static void Describe(Fields<VictoriesDisplay>& fields);

public:
    virtual Task<> UpdateState();

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs);

    Ref<Label> _amountText;
    ArenaManager* _arenaManager = nullptr;
};

// This view shows an object once the player has reached a level.
class ProgreesLockView : public UiElement {
    REFLECTED(ProgreesLockView, UiElement)
    static void Describe(Fields<ProgreesLockView>& fields);

public:
    void UpdateState();
    void ImageManagerOnImageChangedHandler() { UpdateState(); }

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs);

    int _unlockLevel = 0;  // It counts from 0.
    Ref<SceneObject> _unlockObject;
    ProgressManager* _progressManager = nullptr;
};

}  // namespace game
