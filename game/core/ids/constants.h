#pragma once
// Fixed names and ids that code and authored data share. This list and fixed_ids.inc are complete. The id of any other
// entry is the hash of its name, and the feature that needs one in code declares it in its own file:
//
//     constexpr int32_t DailyTaskPointsId = UID::Hash("DailyTaskPoints");
#include "game/core/ids/uid.h"

#define FIXED_ID(name, value) inline constexpr int32_t name = static_cast<int32_t>(value);

namespace game::NotificationsConstants {
#include "game/core/ids/notification_ids.inc"
}  // namespace game::NotificationsConstants

namespace game::Constants {

#include "game/core/ids/fixed_ids.inc"
#undef FIXED_ID

// Ids that follow from their names.
inline constexpr int32_t BaseInventoryId = UID::Hash("Base");
inline constexpr int32_t StarterPackOfferId = UID::Hash("StarterPackOfferId");
inline constexpr int32_t BlackMarketOfferId = UID::Hash("BlackMarketOfferId");
inline constexpr int32_t TutorialTokenId = UID::Hash("TutorialTokenId");
inline constexpr int32_t CupsMultiplierFreeTokenId = UID::Hash("CupsMultiplierFreeTokenId");
inline constexpr int32_t CupsMultiplierGemsTokenId = UID::Hash("Cups Multiplier Gems");
inline constexpr int32_t PickUpBullet = UID::Hash("PickUpBullet");
inline constexpr int32_t HealHP = UID::Hash("HealHP");

// Tutorial sequences.
inline constexpr std::string_view GameTutorialSequenceId = "Game Tutorial";
inline constexpr std::string_view LevelUpTutorialSequenceId = "Level Up Tutorial";
inline constexpr std::string_view UpgradeTutorialSequenceId = "Upgrade Tutorial";
inline constexpr std::string_view MarketTutorialSequenceId = "Market Tutorial";
inline constexpr std::string_view LeaguesTutorialSequenceId = "Leagues Tutorial";
inline constexpr std::string_view WallTutorialSequenceId = "Wall Tutorial";
inline constexpr std::string_view OpenRareCaseTutorialSequenceId = "Open Rare Case Tutorial";
inline constexpr std::string_view DailyTasksTutorialSequenceId = "Daily Tasks Tutorial";

// Scene objects by which others find them.
inline constexpr std::string_view PlayerId = "Player";
inline constexpr std::string_view EnemyId = "Enemy";
inline constexpr std::string_view PlayerPreviewId = "Player preview";
inline constexpr std::string_view QuestContainerId = "Quest Container";
inline constexpr std::string_view MainCameraId = "Main Camera";
inline constexpr std::string_view UICameraId = "UI Camera";
inline constexpr std::string_view JoystickID = "Joystick";  // also its control scheme

inline constexpr std::string_view TemporaryInventoryId = "Temporary";
inline constexpr std::string_view SavesDirectory = "Saves";  // folder of the developers' save snapshots
inline constexpr std::string_view FirstInterstitialTimer = "First Interstitial Timer";

}  // namespace game::Constants
