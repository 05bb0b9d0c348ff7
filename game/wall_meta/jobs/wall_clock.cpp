/*
 * Derives a steady date from the device's clock, a monotonic clock and the answers of a server.
 * Each Tick compares how far both clocks have moved and puts a jump of the device into
 * _correction, then lets Poll retry a request that is due. An answer replaces the correction and
 * becomes the anchor from which ServerNowTicks counts on. Nothing is asked until Sync has been
 * called once, because Poll and OnFocus both depend on _requested.
 */
#include "game/wall_meta/jobs/wall_clock.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "game/services/time/safe_time_service.h"

namespace game {

static constexpr double SyncTimeoutSeconds = 5;

REGISTER(WallClock)

WallClock::WallClock(CancelToken token, std::function<DateTime()> device, std::function<double()> monoSeconds,
                     bool networked)
    : _service(Make<SafeTimeService>()),
      _token(std::move(token)),
      _device(device ? std::move(device) : [] { return Clock::Current().GetUtcNow(); }),
      _monoSeconds(monoSeconds ? std::move(monoSeconds) : [] { return Clock::Current().GetRealTime(); }),
      _networked(networked),
      _lastDevice(_device()),
      _lastMono(_monoSeconds()) {
    // The handler holds this object, so the subscription must not outlive it. Dispose drops it.
    if (_networked) _onFocus = Application::Current().OnFocus.Subscribe([this](bool isFocused) { OnFocus(isFocused); });
}

DateTime WallClock::UtcNow() {
    Tick();
    // If the device is set back by 5 s, which is within the tolerance, the result stands still
    // until the corrected date has caught up.
    _maxSeenTicks = std::max(_maxSeenTicks, _device().GetTicks() + _correction.GetTicks());
    return DateTime(_maxSeenTicks, DateTime::Kind::Utc);
}

int64_t WallClock::ServerNowTicks() const {
    return _serverAnchorTicks + TimeSpan::FromSeconds(std::max(0.0, MonoSeconds() - _serverAnchorMono)).GetTicks();
}

void WallClock::Tick() {
    const DateTime device = _device();
    const double mono = MonoSeconds();
    // While the player was away the device's clock may have run on although the monotonic one stood still.
    if (!_resumedSinceTick) {
        // If the device moves by 3601 s while 1 s passes on the monotonic clock, the drift is 3600
        // s and the correction falls by as much. The date then advances by 1 s.
        const double drift = (device - _lastDevice).GetTotalSeconds() - (mono - _lastMono);
        if (std::abs(drift) > JumpToleranceSeconds) _correction -= TimeSpan::FromSeconds(drift);
    }
    _lastDevice = device;
    _lastMono = mono;
    _resumedSinceTick = false;
    Poll();
}

void WallClock::Poll() {
    if (_requested && !_anchored && !_syncing && MonoSeconds() >= _nextRetry) Sync();
}

void WallClock::Sync() {
    if (_syncing) return;
    _requested = true;
    ++_syncAttempts;
    // The next try is set before the request starts, so a failed one is not repeated at once.
    // Without a network the attempt is still counted.
    _nextRetry = MonoSeconds() + RetrySeconds;
    if (!_networked) return;
    _syncing = true;
    SyncAsync().Forget();
}

Task<> WallClock::SyncAsync() {
    bool isAnswered = false;
    {
        // The inner block ends before the anchor is taken, so _syncing is already false when the
        // handlers of ServerAnchored run.
        const ScopeGuard attemptEnds([this] { _syncing = false; });  // A failure must not prevent all later attempts.
        isAnswered = co_await _service->TrySyncWithServer(_token, TimeSpan::FromSeconds(SyncTimeoutSeconds));
    }
    if (isAnswered && !_token.IsCancelled()) OnServerAnchor(_service->UtcNow());
}

void WallClock::OnServerAnchor(DateTime serverUtc) {
    _anchored = true;
    _serverAnchorTicks = serverUtc.GetTicks();
    _serverAnchorMono = MonoSeconds();
    _correction = serverUtc - _device();
    // Without this reset, a date that had run ahead of the server would hold UtcNow at its old
    // maximum.
    _maxSeenTicks = 0;
    _lastDevice = _device();
    _lastMono = MonoSeconds();
    _resumedSinceTick = false;
    ServerAnchored.Raise(serverUtc);
}

void WallClock::OnFocus(bool isFocused) {
    if (!isFocused) return;
    // The old anchor no longer counts, as the monotonic clock may have stood still in the
    // meantime. This also lets Poll retry if the new request fails.
    _anchored = false;
    _resumedSinceTick = true;
    if (_requested) Sync();
}

}  // namespace game
