#include "game/services/saves/database_manager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_config.h"

namespace game {

REGISTER(DatabaseManager)
REGISTER(DatabaseConfig)
REGISTER(DatabaseConverter)

void DatabaseConfig::Describe(Fields<DatabaseConfig>& fields) {
    fields("_androidSupport", &DatabaseConfig::_androidSupport)("_iosSupport", &DatabaseConfig::_iosSupport);
    fields("_providingDelay", &DatabaseConfig::_providingDelay)("_versionKey", &DatabaseConfig::_versionKey);
    fields("_databaseConverters", &DatabaseConfig::_databaseConverters);
}

void DatabaseManager::Construct(DatabaseConfig& config, GameManager& gameManager, Application& application,
                                Container& container) {
    _config = &config;
    _clock = application.clock.get();
    _appVersion = application.settings.version;
    _files.emplace(application.settings.data);
    for (const auto& converter : config.GetConverters()) container.Inject(*converter);

    _subscriptions.Add(gameManager.OnAppFocus.Subscribe([this](bool hasFocus) {
        if (!hasFocus) FlushAndLog();
    }));
    _subscriptions.Add(gameManager.OnAppPause.Subscribe([this](bool isPaused) {
        if (isPaused) FlushAndLog();
    }));
    _subscriptions.Add(gameManager.OnAppQuit.Subscribe([this] { FlushAndLog(); }));
}

void DatabaseManager::Initialize() {
    const std::string& key = _config->GetVersionKey();
    if (auto versions = Find<ApplicationVersionState>(key)) _versions = std::move(versions);
    _versions->BeginSession(_appVersion);
    ProvideImmediatly(key, {_versions, TypeTags::None});
}

void DatabaseManager::Dispose() {
    _subscriptions.Unsubscribe();
    FlushAndLog();
}

const std::string& DatabaseManager::GetSupportURL() const { return _config->GetSupportAddress(); }

bool DatabaseManager::Contain(std::string_view key) const { return SaveFiles::IsKey(key) && _files->Contains(key); }

void DatabaseManager::Read(std::string_view key, const std::function<void(std::string_view text)>& parse) {
    if (!Contain(key)) return Log::Error(Format("Received key {0} is null or empty", key));
    try {
        std::string text = _files->Read(key);
        for (const auto& converter : _config->GetConverters()) text = converter->Convert(std::move(text));
        parse(text);
    } catch (const std::exception& error) {
        _files->SetAside(key, error.what());
    }
}

DatabaseManager::Queued* DatabaseManager::Enqueue(std::string_view key, SavedRecord record) {
    if (!SaveFiles::IsKey(key)) {
        Log::Error(key.empty() ? "Received key is null or empty" : Format("Received key {0} is no file name", key));
        return nullptr;
    }
    if (_isClosed) return nullptr;
    if (_together) {
        (*_together)[key] = std::move(record);
        return nullptr;
    }
    Queued& queued = _queue[key];
    queued.record = std::move(record);
    return &queued;
}

void DatabaseManager::ProvideByQueue(std::string_view key, SavedRecord record) {
    Queued* const queued = Enqueue(key, std::move(record));
    if (queued && queued->due == Never)
        queued->due = _clock->GetRealTime() + _config->GetProvidingDelay().GetTotalSeconds();
}

void DatabaseManager::ProvideImmediatly(std::string_view key, SavedRecord record) {
    if (Enqueue(key, record)) WriteWithQueue({{std::string(key), std::move(record)}});
}

void DatabaseManager::Tick() {
    const double now = _clock->GetRealTime();
    if (std::ranges::none_of(_queue, [&](const auto& queued) { return queued.value.due <= now; })) return;
    for (auto& [key, queued] : _queue) queued.due = Never;  // when this fails, until the next change or flush
    FlushAndLog();
}

void DatabaseManager::ProvideTogether(const std::function<void()>& change) { WriteWithQueue(Collect(change)); }

void DatabaseManager::ProvideAtOnce(const std::function<void()>& change) {
    for (const auto& [key, record] : Collect(change)) ProvideByQueue(key, record);
    FlushAndLog();
}

DatabaseManager::Records DatabaseManager::Collect(const std::function<void()>& change) {
    if (_together) throw std::logic_error("A purchase save batch is already active.");
    Records together;
    const std::shared_ptr<void> end(nullptr, [this](void*) { _together = nullptr; });
    _together = &together;
    change();
    return together;
}

void DatabaseManager::FlushPendingWrites() {
    if (!_together) WriteWithQueue({});
}

void DatabaseManager::WriteWithQueue(const Records& together) {
    SaveFiles::Texts texts;
    for (const auto& [key, record] : together) texts[key] = record.ToText();
    for (const auto& [key, queued] : _queue)
        if (!together.Contains(key)) try {
                texts[key] = queued.record.ToText();
            } catch (...) {
                Log::Exception("while writing the save " + key);
            }
    if (texts.size() == 1)
        _files->Write(texts.begin()->key, texts.begin()->value);
    else
        _files->WriteTogether(texts);
    for (const auto& [key, _] : texts) _queue.Remove(key);
}

std::string DatabaseManager::PackSaves() {
    FlushPendingWrites();
    return ToBundle(_files->ReadAll());
}

void DatabaseManager::ReplaceSaves(const PackedFiles& files, Then then) {
    _files->WriteAll(files);
    _files->RemoveAllBut(files);
    _queue.clear();
    _isClosed = then == Then::Close;
}

bool DatabaseManager::TryMergeSaveFiles(const std::vector<std::string>& names, const std::filesystem::path& merged) {
    try {
        const PackedFiles all = _files->ReadAll();
        PackedFiles chosen;
        for (const std::string& name : names) {
            if (!all.Contains(name)) throw std::runtime_error("there is no save " + name);
            chosen[name] = *all.Find(name);
        }
        ReplaceFile(merged, ToMergedFiles(chosen));
        return true;
    } catch (...) {
        Log::Exception("while merging saves");
        return false;
    }
}

bool DatabaseManager::TrySplitSaveFile(const std::filesystem::path& merged) {
    if (!std::filesystem::exists(merged)) return false;
    _files->WriteAll(FromMergedFiles(ReadFile(merged)));
    return true;
}

void DatabaseManager::FlushAndLog() {
    try {
        FlushPendingWrites();
    } catch (...) {
        Log::Exception("while writing the saves");
    }
}

}  // namespace game
