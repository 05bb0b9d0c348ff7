#include "game/services/saves/database_manager.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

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
    } catch (const FormatError& error) {
        _files->SetAside(key, error.what());
    }
}

DatabaseManager::Queued* DatabaseManager::Enqueue(std::string_view key, SavedRecord record) {
    if (!SaveFiles::IsKey(key)) {
        Log::Error(key.empty() ? "Received key is null or empty" : Format("Received key {0} is no file name", key));
        return nullptr;
    }
    if (_isClosed) return nullptr;
    if (_writeBatch) {
        (*_writeBatch)[key] = std::move(record);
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
    if (Enqueue(key, std::move(record))) WriteQueue(key);
}

void DatabaseManager::Tick() {
    const double now = _clock->GetRealTime();
    if (std::ranges::none_of(_queue, [&](const auto& queued) { return queued.value.due <= now; })) return;
    for (auto& [key, queued] : _queue) queued.due = Never;  // when this fails, until the next change or flush
    try {
        WriteQueue();
    } catch (...) {
        Log::Exception("while writing the saves");
    }
}

DatabaseManager::WriteBatch DatabaseManager::BeginWriteBatch() {
    if (_writeBatch) throw std::logic_error("A purchase save batch is already active.");
    FlushPendingWrites();
    return WriteBatch(*this);
}

DatabaseManager::WriteBatch::WriteBatch(DatabaseManager& owner)
    : _owner(&owner), _entries(std::make_unique<Records>()) {
    owner._writeBatch = _entries.get();
}

DatabaseManager::WriteBatch& DatabaseManager::WriteBatch::operator=(WriteBatch&& other) noexcept {
    if (this == &other) return *this;
    Dispose();
    _owner = std::exchange(other._owner, nullptr);
    _entries = std::move(other._entries);
    _isDurable = other._isDurable;
    return *this;
}

void DatabaseManager::WriteBatch::Commit() {
    if (!IsOpen()) throw std::logic_error("The save batch is closed.");
    SaveFiles::Texts texts;
    for (const auto& [key, record] : *_entries) texts[key] = record.ToText();
    _owner->_files->WritePending(texts);
    _isDurable = true;
    _owner->_writeBatch = nullptr;
    _owner->_files->RecoverPendingWriteBatch();
}

void DatabaseManager::WriteBatch::Dispose() {
    if (IsOpen()) _owner->_writeBatch = nullptr;
    _owner = nullptr;
}

void DatabaseManager::WriteBatch::MoveToQueue() {
    if (!IsOpen()) return;
    DatabaseManager& owner = *_owner;
    Dispose();
    for (const auto& [key, record] : *_entries) owner.ProvideByQueue(key, record);
}

void DatabaseManager::ProvideTogether(const std::function<void()>& change) {
    WriteBatch batch = BeginWriteBatch();
    try {
        change();
        batch.Commit();
    } catch (...) {
        if (!batch.IsDurable()) throw;
        Log::Exception("the saves stay in the pending file until the next write");
    }
}

void DatabaseManager::FlushPendingWrites() {
    if (_writeBatch) return;
    _files->RecoverPendingWriteBatch();
    std::exception_ptr failure;
    const SaveFiles::Texts texts = GetQueuedTexts([&](const std::string&) { failure = std::current_exception(); });
    if (!texts.empty()) {
        _files->WritePending(texts);
        _files->RecoverPendingWriteBatch();
        for (const auto& [key, _] : texts) _queue.Remove(key);
    }
    if (failure) std::rethrow_exception(failure);
}

// `onFailure` is called while the exception of a record that can't be serialized is being handled.
SaveFiles::Texts DatabaseManager::GetQueuedTexts(const std::function<void(const std::string& key)>& onFailure) const {
    SaveFiles::Texts texts;
    for (const auto& [key, queued] : _queue) try {
            texts[key] = queued.record.ToText();
        } catch (...) {
            onFailure(key);
        }
    return texts;
}

void DatabaseManager::WriteQueue(std::string_view requiredKey) {
    const SaveFiles::Texts texts = GetQueuedTexts([&](const std::string& key) {
        if (key == requiredKey) throw;
        Log::Exception("while writing the save " + key);
    });
    _files->Write(texts);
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
