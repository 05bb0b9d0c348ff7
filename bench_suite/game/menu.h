#pragma once
// The whole game, headless, standing in the real menu.
#include <algorithm>
#include <chrono>
#include <optional>

#include "engine/application.h"
#include "engine/content/content.h"
#include "engine/content/content_folder.h"
#include "engine/device/notifications.h"
#include "engine/scene/container.h"
#include "game/services/device/notifications_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/startup/game_scope.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/framework/ui_manager.h"
#include "playtest/game/screen_preview.h"
#include "playtest/game/tutorials.h"
#include "playtest/script/finger_script.h"
#include "tests/temporary_folder.h"

namespace game {

class Menu {
public:
    Menu() {
        Start();
        Play("wait 0.5");
        Get<TutorialManager>().CompleteTutorialSequence("Game Tutorial");
        playtest::PassMenuTutorials(*_application->container);
        _application->OnQuit.Raise();
        Start();
        Play("wait-for-menu\n wait 3");
    }

    template <class Service>
    Service& Get() {
        return _application->container->Get<Service>();
    }
    void Frame() { _application->Frame(); }
    UiManager& ui() { return Get<UiManager>(); }

    // Returns the seconds of the longest frame, from the call that shows the screen until half a second after it came.
    double Open(const Type& type) {
        constexpr int FramesToWatch = 30;
        auto start = std::chrono::steady_clock::now();
        const Task<UiElement*> opening = playtest::OpenScreen(&type);
        std::chrono::duration<double> longest{};
        for (int frames = 0; frames < FramesToWatch; frames += opening.IsDone()) {
            Frame();
            const auto end = std::chrono::steady_clock::now();
            longest = std::max<std::chrono::duration<double>>(longest, end - std::exchange(start, end));
        }
        opening.GetResult();  // A screen that failed must not count as a fast one.
        return longest.count();
    }

    // Plays a finger script, and returns the seconds of its longest frame.
    double Play(std::string_view steps) {
        const std::unique_ptr<playtest::FingerScript, Retirer> script(new playtest::FingerScript("menu", steps, {}));
        const auto playing = script->Play();
        std::chrono::duration<double> longest{};
        while (!playing.IsDone()) {
            const auto start = std::chrono::steady_clock::now();
            Frame();
            longest = std::max<std::chrono::duration<double>>(longest, std::chrono::steady_clock::now() - start);
        }
        playing.GetResult();
        return longest.count();
    }

    void Close(const Type& type) {
        ui().HideAllUiElement(type);
        while (ui().ContainsUiElement(type)) Frame();
    }

    // The menu has shown some screens by itself. Without their pooled elements, their next show is a first one.
    void EmptyPool(const Type& type) {
        for (const auto& hidden : Get<DataManager>().GetData<Transform>("UI Hidden")->GetObject().GetChildren())
            if (const auto* element = hidden->GetComponent<UiElement>(); element && &element->GetType() == &type)
                hidden->Destroy();
        Frame();
    }

private:
    void Start() {
        _application.emplace(ApplicationSettings{.data = _folder.path, .content = GetContentFolder()});
        _application->container->GetOrRegister<Notifications>().RegisterChannel(
            {NotificationsManager::Channel, {}, {}});
        Content::Load<GameScope>("game_scope").Build();
    }

    TemporaryFolder _folder;
    std::optional<Application> _application;
};

}  // namespace game
