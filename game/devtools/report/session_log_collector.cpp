/*
 * Collects log messages into a bounded buffer and writes them to the current session's file.
 * Initialize sets the clock and the folder and moves the last run's file aside; before that,
 * entries are ignored. HandleLog then filters each message, adds it under the queue lock and, for
 * a serious one, triggers a write. A write first takes a snapshot under the queue lock and then
 * stores it under the file lock. SaveLogsToTemporaryFile joins that snapshot with the previous
 * session's file into one report.
 */
#include "game/devtools/report/session_log_collector.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/devtools/report/masking.h"
#include "game/services/saves/database_manager.h"

namespace game {

namespace fs = std::filesystem;

namespace {

// Asserts count as serious too, along with errors and exceptions.
bool IsSerious(LogLevel level) { return level != LogLevel::Warning && level != LogLevel::Info; }

std::string_view GetLevelName(LogLevel level) {
    constexpr std::string_view Names[] = {"Error", "Assert", "Warning", "Log", "Exception"};
    // The level's number is the index, so the names must stay in the order of LogLevel.
    return Names[static_cast<size_t>(level)];
}

std::string Concatenate(std::initializer_list<std::string_view> parts) {
    std::string text;
    for (const std::string_view part : parts) text += part;
    return text;
}

}  // namespace

REGISTER(SessionLogCollector)
void SessionLogCollector::Describe(Fields<SessionLogCollector>& fields) {
    FIELDS(_maxLogEntries, _disabledWarnings, _stackTraceAll);
}

void SessionLogCollector::Initialize() {
    const Application& application = Application::Current();
    _clock = application.clock.get();
    _folder = application.settings.data;
    // PersistForError compares threads with this one, so Initialize belongs on the main thread.
    _mainThread = std::this_thread::get_id();
    _logQueue = {};
    _capturedLogEntries = _filteredKelvaraTessikEntries = 0;
    // This must come before the first write, which would replace the last run's log.
    RotatePersistedSessionLogs();
    // The text already contains the local time, so this line gets no stamp.
    AddEntry(
        {"Session started: ", _clock->GetLocalNow().ToText(), "; application version: ", application.settings.version},
        false);
}

void SessionLogCollector::RotatePersistedSessionLogs() {
    try {
        const fs::path current = _folder / CurrentSessionLogFileName;
        // A missing or empty file is not moved, so it cannot replace an older log that has
        // content.
        if (fs::exists(current) && fs::file_size(current) > 0)
            fs::rename(current, _folder / PreviousSessionLogFileName);
    } catch (const fs::filesystem_error& error) {
        Log::Warning(Format("Could not rotate support report session logs: {0}", error.what()));
    }
}

void SessionLogCollector::Enable() {
    // A second call keeps the existing listener; another one would record every message twice.
    if (!_listener)
        _listener = Application::Current().log->Listen([this](const LogMessage& message) { HandleLog(message); });
}

void SessionLogCollector::Disable() {
    if (!_listener) return;
    _listener.reset();
    PersistCurrentSessionLog();
}

// ---- Collecting.

void SessionLogCollector::HandleLog(const LogMessage& message) {
    if (message.level == LogLevel::Warning && _disabledWarnings) return;
    if (IsKelvaraTessikNoise(message)) {
        const std::lock_guard lock(_queueLock);
        ++_filteredKelvaraTessikEntries;
        return;
    }
    const bool hasPlace = _stackTraceAll || message.level == LogLevel::Error || message.level == LogLevel::Exception;
    AddEntry({"[", GetLevelName(message.level), "] ", message.text, hasPlace ? "\n" : "",
              hasPlace ? std::string_view(message.place) : ""});
    // The entry is added first, so that the file contains the very error that caused the write.
    if (IsSerious(message.level)) PersistForError();
}

// The publisher's kit logs a lot. Only what it says about purchases is of use to the support.
bool SessionLogCollector::IsKelvaraTessikNoise(const LogMessage& message) {
    // This test comes before the next one, whose shorter prefix would also catch the purchase
    // messages.
    if (IsSerious(message.level) || message.text.starts_with("KelvaraTessik/IAP/")) return false;
    if (message.text.starts_with("KelvaraTessik/")) return true;
    // Only the first line of the place counts, so a kit frame further down does not make a message
    // noise. Without a line break, the whole place is taken.
    const std::string_view firstFrame = std::string_view(message.place).substr(0, message.place.find('\n'));
    const auto lower = [](unsigned char letter) { return std::tolower(letter); };
    return firstFrame.starts_with("Kelvara.") ||
           !std::ranges::search(firstFrame, std::string_view("Assets/KelvaraTessik/"), {}, lower, lower).empty();
}

void SessionLogCollector::RecordDiagnosticEvent(std::string_view category, std::string_view message) {
    AddEntry({"[Diagnostic] [", category, "] ", message});
}

void SessionLogCollector::AddEntry(std::initializer_list<std::string_view> parts, bool lacksStamp) {
    if (!_clock) return;
    SessionLines::Line line{Concatenate(parts), _clock->GetUtcNow(), lacksStamp};
    const std::lock_guard lock(_queueLock);
    // One line leaves before one enters, so at a limit of 5000 the count stays at 5000. A limit of
    // zero or less still keeps one line. BufferedEntryCount locks the same mutex again, which
    // works because it is recursive.
    if (BufferedEntryCount() >= std::max(1, _maxLogEntries)) _logQueue.DropOldest();
    _logQueue.Add(std::move(line));
    ++_capturedLogEntries;
}

int SessionLogCollector::BufferedEntryCount() const {
    const std::lock_guard lock(_queueLock);
    return static_cast<int>(_logQueue.GetCount());
}

// ---- Writing.

std::string SessionLogCollector::CreateCurrentSessionSnapshot() {
    if (!_clock) return {};
    const std::lock_guard lock(_queueLock);
    return Format("Captured entries: {0}\nFiltered KelvaraTessik non-error entries: {1}\n", _capturedLogEntries,
                  _filteredKelvaraTessikEntries) +
           _logQueue.GetText(_clock->GetTimeZone());
}

void SessionLogCollector::PersistCurrentSessionLog() {
    if (const std::string lines = CreateCurrentSessionSnapshot(); !lines.empty()) TryWriteAllLines(lines);
}

bool SessionLogCollector::TryWriteAllLines(const std::string& lines) {
    if (_folder.empty()) return false;  // Nothing outlives a run without a data folder.
    try {
        const std::lock_guard lock(_fileLock);
        ReplaceFileQuickly(_folder / CurrentSessionLogFileName, lines);
        return true;
    } catch (const std::exception& error) {
        // The file lock is already released here. That matters because this warning can come back
        // through HandleLog, which takes the queue lock.
        Log::Warning(Format("Could not persist support report session log: {0}", error.what()));
        return false;
    }
}

// The first error of a frame may be the last thing that the game does, so it is written at once. A flood of further
// ones would stall the game, so they are written together.
void SessionLogCollector::PersistForError() {
    if (!_clock) return;
    const bool isMainThread = std::this_thread::get_id() == _mainThread;
    // Three errors in one frame on the main thread lead to one write now, one scheduled for the
    // end of the frame and nothing for the third. On other threads each error is written at once,
    // and the fields of the main thread stay untouched.
    if (!isMainThread || std::exchange(_lastErrorFrame, _clock->GetFrame()) != _clock->GetFrame())
        PersistCurrentSessionLog();
    else if (!std::exchange(_isPersistDue, true))
        PersistAtEndOfFrame().Forget();
}

Task<> SessionLogCollector::PersistAtEndOfFrame() {
    co_await EndOfFrame();
    // The flag is cleared before the write, so an error logged during it can schedule another.
    _isPersistDue = false;
    PersistCurrentSessionLog();
}

// A failure becomes a sentence in the report instead of stopping it. That sentence does not pass
// through SessionLines, so the home folder is taken out here.
std::string SessionLogCollector::ReadPreviousSession() const {
    try {
        const fs::path file = _folder / PreviousSessionLogFileName;
        if (!fs::exists(file)) return "No session log is available.\n";
        const std::string lines = ReadFile(file);
        return lines.empty() || lines.ends_with('\n') ? lines : lines + '\n';
    } catch (const std::exception& error) {
        return Format("Could not read the persisted session log: {0}\n", WithoutHomeFolder(error.what()));
    }
}

fs::path SessionLogCollector::SaveLogsToTemporaryFile(const DatabaseManager& saves) {
    // One snapshot serves both the session file and the report, so the two agree. If the session
    // file cannot be written, the report is still made.
    const std::string current = CreateCurrentSessionSnapshot();
    TryWriteAllLines(current);
    std::string report = "Application version history: " + saves.GetApplicationVersionHistory() + '\n';
    report += "Latest application version transition: " + saves.GetLatestApplicationVersionTransition() + '\n';
    report += Format("Previous session had application version transition: {0}\n",
                     saves.PreviousSessionHadApplicationVersionTransition());
    report += Format("Current session had application version transition: {0}\n",
                     saves.CurrentSessionHadApplicationVersionTransition());
    report += Format("Report generated: {0}\n\n", Clock::Current().GetLocalNow().ToText());
    report += "===== PREVIOUS SESSION =====\n" + ReadPreviousSession() + '\n';
    report += "===== CURRENT SESSION =====\n" + current + '\n';

    fs::path path = _folder / SupportReportLogFileName;
    ReplaceFile(path, report);
    return path;
}

}  // namespace game
