#pragma once
// The collector keeps the last lines of this run's log, and writes them to a file whenever something goes wrong. At the
// next start that file becomes the previous run's, so a report that is sent after a crash still tells of the crash.
//
// Messages may arrive on any thread.
#include <filesystem>
#include <mutex>
#include <string>
#include <thread>

#include "engine/base/log.h"
#include "engine/base/type.h"
#include "engine/tasks/task.h"
#include "game/devtools/report/session_lines.h"
#include "game/names.h"

namespace engine {
class Clock;
}

namespace game {

class DatabaseManager;

class SessionLogCollector : public Object {
    REFLECTED(SessionLogCollector, Object)
    static void Describe(Fields<SessionLogCollector>& fields);

public:
    static constexpr std::string_view CurrentSessionLogFileName = "SessionLog_Current.txt";
    static constexpr std::string_view PreviousSessionLogFileName = "SessionLog_Previous.txt";
    static constexpr std::string_view SupportReportLogFileName = "SupportReportLogs.txt";

    void Initialize();  // It rotates the files and comes before everything else.
    void Enable();
    void Disable();  // It also writes the file.

    void HandleLog(const LogMessage& message);
    void RecordDiagnosticEvent(std::string_view category, std::string_view message);
    void PersistCurrentSessionLog();
    int BufferedEntryCount() const;

    // Writes the logs of both runs into one file, headed by the versions that the saves have seen, and returns its path.
    std::filesystem::path SaveLogsToTemporaryFile(const DatabaseManager& saves);

private:
    static bool IsKelvaraTessikNoise(const LogMessage& message);
    void AddEntry(std::initializer_list<std::string_view> parts, bool lacksStamp = true);
    std::string CreateCurrentSessionSnapshot();  // It is empty before Initialize.
    void RotatePersistedSessionLogs();
    std::string ReadPreviousSession() const;
    bool TryWriteAllLines(const std::string& lines);
    void PersistForError();
    Task<> PersistAtEndOfFrame();

    int _maxLogEntries = 5000;
    bool _disabledWarnings = true;
    bool _stackTraceAll = false;  // Every line says where it was logged, and not only those of errors.

    const Clock* _clock = nullptr;  // It is null before Initialize.
    std::filesystem::path _folder;
    std::shared_ptr<const void> _listener;

    // The two locks are never held together.
    mutable std::recursive_mutex _queueLock;
    SessionLines _logQueue;
    int64_t _capturedLogEntries = 0;
    int64_t _filteredKelvaraTessikEntries = 0;
    std::recursive_mutex _fileLock;

    // Only the main thread uses these.
    std::thread::id _mainThread;
    int64_t _lastErrorFrame = -1;
    bool _isPersistDue = false;
};

}  // namespace game
