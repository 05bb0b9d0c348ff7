#pragma once
// Calls the player back for what happens in his league, by the entries of content/configs/notifications.json.
#include "engine/base/date_time.h"
#include "engine/scene/container.h"
#include "game/core/ids/base_config_with_ids.h"

namespace engine {
class Notifications;
}

namespace game {

class DatabaseManager;

// StaticsTag: NameAttribute, DescriptionAttribute and PushIconAttribute are its title, text and small icon.
class NotificationData : public AttributableScriptableData {
    REFLECTED(NotificationData, AttributableScriptableData)
};

class NotificationsConfig : public BaseConfigWithIds<NotificationData> {
    REFLECTED(NotificationsConfig, BaseConfigWithIds<NotificationData>)
    static void Describe(Fields<NotificationsConfig>& fields);

public:
    const std::string& NotificationsDatabaseKey() const { return _notificationsDatabaseKey; }

private:
    std::string _notificationsDatabaseKey;
};

class NotificationsManager : public Object, public IInitializable {
    REFLECTED(NotificationsManager, Object, IInitializable)
public:
    static constexpr const char* Channel = "league_channel";  // of the device

    void Initialize() override;
    // The notification replaces the one that waits for the same entry. An unknown id does nothing.
    void CreateNotification(int32_t notificationId, DateTime fireTime);
    void CancelNotification(int32_t notificationId);

private:
    void Construct(Needs needs, Container& container);
    void Save() const;

    NotificationsConfig* _notificationsConfig = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    Notifications* _device = nullptr;
    Map<int32_t, int32_t> _notifications;  // by entry: the device's id
};

}  // namespace game
