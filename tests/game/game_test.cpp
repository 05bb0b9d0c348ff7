#include "tests/game/game_test.h"

#include "engine/base/log.h"
#include "engine/content/content.h"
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

void GameTest::Start() {
    for (const auto& add : _services) add(*application->container);
    application->container->Build();
}

void GameTest::Pass(double seconds, double frame) {
    const double end = application->clock->GetUnscaledTime() + seconds - frame / 2;
    while (application->clock->GetUnscaledTime() < end) application->Frame(frame);
}

void GameTest::Restart() {
    application->OnQuit.Raise();
    KillAndRestart();
}

void GameTest::KillAndRestart() {
    settings.startDate = application->clock->GetUtcNow();
    application.reset();
    Begin();
    Start();
}

}  // namespace game
