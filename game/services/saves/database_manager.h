#pragma once
// The save store. Each manager keeps its record under a key and says when it has changed:
//
//     _record = _databaseManager->Find<GiftRecord>("gift");
//     if (!_record) _record = Make<GiftRecord>();                       // a new player, or an unreadable save
//     ...
//     _databaseManager->ProvideByQueue("gift", _record);                // written once for many changes
//     _databaseManager->ProvideImmediatly("gift", _record);             // written now
//
//     _databaseManager->ProvideTogether([&] {                           // no save holds one of them without the other
//         MarkAsTaken(gift);
//         Grant(gift.reward);
//     });
//
// The store shares the record and writes the state that it has at the time of writing; of a value (a number, a text, a
// list) it keeps a copy. A record is any class with fields.
//
// A write that fails, for example because the disk is full, is logged. The record stays queued, readers find it there,
// and the next change or flush writes it. Whoever must know that a record is on the disk opens a write batch.
//
// A read that the system refuses is tried again a few times. When it keeps failing, the record's manager does not know
// the saved state, so the store writes neither that key nor a batch that holds it until a read has succeeded.
//
// Whatever is written, all that is queued is written with it, in one step: the files always hold the game as it was at
// one moment. The queue is also written when the player leaves the game.
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "engine/base/event.h"
#include "engine/base/map.h"
#include "engine/base/serializer.h"
#include "engine/scene/container.h"
#include "engine/tasks/task.h"
#include "game/services/saves/application_versions.h"
#include "game/services/saves/quick_saves.h"
#include "game/services/saves/save_files.h"

namespace engine {
class Application;
class Clock;
}  // namespace engine

namespace game {

class DatabaseConfig;
class GameManager;

// What is to be written under a key. The classes of its objects are written with them unless `tags` says otherwise.
class ProvidedData {
public:
    ProvidedData() = default;
    template <class T>
    ProvidedData(std::shared_ptr<T> record, TypeTags tags = TypeTags::Everywhere)
        : _data(std::move(record)), _write(&Write<std::remove_const_t<T>>), _tags(tags) {}
    template <class T>
        requires(!std::derived_from<T, Object>)
    ProvidedData(const T& value, TypeTags tags = TypeTags::Everywhere)
        : ProvidedData(std::make_shared<const T>(value), tags) {}

    std::string ToText() const { return _data ? _write(_data.get(), _tags) : "null"; }

private:
    template <class T>
    static std::string Write(const void* data, TypeTags tags) {
        return ToJson(*static_cast<const T*>(data), {tags});
    }

    std::shared_ptr<const void> _data;
    std::string (*_write)(const void* data, TypeTags tags) = nullptr;
    TypeTags _tags = TypeTags::Everywhere;
};

class DatabaseManager : public Object, public IInitializable, public ITickable, public IDisposable {
    REFLECTED(DatabaseManager, Object, IInitializable, ITickable, IDisposable)
    using Records = Map<std::string, ProvidedData>;

public:
    // A batch collects every record that is provided while it is open, in whichever way and by whichever manager. It
    // may stay open over a wait. Readers see its records only after the commit.
    class WriteBatch {
    public:
        WriteBatch(WriteBatch&& other) noexcept { *this = std::move(other); }
        WriteBatch& operator=(WriteBatch&& other) noexcept;
        ~WriteBatch() { Dispose(); }

        // Writes the records in one step, in the state that they have now. After an exception the caller keeps its
        // changes when IsDurable() is true, and undoes them when it is false.
        void Commit();
        // Closes the batch when it is still open, and drops its records. A second call does nothing.
        void Dispose();
        // The records are safe in the pending file, even if they have not reached their own files yet.
        bool IsDurable() const { return _isDurable; }

    private:
        friend DatabaseManager;
        explicit WriteBatch(DatabaseManager& owner);
        bool IsOpen() const { return _owner && _owner->_writeBatch == _entries.get(); }

        DatabaseManager* _owner = nullptr;
        std::unique_ptr<Records> _entries;
        bool _isDurable = false;
    };

    bool Contain(std::string_view key);
    // Returns the record as it was last written. A missing one is logged and returns none. A damaged one throws a
    // FormatError and stays as it is, so that the caller may try another class.
    template <class T>
    std::shared_ptr<T> Receive(std::string_view key);
    // Most managers read with this: it returns none for a missing record, and also for a damaged one, which it logs and
    // keeps under another name. A file that the system refuses to read still throws.
    template <class T>
    std::shared_ptr<T> Find(std::string_view key);

    // Keeps the file under another name and logs the reason. It is for a record that its manager can't use.
    void SetAside(std::string_view key, std::string_view reason) { _files->SetAside(key, reason); }

    // Written after the config's delay, in real time from the first change on.
    void ProvideByQueue(std::string_view key, ProvidedData record);
    void ProvideImmediatly(std::string_view key, ProvidedData record);

