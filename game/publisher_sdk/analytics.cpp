/*
 * Appends events to a text file in the player's data folder. The constructor sets an overgrown
 * file aside and opens the current one; Track then builds each event, adds what the context
 * callback supplies and writes it. Without a data folder no file is opened, and Track returns at
 * once.
 */
#include "game/publisher_sdk/analytics.h"

#include <filesystem>
#include <fstream>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"

namespace game {

REGISTER(Analytics)

void ParametersAnalyticsContext::SetProvider(std::function<AnalyticsProperties()> provider) {
    Application::Current().container->GetOrRegister<Analytics>().context = std::move(provider);
}

Analytics::Analytics() {
    const std::filesystem::path& data = Application::Current().settings.data;
    if (data.empty()) return;
    constexpr uintmax_t MaxSize = 1 << 20;
    std::error_code ignored;
    const std::filesystem::path folder = data / "KelvaraAnalyticsSDK";
    std::filesystem::create_directories(folder, ignored);
    const std::filesystem::path file = folder / "events.txt";
    const uintmax_t size = std::filesystem::file_size(file, ignored);
    // On a first run file_size reports an error and nothing is renamed. A file above 1,048,576
    // bytes replaces the previous events_before.txt, so one older file is kept at most. The size
    // is checked only here, not while events are written.
    if (!ignored && size > MaxSize) std::filesystem::rename(file, folder / "events_before.txt", ignored);
    _file = std::make_shared<std::ofstream>(file, std::ios::app);
}

void Analytics::Track(const std::string& name, AnalyticsProperties properties, const std::string& type,
                      const std::vector<AnalyticsProvider>& destinations) {
    if (!_file) return;
    Json event = Json::Map{{"event", name}, {"time", Clock::Current().GetUtcNow().ToJson()}};
    if (!type.empty()) event["type"] = type;
    for (const AnalyticsProvider destination : destinations) event["destinations"].Add(static_cast<int>(destination));
    if (context)
        for (auto& [key, value] : context()) properties.Add(key, std::move(value));
    if (!properties.empty()) event["properties"] = std::move(properties);
    if (*_file << ToText(event) << '\n' << std::flush) return;
    Log::Warning("KelvaraTessik/Analytics: can't write to events.txt");
    // A stream that has failed refuses all further output until its state is cleared, so this
    // gives the next event another try.
    _file->clear();
}

}  // namespace game
