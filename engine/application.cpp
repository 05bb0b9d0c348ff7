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
      log(new Log),
      clock(this->settings.headless ? new Clock(this->settings.startDate) : new Clock),
      random(new Random(this->settings.seed)),
      tasks(new Scheduler(*clock)),
      settingsStore(new SettingsStore(this->settings.data)),
      content(new Content(this->settings.content)),
      tweens(new Tweens(*clock)),
      animations(new Animations(*clock)),
      audio(new Audio(*clock, this->settings.headless)),
      input(new Input),
      graphics(new Graphics),
      ui(new Ui(*input, *graphics)),
      container(new Container),
      physics(new PhysicsWorld),
      scenes(new Scenes(*container)) {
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
