#include "engine/application.h"

#include <stdexcept>

#include "engine/base/clock.h"
#include "engine/base/random.h"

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
      clock(this->settings.headless ? std::make_unique<Clock>(this->settings.startDate) : std::make_unique<Clock>()),
      random(std::make_unique<Random>(this->settings.seed)) {}

Application::~Application() = default;

void Application::Frame(double seconds) {
    clock->Advance(seconds);
    while (clock->BeginFixedStep()) {
    }
}

}  // namespace engine
