#include "engine/base/register.h"
#include "game/devtools/cheats/cheat_kinds.h"
#include "game/devtools/report/support_report_config.h"
#include "game/devtools/report/support_report_manager.h"

namespace game {

namespace {

// A tester posts the run logs and the saves into the developers' chat with one tap, through a bot of its own.
class CheatShareSaveLogTelegram : public OneShotCheat {
    REFLECTED(CheatShareSaveLogTelegram, OneShotCheat)
    static void Describe(Fields<CheatShareSaveLogTelegram>& fields) { FIELDS(_bot); }
    void Construct(Needs needs) { needs(_reportManager, _databaseManager); }

    void Use() override {
        if (!ChatBot::HasAddress()) return Log::Warning("Nothing is shared, because the chat service has no address.");
        const std::filesystem::path logs = _reportManager->SaveLogsToTemporaryFile();
        _bot->SendDocumentsAsync({logs, ReportSave::SaveAsSingleFile(*_databaseManager)}).Forget();
    }

    std::shared_ptr<ChatBot> _bot = Make<ChatBot>();
    SupportReportManager* _reportManager = nullptr;
    DatabaseManager* _databaseManager = nullptr;
};
REGISTER(CheatShareSaveLogTelegram)

}  // namespace

}  // namespace game
