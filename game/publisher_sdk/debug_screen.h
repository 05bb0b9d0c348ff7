#pragma once
// The kit's pages for testers: F1 opens them. A page is a class of the game's own, which needs no registration beyond
// its REGISTER. It gets its services through Construct and lives as long as the screen is open:
//
//     class TimerDebugger : public CustomDebugger {
//         std::string GetTitle() const override { return "Timers"; }
//         void SetupScreen(Screen& screen) override {
//             screen.Label("First interstitial", [] { return GetTimeLeft(); });
//             screen.Button("Skip it", &SkipTimer);
//         }
#include <functional>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "game/names.h"

namespace engine {
class PushButton;
}

namespace game {

class CustomDebugger;

class Screen : public Component {
    REFLECTED(Screen, Component)
    static void Describe(Fields<Screen>& fields);

public:
    // Opens it with all pages, and closes one that is open.
    static void Open();

    // ---- what pages consist of

    void Label(const std::string& label, std::function<std::string()> refresh);
    void Button(const std::string& label, std::function<void()> onClick);
    // Without `refresh` it shows what the player has set.
    void Toggle(const std::string& label, bool value, std::function<void(bool)> onChanged,
                std::function<bool()> refresh = {});

    // Reads everything anew.
    void RefreshWidgets();

protected:
    void OnStart() override;

private:
    SceneObject& AddRow(const SceneObject& original, const std::string& text);

    Ref<PushButton> _close;
    Ref<SceneObject> _titleRow, _labelRow, _buttonRow, _toggleRow;  // are copied
    std::vector<std::shared_ptr<CustomDebugger>> _pages;
    std::vector<std::function<void()>> _refreshes;
};

class CustomDebugger : public Object {
    REFLECTED(CustomDebugger, Object)
public:
    virtual std::string GetTitle() const = 0;
    virtual int GetOrderIndex() const { return 0; }
    virtual void SetupScreen(Screen& screen) = 0;
};

}  // namespace game
