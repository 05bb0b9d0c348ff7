/*
 * Gets the time from the date of a web server's answer. SafeTimeService asks when it is synced and
 * keeps only the difference to the device's clock, while OnlineThenLocalTimeProvider asks on each
 * call and falls back to the device.
 */
#include "game/services/time/safe_time_service.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/net/http.h"
#include "game/services/addresses.h"

namespace game {

REGISTER(SafeTimeService)
REGISTER(OnlineThenLocalTimeProvider)

static Task<std::optional<DateTime>> AskServer(CancelToken token, TimeSpan timeout) {
    const std::string address = Addresses::Get().timeServer;
    // Without an address the device's time counts as the answer, so a sync succeeds and
    // HasServerTime becomes true.
    if (address.empty()) co_return Clock::Current().GetUtcNow();
    try {
        const HttpAnswer answer = co_await Http::Send(
            {.address = address, .method = "HEAD", .timeout = timeout.GetTotalSeconds()}, std::move(token));
        co_return answer.IsOk() ? answer.GetDate() : std::nullopt;
    } catch (...) {  // A cancellation counts as no answer too.
        co_return std::nullopt;
    }
}

Task<bool> SafeTimeService::TrySyncWithServer(CancelToken token, TimeSpan timeout) {
    const std::optional<DateTime> serverTime = co_await AskServer(std::move(token), timeout);
    // A failed sync keeps the offset of an earlier one.
    if (!serverTime) co_return false;
    // If the server says 12:00 and the device 12:05, the offset is -5 minutes, and at 12:15 on the
    // device UtcNow gives 12:10.
    _offsetToServerUtc = *serverTime - Clock::Current().GetUtcNow();
    _hasServerTime = true;
    co_return true;
}

DateTime SafeTimeService::UtcNow() const { return Clock::Current().GetUtcNow() + _offsetToServerUtc; }

Task<DateTime> OnlineThenLocalTimeProvider::GetUtcNow(CancelToken token) {
    const std::optional<DateTime> serverTime = co_await AskServer(std::move(token), _onlineTimeout);
    co_return serverTime.value_or(Clock::Current().GetUtcNow());
}

}  // namespace game
