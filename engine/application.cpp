#include "engine/application.h"

#include <stdexcept>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/settings_store.h"
#include "engine/input/input.h"
#include "engine/tween/tween.h"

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
      settingsStore(std::make_unique<SettingsStore>(this->settings.data)),
      tweens(std::make_unique<Tweens>(*clock)),
      input(std::make_unique<Input>()) {}

Application::~Application() = default;

void Application::Frame(double seconds) {
    clock->Advance(seconds);
    input->Deliver();
    while (clock->BeginFixedStep()) {
    }
    tweens->Update();
}

}  // namespace engine
