/*
 * Holds changed records in a queue and writes them to the save files together. The Provide methods
 * go through Enqueue, which puts a record into the open batch if there is one, else into the
 * queue; Tick, a lost focus, a pause, quitting and Dispose flush that queue. Reads look into the
 * queue before the files and pass the text through the converters. Initialize has to run before
 * quick saves or versions are asked for, since it loads both.
 */
#include "game/services/saves/database_manager.h"

#include <algorithm>
#include <stdexcept>
#include <system_error>
#include <utility>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/retry.h"
#include "engine/base/scope_guard.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_config.h"

namespace game {

REGISTER(DatabaseManager)
REGISTER(DatabaseConfig)
REGISTER(DatabaseConverter)

static constexpr std::string_view QuickSavesKey = "QuickSaves";

static std::string DescribeUnread(std::string_view key) {
    return Format("The save {0} could not be read, so it is not overwritten.", key);
}

void DatabaseConfig::Describe(Fields<DatabaseConfig>& fields) {
    FIELDS(_androidSupport, _iosSupport, _providingDelay, _versionKey, _databaseConverters);
}

void DatabaseManager::Construct(Needs needs, GameManager& gameManager, Application& application, Container& container) {
    needs(_config);
    _clock = application.clock.get();
    _appVersion = application.settings.version;
    // Without a folder the saves would land wherever the program was started.
    if (application.settings.data.empty()) throw std::logic_error("The save store needs a data folder.");
    _files.emplace(application.settings.data);
    for (const auto& converter : _config->GetConverters()) container.Inject(*converter);

    // The system may end an app in the background without a further event, so the queue is written
    // as soon as the player turns away.
    _subscriptions.Add(gameManager.OnAppFocus.Subscribe([this](bool hasFocus) {
        if (!hasFocus) FlushAndLog();
    }));
    _subscriptions.Add(gameManager.OnAppPause.Subscribe([this](bool isPaused) {
        if (isPaused) FlushAndLog();
    }));
    _subscriptions.Add(gameManager.OnAppQuit.Subscribe([this] { FlushAndLog(); }));
}

void DatabaseManager::Initialize() {
    // Comes first, so that the reads below see the records of a batch that was committed but had
    // not reached its files.
    _files->TryRecoverPendingWriteBatch();
    UpdateApplicationVersionHistory();
    if (auto saved = Find<QuickSaves>(QuickSavesKey)) _quickSaves = std::move(saved);
}

void DatabaseManager::Dispose() {
    _subscriptions.Unsubscribe();
    FlushAndLog();
}

const std::string& DatabaseManager::GetSupportURL() const { return _config->GetSupportAddress(); }

bool DatabaseManager::Contain(std::string_view key) {
    if (!SaveFiles::IsKey(key)) return false;
    if (_queue.Contains(key)) return true;
    try {
        _files->TryRecoverPendingWriteBatch();
        if (RetryRefusedRead([&] { return _files->Contains(key); })) return true;
    } catch (const std::system_error&) {
        _unreadKeys.emplace(key);
        throw;
    }
    // There is nothing that a write could destroy, so the key may be written again. When the file
    // exists, the mark stays until Read succeeds.
    _unreadKeys.erase(std::string(key));
    return false;
}

std::optional<std::string> DatabaseManager::Read(std::string_view key) {
    if (!Contain(key)) {
        Log::Error(Format("Received key {0} is null or empty", key));
        return std::nullopt;
    }
    std::string text;
    if (const Queued* queued = _queue.Find(key)) {
        text = queued->record.ToText();
    } else {
        try {
            text = RetryRefusedRead([&] { return _files->Read(key); });
        } catch (const std::system_error&) {
            _unreadKeys.emplace(key);
            throw;
        }
        _unreadKeys.erase(std::string(key));
    }
    // Queued text goes through the converters as well, so each of them has to accept text that is
    // already in the present form.
    for (const auto& converter : _config->GetConverters()) text = converter->Convert(std::move(text));
    return text;
}

DatabaseManager::Queued* DatabaseManager::Enqueue(std::string_view key, ProvidedData record) {
    if (!SaveFiles::IsKey(key)) {
        Log::Error(key.empty() ? "Received key is null or empty" : Format("Received key {0} is no file name", key));
        return nullptr;
    }
    if (_isClosed) return nullptr;
    // The null keeps ProvideImmediatly from flushing. Refused keys are not checked here, but by
    // Commit or when ProvideTogether passes its records on.
    if (_writeBatch) {
        (*_writeBatch)[key] = std::move(record);
        return nullptr;
    }
    if (_unreadKeys.contains(key)) {
        Log::Error(DescribeUnread(key));
        return nullptr;
    }
    Queued& queued = _queue[key];
    queued.record = std::move(record);
    return &queued;
}

void DatabaseManager::ProvideByQueue(std::string_view key, ProvidedData record) {
    Queued* const queued = Enqueue(key, std::move(record));
    // Only the first change sets the time: with a delay of 1 s, changes at 10.0 and 10.6 are both
    // due at 11.0.
    if (queued && queued->due == Never)
        queued->due = _clock->GetRealTime() + _config->GetProvidingDelay().GetTotalSeconds();
}

void DatabaseManager::ProvideImmediatly(std::string_view key, ProvidedData record) {
    if (Enqueue(key, std::move(record))) FlushAndLog();
}

void DatabaseManager::Tick() {
    const double now = _clock->GetRealTime();
    if (std::ranges::none_of(_queue, [&](const auto& queued) { return queued.value.due <= now; })) return;
    // Reset before the flush, and for all entries because it writes them all; otherwise a full
    // disk would be tried again at each tick.
    for (auto& [key, queued] : _queue) queued.due = Never;  // when this fails, until the next change or flush
    FlushAndLog();
}

DatabaseManager::WriteBatch DatabaseManager::BeginWriteBatch() {
    if (_writeBatch) throw std::logic_error("A purchase save batch is already active.");
    // Must come before the batch opens, because FlushPendingWrites does nothing while _writeBatch
    // is set.
    FlushPendingWrites();
    return WriteBatch(*this);
}

DatabaseManager::WriteBatch::WriteBatch(DatabaseManager& owner)
    : _owner(&owner), _entries(std::make_unique<Records>()) {
    // The entries lie on the heap, so this pointer, by which IsOpen knows its batch, stays right
    // when the WriteBatch is moved.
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
    if (_owner->_isClosed) _entries->clear();  // The saves were replaced while the batch was open.
    // All texts are made before anything is written: when one fails, the files are untouched and
    // the batch is still open.
    SaveFiles::Texts texts;
    for (const auto& [key, record] : *_entries) {
        if (_owner->_unreadKeys.contains(key)) throw std::runtime_error(DescribeUnread(key));
        texts[key] = record.ToText();
    }
    _owner->_files->WritePending(texts);
    _isDurable = true;
    // The batch closes before its records move on to their own files. If that step throws,
    // IsDurable() is already true, and a later Contain tries it again.
    _owner->_writeBatch = nullptr;
    _owner->_files->RecoverPendingWriteBatch();
}

void DatabaseManager::WriteBatch::Dispose() {
    // After a commit IsOpen() is false, so a newer batch of the same store is not closed along
    // with this one.
    if (IsOpen()) _owner->_writeBatch = nullptr;
    _owner = nullptr;
}

void DatabaseManager::ProvideTogether(const std::function<void()>& change) {
    if (_writeBatch) return change();
    Records records;
    _writeBatch = &records;
    // The guard also runs when the change throws, so what was provided until then is still
    // written. _writeBatch is reset first; otherwise ProvideByQueue would put the records back
    // into the map and the flush would do nothing.
    const ScopeGuard write([&] {
        _writeBatch = nullptr;
        for (const auto& [key, record] : records) ProvideByQueue(key, record);  // tried once more when that fails
        FlushAndLog();
    });
    change();
}

void DatabaseManager::FlushPendingWrites() {
    if (_writeBatch) return;
    SaveFiles::Texts texts;
    for (const auto& [key, queued] : _queue) try {
            texts[key] = queued.record.ToText();
        } catch (const std::exception&) {
            Log::Exception("while writing the save " + key);
        }
    _files->Write(texts);
    // Reached only when the write has succeeded. Entries whose text could not be made go too.
    _queue.clear();
}

std::string DatabaseManager::PackSaves(Refused refused) {
    // Rethrows the exception in flight, so it may be called only while one is being handled.
    const auto leaveOut = [refused] {
        if (refused == Refused::Fails) throw;
        Log::Exception("while packing the saves");
    };
    try {
        FlushPendingWrites();
    } catch (const std::exception&) {
        leaveOut();
    }
    return ToBundle(_files->ReadAll(leaveOut));
}

bool DatabaseManager::TryWriteBundle(const std::filesystem::path& file, Refused refused) {
    try {
        ReplaceFile(file, PackSaves(refused));
        return true;
    } catch (const std::exception& error) {
        Log::Error(error.what());
        return false;
    }
}

void DatabaseManager::ReplaceSaves(const PackedFiles& files, Then then) {
    // Written before the old files are removed, so a failing write removes none of them. The queue
    // is emptied because it holds records of the old game, which a flush would write over the new
    // ones.
    _files->WriteAll(files);
    _files->RemoveAllBut(files);
    _queue.clear();
    _unreadKeys.clear();
    _isClosed = then == Then::Close;
}

bool DatabaseManager::IsClosed() {
    const auto* saves = Application::Current().container->Find<DatabaseManager>();
    return saves && saves->_isClosed;
}

Task<bool> DatabaseManager::TryMergeSaveFiles(std::vector<std::string> names, std::filesystem::path merged) {
    try {
        _files->RecoverPendingWriteBatch();
        const std::filesystem::path& folder = Application::Current().settings.data;
        PackedFiles chosen;
        // A root is dropped, since joining the folder with an absolute name would give that name
        // alone. The entry goes by its bare file name: "/old/gift" is read from old/gift in the
        // folder and stored as "gift".
        for (const std::filesystem::path name : names)
            chosen[name.filename().string()] = ReadFile(folder / name.relative_path());
        ReplaceFile(merged, ToMergedFiles(chosen));
        co_return true;
    } catch (const std::exception& error) {
        Log::Error(Format("The saves can't be merged: {0}", error.what()));
        co_return false;
    }
}

Task<bool> DatabaseManager::TrySplitSaveFile(std::filesystem::path merged) {
    if (!std::filesystem::exists(merged)) co_return false;
    _files->WriteAll(FromMergedFiles(ReadFile(merged)));
    co_return true;
}

void DatabaseManager::SetQuickSave(std::string_view key, std::string_view json) {
    if (key.empty()) return Log::Error("Received quicksave key is null or empty");
    _quickSaves->Set(key, ParseJson(json));
    ProvideImmediatly(QuickSavesKey, _quickSaves);
}

void DatabaseManager::ClearQuickSaves() {
    *_quickSaves = {};
    // A queued copy would bring the file back with the next flush.
    _queue.Remove(QuickSavesKey);
    _files->Remove(QuickSavesKey);
}

std::shared_ptr<ApplicationVersionState> DatabaseManager::ReadApplicationVersionState() {
    const std::string& key = _config->GetVersionKey();
    try {
        if (Contain(key)) return Receive<ApplicationVersionState>(key);
    } catch (const std::exception& error) {
        Log::Warning(Format("Could not read the application version history: {0}", error.what()));
        _unreadKeys.erase(key);  // The history is only a help for support, so it begins anew.
    }
    return std::make_shared<ApplicationVersionState>();
}

// Compares the last saved version with the running one. After 1.0, 1.1 a run of 1.2 appends it and
// counts as a transition; the next run of 1.2 appends nothing and reports that transition as the
// previous session's. A first install appends its version without a transition. The old flag has
// to be taken before it is overwritten.
void DatabaseManager::UpdateApplicationVersionHistory() {
    _versions = ReadApplicationVersionState();
    std::vector<std::string>& history = _versions->VersionHistory;
    _previousSessionHadTransition = _versions->LastSessionHadVersionTransition;
    _currentSessionHadTransition = !history.empty() && history.back() != _appVersion;
    if (history.empty() || _currentSessionHadTransition) history.push_back(_appVersion);
    _versions->LastSessionHadVersionTransition = _currentSessionHadTransition;
    ProvideImmediatly(_config->GetVersionKey(), {_versions, TypeTags::None});
}

std::string DatabaseManager::GetApplicationVersionHistory() const {
    std::string text;
    for (const std::string& version : ApplicationVersionHistory()) (text += text.empty() ? "" : " -> ") += version;
    return text;
}

std::string DatabaseManager::GetLatestApplicationVersionTransition() const {
    const std::vector<std::string>& history = ApplicationVersionHistory();
    if (history.empty()) return {};
    return (history.size() == 1 ? "First install" : history[history.size() - 2]) + " -> " + history.back();
}

// Swallows every failure, for callers that can't handle one. BeginWriteBatch and PackSaves call
// FlushPendingWrites directly, to learn of it.
void DatabaseManager::FlushAndLog() {
    try {
        FlushPendingWrites();
    } catch (...) {
        Log::Exception("while writing the saves");
    }
}

}  // namespace game
