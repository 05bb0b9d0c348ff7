#pragma once
// The clock gives build jobs three kinds of time: monotonic seconds, which only pass while the game runs; a date that
// ignores jumps of the device's clock; and anchors, the moments at which a server has told the true time.
//
// It asks the server once a minute until that answers, and again whenever the player comes back to the game.
#include <functional>
#include <memory>

#include "engine/base/date_time.h"
#include "engine/base/event.h"
#include "engine/tasks/cancel.h"
#include "engine/tasks/task.h"
#include "game/names.h"

namespace game {

class SafeTimeService;

class WallClock : public Object {
    REFLECTED(WallClock, Object)
public:
    static constexpr double JumpToleranceSeconds = 20;
    static constexpr double RetrySeconds = 60;

    // The token ends a request that is under way. Sources that are left out are those of the application's clock.
    explicit WallClock(CancelToken token, std::function<DateTime()> device = {},
                       std::function<double()> monoSeconds = {}, bool networked = true);
    void Dispose() { _onFocus = {}; }

    Event<DateTime> ServerAnchored;  // The argument is the server's time.

    double MonoSeconds() const { return _monoSeconds(); }
    DateTime UtcNow();  // It never runs backwards between two anchors.
    bool HasServerTime() const { return _anchored; }
    int64_t ServerNowTicks() const;  // The result means something only while HasServerTime is true.

    void Sync();  // Asks the server now, unless a request is under way.
    void Poll();  // Asks again when the last request failed and the next is due.
    void Tick();  // Looks for a jump of the device's clock.
    int SyncAttempts() const { return _syncAttempts; }

    // Takes what a server has answered.
    void OnServerAnchor(DateTime serverUtc);

private:
    Task<> SyncAsync();
    void OnFocus(bool isFocused);

    const std::shared_ptr<SafeTimeService> _service;
    const CancelToken _token;
    const std::function<DateTime()> _device;
    const std::function<double()> _monoSeconds;
    const bool _networked;

    TimeSpan _correction;  // The trusted date is the device's date plus this.
    DateTime _lastDevice;
    double _lastMono = 0;
    bool _resumedSinceTick = false;
    int64_t _maxSeenTicks = 0;

    bool _syncing = false;
    bool _requested = false;
    double _nextRetry = 0;
    int _syncAttempts = 0;

    bool _anchored = false;
    int64_t _serverAnchorTicks = 0;
    double _serverAnchorMono = 0;
    Subscription _onFocus;
};

}  // namespace game
