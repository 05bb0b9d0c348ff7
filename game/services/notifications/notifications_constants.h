#pragma once
#include <cstdint>

namespace game::NotificationsConstants {

// Entries of the notifications config.
inline constexpr int32_t LeagueEndNotificationId = 156235825;
inline constexpr int32_t LeagueLosePosNotificationId = 936054546;
inline constexpr int32_t LeagueFinishNotificationId = 570506934;

// The device's channel that all of them go to.
inline constexpr const char* LeagueChannel = "league_channel";

}  // namespace game::NotificationsConstants
