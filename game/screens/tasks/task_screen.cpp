/*
 * Drives a screen with a looping set-up of two parts: a background video with an info panel, and
 * two task lists of which one is shown. TaskScreen runs the video in a coroutine that a cancel
 * source ties to the time between OnEnable and OnDisable. TabController brings both managers up to
 * date, hands their configs to the two list controllers, and then lets a single flag decide which
 * objects are visible.
 */
#include "game/screens/tasks/task_screen.h"

#include "engine/base/register.h"
#include "engine/content/content.h"
#include "engine/scene/transform.h"
#include "engine/tasks/waits.h"
#include "engine/ui/video_player.h"
#include "game/screens/tasks/tasks_controller.h"
#include "game/tasks/tasks_manager.h"

namespace game {

REGISTER(TaskScreen)
REGISTER(TabController)

// ---- TaskScreen

void TaskScreen::Describe(Fields<TaskScreen>& fields) {
    FIELDS(_openInfobutton, _closeInfobutton, _info, _backgroundVideoPlayer, _backgroundPlaceholder);
}

void TaskScreen::OnEnable() {
    AbstractScreen::OnEnable();
    _info->SetActive(false);
    OnClick(_openInfobutton, [this] { _info->SetActive(true); });
    OnClick(_closeInfobutton, [this] { _info->SetActive(false); });
    // OnDisable leaves a cancelled source in the field, so a token taken from it at the next
    // opening would already be cancelled. The exchange puts a new source in its place and cancels
    // the old one.
    std::exchange(_videoCancellation, {}).Cancel();
    StartBackgroundVideo(_videoCancellation.GetToken()).Forget();
}

void TaskScreen::OnDisable() {
    _videoCancellation.Cancel();
    _backgroundVideoPlayer->Stop();
    AbstractScreen::OnDisable();
}

Task<> TaskScreen::StartBackgroundVideo(CancelToken token) {
    try {
        VideoPlayer& player = *_backgroundVideoPlayer;
        if (_backgroundPlaceholder) _backgroundPlaceholder->SetActive(true);
        // The name loses its extension, and its leading slash separates it from the folder: "/task
        // screen video.mp4" is loaded as "videos/task screen video".
        if (!player.GetClip()) {
            const std::string name(BackgroundVideoFileName.substr(0, BackgroundVideoFileName.rfind('.')));
            player.SetClip(&Content::Load<VideoClip>("videos" + name));
        }
        player.Stop();
        player.Clear();
        player.SetTime(0);
        player.Prepare();
        co_await Until([this] { return _backgroundVideoPlayer->IsPrepared(); }, token);
        _backgroundVideoPlayer->Play();
        // The placeholder goes only after the player reports a frame past 0, so it also covers the
        // time between Play and the first advance.
        co_await Until([this] { return _backgroundVideoPlayer->GetFrame() > 0; }, token);
        if (_backgroundPlaceholder) _backgroundPlaceholder->SetActive(false);
    } catch (const std::exception&) {
        // The placeholder stays in place of a video that can't be played.
    }
}

// ---- TabController

void TabController::Describe(Fields<TabController>& fields) {
    FIELDS(_switchDailyTasksButton, _switchMainTasksButton, _dailyTaskController, _mainTaskController);
    FIELDS(_mainObject, _globalObject, _dailyTasksObjects, _mainTasksObjects);
}

void TabController::OnEnable() {
    for (const auto& button : {_switchDailyTasksButton, _switchMainTasksButton})
        WhileEnabled(button->OnButtonClick.Subscribe([this](Button&) { OnTaskSwitch(); }));
    _dailyTasksManager->ValidateTasksConfigCreation();
    _mainTasksManager->ValidateTasksConfigCreation();
    _mainTasksManager->UpdateTasksConfig();
    _dailyTaskController->Initialize(_dailyTasksManager->ActualTasksConfig(), *_dailyTasksManager);
    _mainTaskController->Initialize(_mainTasksManager->ActualTasksConfig(), *_mainTasksManager);
    // Each opening starts on the daily tab, whichever tab was shown last.
    _isDailyActive = true;
    UpdatePanels();
}

void TabController::OnTaskSwitch() {
    _isDailyActive = !_isDailyActive;
    UpdatePanels();
}

void TabController::UpdatePanels() {
    for (const auto& object : _dailyTasksObjects) object->SetActive(_isDailyActive);
    for (const auto& object : _mainTasksObjects) object->SetActive(!_isDailyActive);
    // A switch also scrolls both lists back to their top. Only y is reset, while x and z keep
    // their values.
    for (const auto& content : {_mainObject, _globalObject}) {
        const glm::vec3 position = content->GetLocalPosition();
        content->SetLocalPosition({position.x, 0, position.z});
    }
}

}  // namespace game
