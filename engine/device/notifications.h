#pragma once
// Messages that the phone shows while the player is elsewhere. A desktop shows none: the schedule outlives the run as on
// a phone, and what is due is logged.
#include <string>
#include <string_view>

#include "engine/base/date_time.h"
#include "engine/base/fields.h"
#include "engine/base/map.h"
#include "engine/tasks/task.h"

namespace engine {

struct Notification {
    std::string title, text;
    std::string smallIcon, largeIcon;  // names of pictures in the app's package
    DateTime fireTime;                 // UTC or local

    static void Describe(Fields<Notification>& fields);
};

struct NotificationChannel {
    std::string id, name, description;
    int importance = 3;  // 0 never seen to 5 urgent; 3 makes a sound
};

// A service that adds itself to the run's container: GetOrRegister<Notifications>().
class Notifications : public Object {
    REFLECTED(Notifications, Object)
public:
    Notifications();

    // Players know notifications by their channels and can switch each off.
    void RegisterChannel(NotificationChannel channel);

    // Nobody asks on a desktop; tests say what the player answers.
    bool isPermitted = true;
    void RequestPermission();

    // Returns an id to cancel it by. Without its channel it can't be sent.
    int Send(const Notification& notification, const std::string& channel);
    void Cancel(int id);

private:
    Task<> LogWhenDue(int id);
    void Save() const;

    Map<std::string, NotificationChannel> _channels;
    Map<int, Notification> _scheduled;
    int _lastId = 0;
};

}  // namespace engine
