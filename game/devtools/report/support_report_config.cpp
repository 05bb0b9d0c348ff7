/*
 * Produces files for a support report: a bundle of the saves and a screenshot. Both functions
 * return the path of the file, and an empty path when they could not make it. The configuration
 * object at the end only lists the parts that are read from data.
 */
#include "game/devtools/report/support_report_config.h"

#include "engine/application.h"
#include "engine/base/files.h"
#include "engine/base/register.h"
#include "engine/render/graphics.h"
#include "engine/render/texture.h"
#include "engine/tasks/waits.h"
#include "game/services/saves/database_manager.h"

namespace game {

namespace fs = std::filesystem;

fs::path ReportSave::SaveAsSingleFile(DatabaseManager& saves) {
    fs::path path = Application::Current().settings.data / "ReportSave.txt";
    if (!saves.TryWriteBundle(path, DatabaseManager::Refused::IsLeftOut)) return {};
    Log::Info("(ReportSave) successfully created!");
    return path;
}

REGISTER(ScreenshotFileTaker)
void ScreenshotFileTaker::Describe(Fields<ScreenshotFileTaker>& fields) { FIELDS(_useUserScreenshotInstead); }

Task<fs::path> ScreenshotFileTaker::TakeAndSaveScreenshot(fs::path userFilePath) {
    // The user's path is passed on unchanged, even when it is empty, and no picture is taken.
    if (_useUserScreenshotInstead) co_return userFilePath;
    co_await EndOfFrame();
    try {
        const fs::path path = Application::Current().settings.data / "Screenshot.png";
        const std::vector<uint8_t> png = Graphics::Current().TakePicture()->EncodePng();
        // The size is given explicitly because PNG data contains zero bytes, which would end a
        // plain C string early.
        ReplaceFile(path, {reinterpret_cast<const char*>(png.data()), png.size()});
        co_return path;
    } catch (const std::exception&) {
        Log::Exception("while taking the report's screenshot");
        co_return fs::path();  // The picture of an earlier report is not attached.
    }
}

REGISTER(SupportReportConfig)
void SupportReportConfig::Describe(Fields<SupportReportConfig>& fields) {
    FIELDS(LogCollector, ScreenshotFileTaker, TelegramReporter, ProjectSpecific);
}

}  // namespace game
