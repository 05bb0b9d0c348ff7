/*
 * Keeps a schedule of notifications that outlives the run: Send and Cancel write it to the
 * settings store as JSON, and the constructor reads it back. For each entry a task waits until it
 * is due, logs it and cancels it. The tasks know their entry only by its id in _scheduled, so
 * removing the entry is enough to end its task without a log.
 */
#include "engine/device/notifications.h"

#include <stdexcept>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/serializer.h"
#include "engine/base/settings_store.h"
#include "engine/tasks/waits.h"

namespace engine {

REGISTER(Notifications)

namespace {
constexpr std::string_view Key = "ScheduledNotifications";
struct Schedule {
    int lastId = 0;
    Map<int, Notification> notifications;
    static void Describe(Fields<Schedule>& fields) { FIELDS(lastId, notifications); }
};
}  // namespace

void Notification::Describe(Fields<Notification>& fields) { FIELDS(title, text, smallIcon, largeIcon, fireTime); }

Notifications::Notifications() {
    const std::string saved = Application::Current().settingsStore->GetText(Key);
    if (saved.empty()) return;
    try {
        auto schedule = FromJson<Schedule>(saved);
        _lastId = schedule.lastId;
        _scheduled = std::move(schedule.notifications);
    } catch (const FormatError&) {
        Log::Exception("scheduled notifications are lost");
    }
    // An entry that is already due may be cancelled inside LogWhenDue, which would change
    // _scheduled under a loop over it. So the ids are gathered first.
    std::vector<int> ids;
    for (const auto& [id, notification] : _scheduled) ids.push_back(id);
    for (const int id : ids) LogWhenDue(id).Forget();
}

void Notifications::RegisterChannel(NotificationChannel channel) { _channels[channel.id] = std::move(channel); }

void Notifications::RequestPermission() { Log::Info("[Notifications] the player is asked to permit them"); }

int Notifications::Send(const Notification& notification, const std::string& channel) {
    if (!_channels.Contains(channel)) throw std::invalid_argument("no notification channel " + channel);
    // Goes on from the saved number: if the last run ended with 7, the next id is 8.
    const int id = ++_lastId;
    _scheduled[id] = notification;
    _scheduled[id].fireTime = notification.fireTime.ToUtc();
    Save();
    LogWhenDue(id).Forget();
    return id;
}

void Notifications::Cancel(int id) {
    if (_scheduled.Remove(id)) Save();
}

Task<> Notifications::LogWhenDue(int id) {
    // A removed entry also ends the wait; otherwise the task of a cancelled notification would
    // wait forever.
    const auto isDue = [this, id] {
        const Notification* waiting = _scheduled.Find(id);
        return !waiting || waiting->fireTime <= Clock::Current().GetUtcNow();
    };
    if (!isDue()) co_await Until(isDue);
    // Looked up again, since the wait may have ended because the entry was cancelled.
    if (const Notification* due = _scheduled.Find(id)) {
        Log::Info("[Notifications] " + due->title + ": " + due->text);
        Cancel(id);
    }
}

void Notifications::Save() const {
    Application::Current().settingsStore->SetText(Key, ToJson(Schedule{_lastId, _scheduled}, {TypeTags::None}));
}

}  // namespace engine
