/*
 * Schedules notifications on the device and remembers, for each notification id, the number that
 * the device returned for it. That map is loaded by Initialize and saved after each change, so a
 * notification from an earlier run can still be cancelled. Initialize needs the config and
 * database that Construct obtains.
 */
#include "game/services/device/notifications_manager.h"

#include "engine/device/notifications.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/services/saves/database_manager.h"

namespace game {

REGISTER(NotificationData)
REGISTER(NotificationsConfig)
REGISTER(NotificationsManager)

void NotificationsConfig::Describe(Fields<NotificationsConfig>& fields) { FIELDS(_notificationsDatabaseKey); }

void NotificationsManager::Construct(Needs needs, Container& container) {
    needs(_notificationsConfig, _databaseManager);
    _device = &container.GetOrRegister<Notifications>();
}

void NotificationsManager::Initialize() {
    // Without a save, the map stays as it is.
    if (const auto saved =
            _databaseManager->Find<Map<int32_t, int32_t>>(_notificationsConfig->NotificationsDatabaseKey()))
        _notifications = *saved;
}

void NotificationsManager::CreateNotification(int32_t notificationId, DateTime fireTime) {
    const NotificationData* data = _notificationsConfig->GetData(notificationId);
    // An unknown id returns before the cancelling, so whatever is scheduled under it remains.
    if (!data) return;
    // Must come before the new entry: if id 7 maps to device number 41, overwriting it would lose
    // 41, and the old notification could no longer be cancelled.
    CancelNotification(notificationId);
    // A missing attribute gives an empty text instead of stopping the notification.
    const auto textOf = [](const StringAttribute* attribute) { return attribute ? attribute->Value() : std::string(); };
    _notifications[notificationId] =
        _device->Send({.title = textOf(data->GetAttribute<StaticsTag, NameAttribute>()),
                       .text = textOf(data->GetAttribute<StaticsTag, DescriptionAttribute>()),
                       .smallIcon = textOf(data->GetAttribute<StaticsTag, PushIconAttribute>()),
                       .largeIcon = "league_icon_large",
                       .fireTime = fireTime},
                      Channel);
    Save();
}

void NotificationsManager::CancelNotification(int32_t notificationId) {
    const int32_t* scheduled = _notifications.Find(notificationId);
    if (!scheduled) return;
    // The pointer leads into the map, so the number is used before Remove drops the entry.
    _device->Cancel(*scheduled);
    _notifications.Remove(notificationId);
    Save();
}

void NotificationsManager::Save() const {
    _databaseManager->ProvideImmediatly(_notificationsConfig->NotificationsDatabaseKey(), _notifications);
}

}  // namespace game
