#pragma once
// The task screen shows the daily and the main tasks, one tab at a time.
#include "game/ui/buttons/button.h"

namespace engine {
class VideoPlayer;
}

namespace game {

class DailyTasksManager;
class MainTasksManager;
class TasksController;

class TaskScreen : public AbstractScreen {
    REFLECTED(TaskScreen, AbstractScreen)
    static void Describe(Fields<TaskScreen>& fields);

public:
    // A player without a clip of its own plays the video of this name in content/videos.
    static constexpr std::string_view BackgroundVideoFileName = "/task screen video.mp4";

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Task<> StartBackgroundVideo(CancelToken token);

    Ref<Button> _openInfobutton, _closeInfobutton;
    Ref<SceneObject> _info;
    Ref<VideoPlayer> _backgroundVideoPlayer;
    Ref<SceneObject> _backgroundPlaceholder;  // It is optional, and shown until the video runs.
    CancelSource _videoCancellation;
};

// The controller prepares both lists whenever the screen opens, and switches between them.
class TabController : public Component {
    REFLECTED(TabController, Component)
    static void Describe(Fields<TabController>& fields);

public:
    // Both tab buttons call it, so either of them shows the other list.
    void OnTaskSwitch();

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_dailyTasksManager, _mainTasksManager); }
    void UpdatePanels();

    Ref<Button> _switchDailyTasksButton, _switchMainTasksButton;
    Ref<TasksController> _dailyTaskController, _mainTaskController;
    Ref<Transform> _mainObject, _globalObject;  // The scrolled contents of the two lists. Each is at its top at y = 0.
    std::vector<Ref<SceneObject>> _dailyTasksObjects, _mainTasksObjects;

    bool _isDailyActive = true;
    DailyTasksManager* _dailyTasksManager = nullptr;
    MainTasksManager* _mainTasksManager = nullptr;
};

}  // namespace game
