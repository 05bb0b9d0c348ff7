#include "engine/application.h"

#include <stdexcept>

#include "engine/animation/animated.h"
#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/settings_store.h"
#include "engine/content/content.h"
#include "engine/input/input.h"
#include "engine/physics/physics_world.h"
#include "engine/render/graphics.h"
#include "engine/scene/container.h"
#include "engine/scene/scenes.h"
#include "engine/tasks/scheduler.h"
#include "engine/tween/tween.h"
#include "engine/ui/ui.h"

namespace engine {

namespace {
Application* current = nullptr;
}

Application::Registration::Registration(Application* application) {
    if (current) throw std::logic_error("the application before this one still runs");
    current = application;
}
Application::Registration::~Registration() { current = nullptr; }

Application& Application::Current() {
    if (!current) throw std::logic_error("no application runs");
    return *current;
}
bool Application::Exists() { return current; }

Application::Application(ApplicationSettings settings)
    : settings(std::move(settings)),
      log(std::make_unique<Log>()),
      clock(this->settings.headless ? std::make_unique<Clock>(this->settings.startDate) : std::make_unique<Clock>()),
      random(std::make_unique<Random>(this->settings.seed)),
      tasks(std::make_unique<Scheduler>(*clock)),
      settingsStore(std::make_unique<SettingsStore>(this->settings.data)),
      content(std::make_unique<Content>(this->settings.content)),
      tweens(std::make_unique<Tweens>(*clock)),
      animations(std::make_unique<Animations>(*clock)),
      audio(std::make_unique<Audio>(*clock, this->settings.headless)),
      input(std::make_unique<Input>()),
      graphics(std::make_unique<Graphics>()),
      ui(std::make_unique<Ui>(*input, *graphics)),
      container(std::make_unique<Container>()),
      physics(std::make_unique<PhysicsWorld>()),
      scenes(std::make_unique<Scenes>(*container)) {
    container->RegisterExternal(*this);
    container->RegisterExternal(*log);
    container->RegisterExternal(*clock);
    container->RegisterExternal(*random);
    container->RegisterExternal(*tasks);
    container->RegisterExternal(*settingsStore);
    container->RegisterExternal(*content);
    container->RegisterExternal(*tweens);
    container->RegisterExternal(*input);
    container->RegisterExternal(*graphics);
    container->RegisterExternal(*physics);
    container->RegisterExternal(*scenes);
}

Application::~Application() {
    tasks->Close();  // coroutines go before the objects they work on
}

void Application::Frame(double seconds) {
    // 1. Time, and answers from outside.
    clock->Advance(seconds);
    tasks->Run(Step::FrameStart);

    // 2. What the player's fingers did.
    input->Deliver();

    // 3. New components start; fixed steps: their updates, physics, contacts.
    scenes->StartNew();
    while (clock->BeginFixedStep()) {
        scenes->FixedUpdate();
        physics->Step(clock->GetFixedStep());
        tasks->Run(Step::FixedStep);
    }

    // 4. Updates of components and services.
    scenes->Update();
    scenes->TickContainers();

    // 5. Tasks that wait for time, frames or conditions; tweens.
    tasks->Run(Step::Update);
    tweens->Update();

    // 6. Animation: poses, then the events of clips.
    animations->Update();

    // 7. Late updates; sound.
    scenes->LateUpdate();
    tasks->Run(Step::LateUpdate);
    audio->Update();

    // 8. Layout of the user interface.
    ui->Update();

    // 9. Drawing.
    graphics->DrawFrame();

    // 10. The end: what was destroyed goes.
    tasks->Run(Step::FrameEnd);
    scenes->DestroyMarked();
}

}  // namespace engine
