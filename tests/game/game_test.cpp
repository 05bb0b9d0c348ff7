/*
 * Manages the life of the application under test. Begin creates it and attaches the listeners,
 * Start runs the recorded functions that fill its container and then builds it, and End or
 * TearDown destroys it. The recorded functions, the settings and the folder outlive the
 * application, so a restart is End, Begin and Start in this order.
 */
#include "tests/game/game_test.h"

#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/device/notifications.h"
#include "game/services/device/notifications_manager.h"
#include "game/services/installer.h"
#include "game/startup/game_scope.h"
#include "playtest/script/crash.h"
#include "playtest/script/finger_script.h"

namespace game {

void GameTest::Begin() {
    application.emplace(settings);
    // The listener hangs on the log of this one application, so each Begin attaches a new one,
    // while the collected text grows on across restarts.
    _listener = application->log->Listen([this](const LogMessage& message) { log += message.text + "\n"; });
    _errors.Watch(*application);
}

void GameTest::TearDown() {
    // The application ends before the complaints are read, so that errors of its shutdown count
    // too.
    application.reset();
    if (const std::string complaints = _errors.GetComplaints(); !complaints.empty()) ADD_FAILURE() << complaints;
}

void GameTest::Install(Container& container, const Type& service) {
    for (const Installer* installer : Content::Load<GameScope>("game_scope").GetInstallers())
        if (installer->GetService() == &service) return installer->Install(container);
    container.Register(service);
}

void GameTest::AddAll() {
    _services.push_back([this](Container& container) {
        // The game's first scene does this before it builds the services.
        container.GetOrRegister<Notifications>().RegisterChannel({NotificationsManager::Channel, {}, {}});
        for (const Installer* installer : Content::Load<GameScope>("game_scope").GetInstallers()) {
            // The lookup happens when Start runs this function, so a Replace after AddAll still
            // counts.
            if (Object* const* config = _replacedConfigs.Find(installer->GetService()))
                container.Register(*installer->GetService()).With(**config);
            else
                installer->Install(container);
        }
    });
}

void GameTest::Start() {
    for (const auto& add : _services) add(*application->container);
    application->container->Build();
}

void GameTest::Pass(double seconds, double frame) {
    // Half a frame less keeps rounding errors from adding a frame: 0.1 seconds at 1/60 take 6
    // frames, not 7.
    const double end = application->clock->GetUnscaledTime() + seconds - frame / 2;
    while (application->clock->GetUnscaledTime() < end) application->Frame(frame);
}

void GameTest::Play(const std::string& fingers) {
    using playtest::FingerScript;
    const std::unique_ptr<FingerScript, Retirer> script(new FingerScript("script", fingers, {.errors = &_errors}));
    for (;;) {
        const Task<FingerScript::Then> task = script->Play();
        while (!task.IsDone()) application->Frame();
        ASSERT_NO_THROW(task.GetResult());
        if (task.GetResult() == FingerScript::Then::End) return;
        task.GetResult() == FingerScript::Then::Restart ? Restart() : KillAndRestart();
    }
}

void GameTest::End() {
    // The date must be read before the reset destroys the clock.
    settings.startDate = application->clock->GetUtcNow();
    application.reset();
}

void GameTest::Restart() {
    application->OnQuit.Raise();
    End();
    Begin();
    Start();
}

void GameTest::KillAndRestart() {
    playtest::EndWithoutSaving(folder.path, [this] { End(); });
    Begin();
    Start();
}

}  // namespace game
