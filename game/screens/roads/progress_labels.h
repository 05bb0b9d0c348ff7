#pragma once
// Small widgets that tell how far the player has come.
#include <string>

#include "engine/ui/label.h"
#include "game/ui/framework/ui_element.h"

namespace game {

class ArenaManager;
class ProgressManager;

// The base of the labels that are written anew each time they are shown.
class ProgressLabel : public UiElement {
    REFLECTED(ProgressLabel, UiElement)
    static void Describe(Fields<ProgressLabel>& fields);

public:
    virtual Task<> UpdateState();

protected:
    void OnEnable() override;
    virtual std::string GetText(const ArenaManager& arenas) const = 0;

private:
    void Construct(Needs needs);

    Ref<Label> _amountText;
    const ArenaManager* _arenaManager = nullptr;
};

// This label shows the number of the player's arena: "Arena 3".
class LeagueLevelDisplay : public ProgressLabel {
    REFLECTED(LeagueLevelDisplay, ProgressLabel)
    std::string GetText(const ArenaManager& arenas) const override;
};

// This label shows how many duels the player has won, in all arenas.
class VictoriesDisplay : public ProgressLabel {
    REFLECTED(VictoriesDisplay, ProgressLabel)
    std::string GetText(const ArenaManager& arenas) const override;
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