    // Writes the queue and then opens a batch, so that a batch that is dropped leaves no trace. Throws a
    // std::logic_error when a batch is open already, and the error of the flush when that fails.
    [[nodiscard]] WriteBatch BeginWriteBatch();
    bool IsWriteBatchOpen() const { return _writeBatch; }
    // Runs `change` and writes all that it saves in one step, now or, when that fails, later. Inside an open batch it
    // only runs it. Whoever can undo his changes opens a batch instead.
    void ProvideTogether(const std::function<void()>& change);

    // Writes all that is queued, in one step; it does nothing while a batch is open. After an exception all of it is
    // still queued. A record whose text can't be made is logged and dropped, because it would hold up the others.
    void FlushPendingWrites();

    // All records in one text (save_bundle.h), to carry a game from one phone to another. When one of them can't be
    // written or read, the whole fails, or goes without it and the log tells why.
    enum class Refused { Fails, IsLeftOut };
    std::string PackSaves(Refused refused = Refused::Fails);
    // Writes that text into a file. A failure is logged, and leaves an older file of that name as it was.
    bool TryWriteBundle(const std::filesystem::path& file, Refused refused = Refused::Fails);
    // Replaces all records with those of a packed text. With `Close` this run saves nothing afterwards, because its
    // managers still hold the old records.
    enum class Then { GoOn, Close };
    void ReplaceSaves(const PackedFiles& files, Then then);
    // Tells whether this run saves nothing any more. Whoever writes a ".database" file by itself asks this first.
    static bool IsClosed();
    // These support an older format: they merge some of the save files into one, and split such a file again.
    Task<bool> TryMergeSaveFiles(std::vector<std::string> names, std::filesystem::path merged);
    Task<bool> TrySplitSaveFile(std::filesystem::path merged);

    // Quick saves are single values under keys of their own, all in one record. Newer code keeps its own records.
    bool ContainQuickSave(std::string_view key) const { return _quickSaves->Contains(key); }
    template <class T>
    void ProvideQuickSave(std::string_view key, const T& value) {
        SetQuickSave(key, ToJson(value));
    }
    template <class T>
    T ReceiveQuickSave(std::string_view key) const {
        return _quickSaves->Get<T>(key);
    }
    void ClearQuickSaves();

    // The versions of the app that the player has run, oldest first.
    const std::vector<std::string>& ApplicationVersionHistory() const { return _versions->VersionHistory; }
    std::string GetApplicationVersionHistory() const;           // "1.0 -> 1.1 -> 1.2"
    std::string GetLatestApplicationVersionTransition() const;  // "1.1 -> 1.2", "First install -> 1.0"
    // These tell whether this run, or the one before it, is the first one after an update.
    bool CurrentSessionHadApplicationVersionTransition() const { return _currentSessionHadTransition; }
    bool PreviousSessionHadApplicationVersionTransition() const { return _previousSessionHadTransition; }

    const std::string& GetSupportURL() const;

    void Initialize() override;
    void Tick() override;
    void Dispose() override;

private:
    struct Queued {
        ProvidedData record;
        double due = Never;
    };
    static constexpr double Never = std::numeric_limits<double>::infinity();

    void Construct(Needs needs, GameManager& gameManager, Application& application, Container& container);
    std::optional<std::string> Read(std::string_view key);
    std::shared_ptr<ApplicationVersionState> ReadApplicationVersionState();
    void UpdateApplicationVersionHistory();
    void SetQuickSave(std::string_view key, std::string_view json);
    // Returns the record's entry in the queue. An invalid key is logged and returns null.
    Queued* Enqueue(std::string_view key, ProvidedData record);
    void FlushAndLog();

    DatabaseConfig* _config = nullptr;
    const Clock* _clock = nullptr;
    std::string _appVersion;
    std::optional<SaveFiles> _files;
    Map<std::string, Queued> _queue;
    std::set<std::string, std::less<>> _unreadKeys;  // The system refused the last read of these.
    bool _isClosed = false;
    Records* _writeBatch = nullptr;  // the entries of the open batch
    std::shared_ptr<ApplicationVersionState> _versions = std::make_shared<ApplicationVersionState>();
    bool _currentSessionHadTransition = false, _previousSessionHadTransition = false;
    std::shared_ptr<QuickSaves> _quickSaves = std::make_shared<QuickSaves>();
    Subscriptions _subscriptions;
};

template <class T>
std::shared_ptr<T> DatabaseManager::Receive(std::string_view key) {
    const std::optional<std::string> text = Read(key);
    if (!text) return nullptr;
    if constexpr (std::derived_from<T, Object>)
        return FromJson<std::shared_ptr<T>>(*text);
    else
        return std::make_shared<T>(FromJson<T>(*text));
}

template <class T>
std::shared_ptr<T> DatabaseManager::Find(std::string_view key) {
    try {
        return Contain(key) ? Receive<T>(key) : nullptr;
    } catch (const FormatError& error) {
        _files->SetAside(key, error.what());
        return nullptr;
    }
}

}  // namespace game
