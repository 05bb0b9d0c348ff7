#pragma once
// The parts of a support report, set up in content/configs/support_report.json.
#include <filesystem>
#include <memory>

#include "engine/content/asset.h"
#include "game/devtools/report/project_specific_report_data.h"
#include "game/devtools/report/session_log_collector.h"
#include "game/devtools/report/telegram_reporter.h"

namespace game {

struct ReportSave {
    // Writes all saves into "ReportSave.txt", which the cheat menu can load, and returns its path. A failure is logged
    // and returns an empty path, because the file of an earlier report is still there.
    static std::filesystem::path SaveAsSingleFile(DatabaseManager& saves);
};

class ScreenshotFileTaker : public Object {
    REFLECTED(ScreenshotFileTaker, Object)
    static void Describe(Fields<ScreenshotFileTaker>& fields);

public:
    // Returns the path of the report's picture, which is empty when there is none.
    Task<std::filesystem::path> TakeAndSaveScreenshot(std::filesystem::path userFilePath);

private:
    bool _useUserScreenshotInstead = false;  // The picture is the one that the player has attached.
};

class SupportReportConfig : public Asset {
    REFLECTED(SupportReportConfig, Asset)
    static void Describe(Fields<SupportReportConfig>& fields);

public:
    std::shared_ptr<SessionLogCollector> LogCollector = Make<SessionLogCollector>();
    std::shared_ptr<game::ScreenshotFileTaker> ScreenshotFileTaker = Make<game::ScreenshotFileTaker>();
    std::shared_ptr<game::TelegramReporter> TelegramReporter = Make<game::TelegramReporter>();
    std::shared_ptr<ProjectSpecificReportData> ProjectSpecific = Make<ProjectSpecificReportData>();
};

}  // namespace game
