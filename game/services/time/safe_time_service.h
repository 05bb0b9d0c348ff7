#pragma once
// The time of day that a player can't change by setting the phone's clock: what a web server said once, carried on by
// the device's clock. Each user makes an instance and syncs it at its start:
//
//     const std::shared_ptr<SafeTimeService> _safeTime = Make<SafeTimeService>();
//     co_await _safeTime->TrySyncWithServer({}, TimeSpan::FromSeconds(2));
//
// Until that has succeeded it shows the device's time.
#include "engine/base/date_time.h"
#include "engine/tasks/task.h"
#include "game/names.h"

namespace game {

struct ITimeProvider {
    virtual ~ITimeProvider() = default;
    virtual Task<DateTime> GetUtcNow(CancelToken token) = 0;
};

class SafeTimeService : public Object, public ITimeProvider {
    REFLECTED(SafeTimeService, Object, ITimeProvider)
public:
    // False when no server told the time within the timeout.
    Task<bool> TrySyncWithServer(CancelToken token, TimeSpan timeout);
    bool HasServerTime() const { return _hasServerTime; }

    DateTime UtcNow() const;
    DateTime LocalNow() const { return UtcNow().ToLocal(); }
    Task<DateTime> GetUtcNow(CancelToken) override { co_return UtcNow(); }

private:
    TimeSpan _offsetToServerUtc;
    bool _hasServerTime = false;
};

// Asks the server each time, and the device when that doesn't answer.
class OnlineThenLocalTimeProvider : public Object, public ITimeProvider {
    REFLECTED(OnlineThenLocalTimeProvider, Object, ITimeProvider)
public:
    explicit OnlineThenLocalTimeProvider(TimeSpan onlineTimeout) : _onlineTimeout(onlineTimeout) {}
    Task<DateTime> GetUtcNow(CancelToken token) override;

private:
    const TimeSpan _onlineTimeout;
};

}  // namespace game
