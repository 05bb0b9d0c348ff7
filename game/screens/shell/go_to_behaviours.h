#pragma once
// The steps behind a task's "go" button. Each closes the task screen, leads to where the task is done, and shows a hint
// there. A step that waits for its hint ends with the menu.
#include "game/ui/behaviours/behaviour.h"
#include "game/ui/hints/ui_info_manager.h"

namespace game {

class NewBotScreen;
class UiManager;

// The home screen lies behind the task screen, so this step switches no tab.
class GoToMainBehaviour : public Object, public IBehaviour {
    REFLECTED(GoToMainBehaviour, Object, IBehaviour)
    static void Describe(Fields<GoToMainBehaviour>& fields);

public:
    // The step never counts as executed: each call of Execute leads the way again.
    bool IsExecuted() const override { return false; }
    void Initialize(DataRef) override {}
    Task<> Execute() override;
    void Interrupt() override {}

protected:
    virtual void OpenTab(NewBotScreen&) {}

private:
    void Construct(Needs needs) { needs(_uiManager, _uiInfoManager); }

    UiInfoRef _infoId;

    UiManager* _uiManager = nullptr;
    UiInfoManager* _uiInfoManager = nullptr;
};

class GoToInventoryBehaviour : public GoToMainBehaviour {
    REFLECTED(GoToInventoryBehaviour, GoToMainBehaviour)
    void OpenTab(NewBotScreen& tabBar) override;
};

class GoToShopBehaviour : public GoToMainBehaviour {
    REFLECTED(GoToShopBehaviour, GoToMainBehaviour)
    void OpenTab(NewBotScreen& tabBar) override;
};

}  // namespace game
