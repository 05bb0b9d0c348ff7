#pragma once
// The manager sends a player's report to the developers, with all that they need to understand it: his device, his
// purchases and progress, the logs of this run and the one before, his saves and a picture. For that it keeps the run
// log from the start of the game on.
#include <filesystem>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/scene/container.h"
#include "engine/tasks/task.h"
#include "game/services/support_report.h"

namespace game {

class DatabaseManager;
class GameManager;
class SupportReportConfig;

class SupportReportManager : public Object, public ISupportReport, public IInitializable, public IDisposable {
    REFLECTED(SupportReportManager, Object, ISupportReport, IInitializable, IDisposable)
public:
    static constexpr std::string_view RealMoneyPurchaseIdsDatabaseKey = "SupportReport.RealMoneyPurchaseIds";

    void Initialize() override;
    void Dispose() override;
    SupportReportConfig& Config() const { return *_config; }

    Task<ReportOutcome> SubmitReport(SupportReportData userReport) override;
    void RecordRealMoneyPurchase(const std::string& productId, int32_t softCurrencyBefore, int32_t softCurrencyAfter,
                                 int32_t hardCurrencyBefore, int32_t hardCurrencyAfter, bool isRewardGranted,
                                 bool isRestored) override;

    std::filesystem::path SaveLogsToTemporaryFile();
    std::string FormatedReport(const SupportReportData& report);
    std::string GetRealMoneyPurchaseIdsSummary();

private:
    void Construct(Needs needs) { needs(_container, _config, _databaseManager, _gameManager); }
    void Record(std::string_view category, std::string_view message, bool persists = false);
    void ListenToTheApplication();
    Task<> PersistLogsPeriodically(CancelToken token);
    void EnsureRealMoneyPurchaseIdsLoaded();
    Task<bool> GatherAndSend(SupportReportData userReport);

    Container* _container = nullptr;
    SupportReportConfig* _config = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    GameManager* _gameManager = nullptr;

    Subscriptions _subscriptions;
    CancelSource _persistenceCancellation;
    std::vector<std::string> _realMoneyPurchaseIds;  // The oldest comes first.
    bool _purchaseIdsLoaded = false;
    bool _isSending = false;
};

}  // namespace game
