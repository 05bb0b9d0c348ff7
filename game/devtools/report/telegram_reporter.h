#pragma once
// Reports reach the developers' chat through the chat service's interface for bots. Where they
// go is told in docs/support_report.md. The token is part of each address, so no address is ever logged.
#include <filesystem>
#include <string>
#include <vector>

#include "engine/base/type.h"
#include "engine/net/http_form.h"
#include "engine/tasks/task.h"
#include "game/names.h"

namespace game {

struct TelegramSendResult {
    bool Success = false;
    int64_t MessageId = 0;
};

// A bot that posts into one chat.
class ChatBot : public Object {
    REFLECTED(ChatBot, Object)
    static void Describe(Fields<ChatBot>& fields);

public:
    static bool HasAddress();  // Nothing can be sent without the service's address.

    Task<TelegramSendResult> SendTextOnlyAsync(std::string text);
    // Posts those of the files that exist as one group of documents. When there is none it sends nothing and succeeds.
    Task<bool> SendDocumentsAsync(std::vector<std::filesystem::path> files);

protected:
    // The time that a request may take. Files get longer, because a phone may upload slowly.
    float _textTimeoutSeconds = 15;
    float _filesTimeoutSeconds = 60;

private:
    HttpForm BeginForm() const;
    Task<HttpAnswer> Post(HttpForm form, std::string method, double timeout);

    // These are the names of the local settings that hold the two values.
    std::string botToken;
    std::string chatId;
};

// The reporter's bot also hands each report's text to the service that sorts reports.
class TelegramReporter : public ChatBot {
    REFLECTED(TelegramReporter, ChatBot)
    static void Describe(Fields<TelegramReporter>& fields);

public:
    // Returns true when both the text and the files were accepted. Any path may be empty. `privateTexts` are the
    // pieces of the comment that must not be logged.
    Task<bool> SendReportAsync(std::string comment, std::filesystem::path screenshotPath,
                               std::filesystem::path logsPath, std::filesystem::path savesPath,
                               std::vector<std::string> privateTexts);

private:
    Task<> SendToAIWorkerAsync(std::string reportText, int64_t reportMessageId, std::vector<std::string> privateTexts);

    // These are the names of local settings too.
    std::string aiWorkerUrl;
    std::string aiWorkerSecret;
};

}  // namespace game
