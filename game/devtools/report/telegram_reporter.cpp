/*
 * Posts a report's text and files through the bot interface of Telegram and hands the text to a
 * second service. SendReportAsync sends the text first, because the second service is told the id
 * of that message, and then the files as one group. ChatBot builds both requests from a form that
 * begins with the chat, and Post adds the address, the token and the method. The token, the chat
 * and the second service's address and secret are looked up in the local settings under the names
 * held in the fields. Error texts are masked before they are logged.
 */
#include "game/devtools/report/telegram_reporter.h"

#include "engine/base/files.h"
#include "engine/base/format.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/strings.h"
#include "engine/device/local_settings.h"
#include "game/devtools/report/masking.h"
#include "game/services/addresses.h"

namespace game {

namespace {

// A package's relay adds the token and the chat itself. A developer's own address is used in its place.
std::string GetServiceAddress() {
    const std::string own = LocalSettings::Get("chatServiceAddress");
    return own.empty() ? Addresses::Get().supportRelay : own;
}

// A status from 1 to 399 passes, so 200 and 302 do, while 0 and 400 don't.
bool IsAccepted(const HttpAnswer& answer) { return answer.status > 0 && answer.status < 400; }

// Takes the id from an answer like {"result":{"message_id":57}}, which gives 57. A missing entry
// or unreadable text gives 0, and the caller still counts the message as sent.
int64_t ReadMessageId(const std::string& body) {
    try {
        const Json answer = ParseJson(body);
        const Json* result = answer.GetMap().Find("result");
        const Json* id = result ? result->Find("message_id") : nullptr;
        return id ? id->GetInteger() : 0;
    } catch (const FormatError&) {
        Log::Warning("Failed to parse Telegram sendMessage response for message_id");
        return 0;
    }
}

}  // namespace

REGISTER(ChatBot)
void ChatBot::Describe(Fields<ChatBot>& fields) { FIELDS(botToken, chatId, _textTimeoutSeconds, _filesTimeoutSeconds); }

bool ChatBot::HasAddress() { return !GetServiceAddress().empty(); }

HttpForm ChatBot::BeginForm() const {
    HttpForm form;
    form.AddField("chat_id", LocalSettings::Get(chatId));
    return form;
}

// `method` brings its own slash, as in "/sendMessage", since it follows the token directly.
Task<HttpAnswer> ChatBot::Post(HttpForm form, std::string method, double timeout) {
    if (!HasAddress()) co_return HttpAnswer();
    const std::string address = GetServiceAddress() + "/bot" + LocalSettings::Get(botToken) + method;
    co_return co_await Http::Send(form.ToRequest(address, timeout));
}

Task<TelegramSendResult> ChatBot::SendTextOnlyAsync(std::string text) {
    HttpForm form = BeginForm();
    form.AddField("text", std::move(text));
    const HttpAnswer answer = co_await Post(std::move(form), "/sendMessage", _textTimeoutSeconds);
    if (!IsAccepted(answer)) co_return TelegramSendResult();
    co_return TelegramSendResult{true, ReadMessageId(answer.body)};
}

Task<bool> ChatBot::SendDocumentsAsync(std::vector<std::filesystem::path> files) {
    HttpForm form = BeginForm();
    std::vector<std::string> media;
    for (const std::filesystem::path& file : files) {
        if (!std::filesystem::is_regular_file(file)) continue;
        const std::string part = Format("file{0}", media.size());
        form.AddFile(part, ReadFile(file), file.filename().string());
        media.push_back(R"({"type":"document","media":"attach://)" + part + "\"}");
    }
    if (media.empty()) co_return true;
    form.AddField("media", "[" + Join(media, ",") + "]");

    const HttpAnswer answer = co_await Post(std::move(form), "/sendMediaGroup", _filesTimeoutSeconds);
    if (IsAccepted(answer)) co_return true;
    // The transport's own error text would name the address. An error page may repeat it too, with the colon between
    // the bot's number and its key escaped.
    const std::string token = LocalSettings::Get(botToken), key = token.substr(token.rfind(':') + 1);
    Log::Error(answer.body.empty() ? Format("The chat service didn't take the files (status {0}).", answer.status)
                                   : Masked(answer.body, {token, key}));
    co_return false;
}

REGISTER(TelegramReporter)
void TelegramReporter::Describe(Fields<TelegramReporter>& fields) { FIELDS(aiWorkerUrl, aiWorkerSecret); }

Task<bool> TelegramReporter::SendReportAsync(std::string comment, std::filesystem::path screenshotPath,
                                             std::filesystem::path logsPath, std::filesystem::path savesPath,
                                             std::vector<std::string> privateTexts) {
    // It starts as a success, so that a report without a comment is judged by its files alone.
    TelegramSendResult text{.Success = true};
    if (!comment.empty()) {
        text = co_await SendTextOnlyAsync(comment);
        // This request isn't awaited, so its outcome doesn't touch the report's result. It is made
        // even if the text was refused, and the message id is then 0. The coroutine takes its
        // strings by value, because it may outlive this call.
        SendToAIWorkerAsync(comment, text.MessageId, std::move(privateTexts)).Forget();
    }
    // The files come first in the condition, so they are sent even when the text failed.
    co_return co_await SendDocumentsAsync({screenshotPath, logsPath, savesPath}) && text.Success;
}

Task<> TelegramReporter::SendToAIWorkerAsync(std::string reportText, int64_t reportMessageId,
                                             std::vector<std::string> privateTexts) {
    const std::string address = LocalSettings::Get(aiWorkerUrl), secret = LocalSettings::Get(aiWorkerSecret);
    // The service is optional: without its address or its secret in the settings nothing is sent.
    if (address.empty() || secret.empty()) co_return;
    const Json payload = Json::Map{{"text", reportText}, {"report_message_id", reportMessageId}};
    // With redirects off, the secret header and the report's text go to the configured address
    // alone.
    const HttpAnswer answer =
        co_await Http::Send({.address = address,
                             .method = "POST",
                             .headers = {{"Content-Type", "application/json"}, {"X-Ingest-Secret", secret}},
                             .body = ToText(payload),
                             .timeout = _textTimeoutSeconds,
                             .followsRedirects = false});
    if (IsAccepted(answer)) co_return;
    // A refusal may quote the headers and the text that it refuses.
    Log::Info("AI worker request failed: " + Masked(Masked(answer.body, {secret}), privateTexts));
}

}  // namespace game
