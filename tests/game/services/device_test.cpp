/*
 * Drives vibration, device notifications and the picking of a picture through a running
 * application, and reads the outcome from counters, the log and a sprite. The tests share nothing
 * but the fixture. Notifications and Gallery are taken from the application's container, where the
 * game code can meet the same objects.
 */
#include <gmock/gmock.h>

#include "engine/device/gallery.h"
#include "engine/device/notifications.h"
#include "engine/render/texture.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/image.h"
#include "game/core/ids/constants.h"
#include "game/services/device/add_image.h"
#include "game/services/device/haptic.h"
#include "game/services/device/image_picker.h"
#include "game/services/device/notifications_manager.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "tests/game/game_test.h"

namespace game {

using testing::HasSubstr;
using testing::Not;

using DeviceTest = GameTest;

TEST_F(DeviceTest, ASeriesOfHitsIsFeltAsOne) {
    Haptic::Hit();
    Haptic::ActivateHaptic(true);
    // With the time scale at 0 the game stands still, yet hits still get through below, so the
    // pause between two of them can't be measured in scaled time.
    application->clock->SetTimeScale(0);
    for (int i = 0; i < 6; ++i) {
        Haptic::Hit();
        Haptic::HitHead();
        Pass(0.1);
    }
    Haptic::ShootHaptic();
    // The loop spans 0.6 s and makes twelve calls, but only five impacts are counted in all.
    EXPECT_EQ(Haptic::GetCount(Haptic::Impact::Medium), 2);
    EXPECT_EQ(Haptic::GetCount(Haptic::Impact::Soft), 3);
}

TEST_F(DeviceTest, ANotificationOutlivesTheRunUntilItIsDueOrCancelled) {
    application->container->GetOrRegister<Notifications>().RegisterChannel({NotificationsManager::Channel, {}, {}});
    Start<GameManager, DatabaseManager, NotificationsManager>();
    const DateTime now = application->clock->GetUtcNow();
    // Both share one id, so the one due after 3 minutes takes the place of the one due after 1.
    for (const int minutes : {1, 3})
        Get<NotificationsManager>().CreateNotification(NotificationsConstants::LeagueEndNotificationId,
                                                       now + TimeSpan::FromMinutes(minutes));
    Get<NotificationsManager>().CreateNotification(NotificationsConstants::LeagueFinishNotificationId,
                                                   now + TimeSpan::FromMinutes(2));
    KillAndRestart();
    // The manager that cancels is not the one that created it: the id alone has to be enough after
    // the restart.
    Get<NotificationsManager>().CancelNotification(NotificationsConstants::LeagueFinishNotificationId);
    // At 170 s both the replaced (60 s) and the cancelled one (120 s) would have shown up in the
    // log; the one that is left is due at 180 s.
    Pass(170, 1);
    EXPECT_THAT(log, Not(HasSubstr("[Notifications]")));
    Pass(20, 1);
    EXPECT_THAT(log, HasSubstr("[Notifications] The league ends soon: Last chance for a few more cups!\n"));
}

TEST_F(DeviceTest, APickedPictureIsShownInASensibleSize) {
    // The longer side decides: below 1000 gives 1, from 1000 gives 2 and 1500 gives 3, so 10 x
    // 1499 is still 2.
    const std::pair<glm::ivec2, int> ratios[] = {
        {{499, 300}, 1}, {{999, 999}, 1}, {{1000, 800}, 2}, {{10, 1499}, 2}, {{1500, 1500}, 3}};
    for (const auto& [size, ratio] : ratios)
        EXPECT_EQ(TextureCompressionRate::TextureCompressionRatio(size.x, size.y), ratio);

    Texture(1000, 400).WritePng(folder.path / "me.png");
    SceneObject& object = SceneObject::Create("Picture");
    object.ReplaceTransform<RectTransform>();
    const Image& image = object.AddComponent<Image>();
    object.AddComponent<ImagePicker>();
    auto& picker = object.AddComponent<AddImage>();
    application->Frame();
    picker.OnPressShowPicker();
    application->container->GetOrRegister<Gallery>().Drop(folder.path / "me.png");
    ASSERT_TRUE(image.GetSprite());
    // The width becomes 512 and the height keeps the proportion: 400 * 512 / 1000 = 204.8, cut to
    // 204.
    EXPECT_EQ(image.GetSprite()->GetSize(), glm::vec2(512, 204));
}

}  // namespace game
