#include "tests/game/game_test.h"

#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/input/finger_script.h"
#include "engine/ui/ui.h"
#include "game/services/start/game_scope.h"
#include "game/services/start/installer.h"

namespace game {

void GameTest::Begin() {
    application.emplace(settings);
    _listener = application->log->Listen([this](const LogMessage& message) { log += message.text + "\n"; });
}

void GameTest::Install(Container& container, const Type& service) {
    for (const Installer* installer : Content::Load<GameScope>("game_scope").GetInstallers())
        if (installer->GetService() == &service) return installer->Install(container);
    container.Register(service);
}

void GameTest::AddAll() {
    _services.push_back([](Container& container) {
        for (const Installer* installer : Content::Load<GameScope>("game_scope").GetInstallers())
            installer->Install(container);
    });
}

void GameTest::Start() {
    for (const auto& add : _services) add(*application->container);
    application->container->Build();
}

void GameTest::Pass(double seconds, double frame) {
    const double end = application->clock->GetUnscaledTime() + seconds - frame / 2;
    while (application->clock->GetUnscaledTime() < end) application->Frame(frame);
}

void GameTest::Play(const std::string& fingers) {
    const std::unique_ptr<FingerScript, Retirer> script(new FingerScript("script", fingers, *application->ui, {}));
    const Task<> task = script->Play();
    while (!task.IsDone()) application->Frame();
    EXPECT_NO_THROW(task.GetResult());
}

void GameTest::End() {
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
    // What services write when they are disposed is thrown away.
    const std::filesystem::path kept = folder.path.native() + ".kept";
    std::filesystem::rename(folder.path, kept);
    End();
    std::filesystem::remove_all(folder.path);
    std::filesystem::rename(kept, folder.path);
    Begin();
    Start();
}

}  // namespace game
