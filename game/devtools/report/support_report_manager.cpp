/*
 * Keeps the run log and the ledger of purchases with real money, and builds and sends the support
 * report from them. Initialize starts the collector, subscribes to application events, loads the
 * ledger and starts the heartbeat; Dispose ends these in turn. Entries made here go through
 * Record, which can also persist the log at once. SubmitReport admits one report at a time and
 * leaves the work to GatherAndSend, which packs the saves, writes the logs, takes the picture and
 * hands all of it to the Telegram reporter. The ledger is loaded once and then kept in memory, so
 * each purchase rewrites the stored list from there.
 */
#include "game/devtools/report/support_report_manager.h"

#include "engine/application.h"
#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/base/strings.h"
#include "engine/device/system.h"
#include "engine/tasks/waits.h"
#include "game/devtools/report/masking.h"
#include "game/devtools/report/support_report_config.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/ui/loading/loading_manager.h"

namespace game {

static constexpr double HeartbeatSeconds = 60;

// Only a gain needs an explicit plus, since a negative number brings its own sign: 100 and 150
// give "100->150 (delta=+50)", 150 and 100 give "(delta=-50)", and equal amounts give "(delta=0)".
// The callers pass 32-bit amounts, so the 64-bit difference can't overflow.
static std::string FormatCurrencyChange(int64_t before, int64_t after) {
    return Format("{0}->{1} (delta={2}{3})", before, after, after > before ? "+" : "", after - before);
}

REGISTER(SupportReportManager)

void SupportReportManager::Initialize() {
    // The collector is set up before anything below, because the subscriptions, the ledger's
    // loading and the heartbeat may all record into it.
    _config->LogCollector->Initialize();
    _config->LogCollector->Enable();
    ListenToTheApplication();
    Record("SupportReport", "Collector enabled");
    EnsureRealMoneyPurchaseIdsLoaded();
    PersistLogsPeriodically(_persistenceCancellation.GetToken()).Forget();
    _container->Inject(*_config->ProjectSpecific);
}

// The event handlers and the heartbeat hold `this` and write to the collector, so they are stopped
// before it is disabled.
void SupportReportManager::Dispose() {
    _subscriptions.Unsubscribe();
    _persistenceCancellation.Cancel();
    _config->LogCollector->Disable();
}

// ---- The run log.

void SupportReportManager::Record(std::string_view category, std::string_view message, bool persists) {
    // The entry is recorded before the log is persisted, so that an entry which asks for
    // persistence is part of what gets persisted.
    _config->LogCollector->RecordDiagnosticEvent(category, message);
    if (persists) _config->LogCollector->PersistCurrentSessionLog();
}

void SupportReportManager::ListenToTheApplication() {
    // Losing focus persists the log and gaining it doesn't, hence the negation. A phone's system
    // may end an app in the background without a further event, so this and the pause below may be
    // the last chance to write.
    _subscriptions.Add(_gameManager->OnAppFocus.Subscribe(
        [this](bool hasFocus) { Record("Application", Format("Focus changed: {0}", hasFocus), !hasFocus); }));
    _subscriptions.Add(_gameManager->OnAppPause.Subscribe(
        [this](bool isPaused) { Record("Application", Format("Pause changed: {0}", isPaused), isPaused); }));
    _subscriptions.Add(_gameManager->OnAppQuit.Subscribe([this] { Record("Application", "Quit requested", true); }));
    // The loading manager is optional. Without one the log simply has no scene entries.
    if (auto* loadingManager = _container->Find<LoadingManager>())
        _subscriptions.Add(loadingManager->OnSceneLoaded.Subscribe([this](const std::string& name, LoadSceneMode mode) {
            Record("Scene",
                   Format("Loaded: {0}; mode: {1}", name, mode == LoadSceneMode::Single ? "Single" : "Additive"));
        }));
}

// The loop has no exit of its own and relies on the token that Dispose cancels. It waits before it
// records, so the first heartbeat comes a minute after the start, and unscaled time keeps the
// interval independent of the game's time scale.
Task<> SupportReportManager::PersistLogsPeriodically(CancelToken token) {
    for (;;) {
        co_await UnscaledSeconds(HeartbeatSeconds, token);
        // The count is read before Record runs, so it leaves out the heartbeat's own entry.
        Record("SupportReport", Format("Heartbeat; buffered entries: {0}", _config->LogCollector->BufferedEntryCount()),
               true);
    }
}

std::filesystem::path SupportReportManager::SaveLogsToTemporaryFile() {
    return _config->LogCollector->SaveLogsToTemporaryFile(*_databaseManager);
}

// ---- The ledger of purchases with real money.

void SupportReportManager::EnsureRealMoneyPurchaseIdsLoaded() {
    // The flag is set before the reading, so a failed attempt isn't repeated in this run, and the
    // ledger then goes on with whatever was read until the failure.
    if (std::exchange(_purchaseIdsLoaded, true)) return;
    try {
        if (!_databaseManager->Contain(RealMoneyPurchaseIdsDatabaseKey)) return;
        const auto stored = _databaseManager->Receive<std::vector<std::string>>(RealMoneyPurchaseIdsDatabaseKey);
        for (const std::string& id : *stored)
            if (!IsBlank(id)) _realMoneyPurchaseIds.emplace_back(Trim(id));
    } catch (const std::exception& error) {
        Record("IAP", Format("Could not read real-money purchase IDs: {0}", error.what()));
        // The next purchase must not overwrite it. The store itself protects a file that it only couldn't open.
        if (dynamic_cast<const FormatError*>(&error))
            _databaseManager->SetAside(RealMoneyPurchaseIdsDatabaseKey, error.what());
    }
}

// Adds one purchase to the ledger, writes the ledger out and logs the purchase with its currency
// changes. A blank id leaves no trace in either. The same id may be recorded repeatedly, and each
// time counts in the summary.
void SupportReportManager::RecordRealMoneyPurchase(const std::string& productId, int32_t softCurrencyBefore,
                                                   int32_t softCurrencyAfter, int32_t hardCurrencyBefore,
                                                   int32_t hardCurrencyAfter, bool isRewardGranted, bool isRestored) {
    if (IsBlank(productId)) return;
    // The whole list is written below, so the stored ids must be in memory first. Otherwise this
    // write would replace them with the new id alone.
    EnsureRealMoneyPurchaseIdsLoaded();
    const std::string id(Trim(productId));
    _realMoneyPurchaseIds.push_back(id);
    _databaseManager->ProvideByQueue(RealMoneyPurchaseIdsDatabaseKey, {_realMoneyPurchaseIds, TypeTags::None});
    try {
        // Queueing alone leaves the write for later, so it is flushed here. If that fails, the id
        // still stays in memory for this run's reports and goes out again with the next purchase's
        // list.
        _databaseManager->FlushPendingWrites();
    } catch (const std::exception& error) {
        Record("IAP", Format("Could not persist real-money purchase IDs: {0}", error.what()));
    }
    Record("IAP",
           Format("Completed; productId={0}; source={1}; rewardGranted={2}; softCurrency={3}; hardCurrency={4}", id,
                  isRestored ? "restore" : "store", isRewardGranted,
                  FormatCurrencyChange(softCurrencyBefore, softCurrencyAfter),
                  FormatCurrencyChange(hardCurrencyBefore, hardCurrencyAfter)),
           true);
}

// Repeated ids are merged with their count: the ledger a, b, a gives "a x2, b". An empty ledger
// gives "none".
std::string SupportReportManager::GetRealMoneyPurchaseIdsSummary() {
    EnsureRealMoneyPurchaseIdsLoaded();
    Map<std::string, int> counts;  // It keeps the order in which the ids first appear.
    for (const std::string& id : _realMoneyPurchaseIds) ++counts[id];
    std::vector<std::string> groups;
    for (const auto& [id, count] : counts) groups.push_back(count == 1 ? id : Format("{0} x{1}", id, count));
    return groups.empty() ? "none" : Join(groups, ", ");
}

// ---- The report.

// The labels are Russian whatever the player's language, because the support reads them.
std::string SupportReportManager::FormatedReport(const SupportReportData& report) {
    // The text is built from the current state at each call. GatherAndSend calls this twice, once
    // for the message and once, with the identity removed, for the log.
    const Application& application = Application::Current();
    std::string text = "Имя - " + report.UserName;
    text += "\nПочта - " + report.UserEmail;
    text += "\nУстройство игрока - " + application.device.model;
    text += "\nВерсия системы - " + DescribeOperatingSystem();
    text += "\nВерсия приложения - " + application.settings.version;
    text += "\nПереход версий - " + _databaseManager->GetLatestApplicationVersionTransition();
    text += "\nЯзык - " + std::string(GetLanguageName(application.device.language));
    text += "\nПокупки - " + GetRealMoneyPurchaseIdsSummary();
    text += "\n" + _config->ProjectSpecific->GetStringForReport();
    return text + "\n\nОписание проблемы -\n" + report.UserDescription;
}

// Failed means that the text or the files weren't accepted, while NotWritten stands for an
// exception on the way, such as one from writing the logs.
Task<ReportOutcome> SupportReportManager::SubmitReport(SupportReportData userReport) {
    if (!ChatBot::HasAddress()) co_return ReportOutcome::NoAddress;
    if (std::exchange(_isSending, true)) co_return ReportOutcome::Busy;
    // The guard is made only after the check for a running report. Made earlier, it would let a
    // refused second call clear the flag of the first. It also resets the flag when sending
    // throws.
    const ScopeGuard sendingEnds([this] { _isSending = false; });
    try {
        co_return co_await GatherAndSend(std::move(userReport)) ? ReportOutcome::Sent : ReportOutcome::Failed;
    } catch (const std::exception&) {
        Log::Exception("while sending the support report");
        co_return ReportOutcome::NotWritten;
    }
}

Task<bool> SupportReportManager::GatherAndSend(SupportReportData userReport) {
    // The wait lets a frame pass before the saves and logs are written, which happens without
    // another wait in between.
    co_await NextFrame();
    // The log comes second, because it tells which saves could not be packed.
    const std::filesystem::path saves = ReportSave::SaveAsSingleFile(*_databaseManager);
    const std::filesystem::path logs = SaveLogsToTemporaryFile();
    const std::filesystem::path picture =
        co_await _config->ScreenshotFileTaker->TakeAndSaveScreenshot(userReport.UserScreenshotPath);
    // The run log goes out with later reports and with a tester's share, so it must not say who wrote this one. The
    // address comes first, because it may contain the name.
    const std::vector<std::string> identity{userReport.UserEmail, userReport.UserName};
    if (!co_await _config->TelegramReporter->SendReportAsync(FormatedReport(userReport), picture, logs, saves,
                                                             identity))
        co_return false;

    // The identity is replaced only now, after the full report has been sent. The description is
    // masked with the copies in `identity`, because the player may have written his name or
    // address there too.
    userReport.UserName = userReport.UserEmail = "(left out)";
    userReport.UserDescription = Masked(userReport.UserDescription, identity);
    Log::Info("Report submitted with description: " + FormatedReport(userReport) + "\nLog file path: " + logs.string() +
              "\nScreenshot path: " + picture.string() + "\nSave file path: " + saves.string());
    co_return true;
}

}  // namespace game
