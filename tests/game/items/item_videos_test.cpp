/*
 * Plays the video of each emoji item on a player taken from a sample screen, then checks how
 * playback ends for a loop, for a missing clip and for a player that is destroyed. The fixture
 * stops the player before each test and counts the endings that it raises. The tests move time on
 * with Pass and compare that count, and the task from WaitForEnd, with what is due by then.
 */
#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/video_player.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/items/item_attributes.h"
#include "game/items/items_config.h"
#include "tests/game/game_test.h"

namespace game {

struct Videos : GameTest {
    SceneObject& screen = SceneObject::Instantiate(Content::Load<SceneObject>("samples/videos"));
    VideoPlayer& player = *screen.GetChildren().front()->GetComponent<VideoPlayer>();
    int endings = 0;
    // Members are set up in the order of their declaration, so this has to stay below player,
    // which it subscribes to, and below the count that its handler raises.
    Subscription ended = player.OnEnded.Subscribe([this] { ++endings; });

    Videos() {
        player.Stop();
        player.loops = false;
    }
    bool IsShown() const { return player.GetObject().GetChildren().back()->IsActive(); }
};

TEST_F(Videos, EveryEmojiPlaysToItsEnd) {
    for (const auto& item : Content::Load<ItemsConfig>("configs/items").Datas()) {
        if (!item->ContainAttribute<StaticsTag, EmojiTypeAttribute>()) continue;
        const Ref<VideoClip> clip = item->GetValue<StaticsTag, VideoAttribute>();
        ASSERT_TRUE(clip) << item->Id().Name();
        endings = 0;
        player.SetClip(clip.Get());
        player.Clear();
        player.Prepare();
        EXPECT_FALSE(IsShown());
        player.Play();
        const Task<> end = player.WaitForEnd();
        // This stops 0.1 seconds before the end, where the picture shows and the task is still
        // open. The 3 seconds below carry a clip of 2 seconds from 1.9 to 4.9, well past its
        // single end.
        Pass(clip->GetLength() - 0.1);
        EXPECT_TRUE(IsShown());
        EXPECT_GT(player.GetFrame(), 0);
        EXPECT_FALSE(end.IsDone());
        Pass(3);
        EXPECT_TRUE(end.IsDone());
        EXPECT_EQ(endings, 1);
        EXPECT_EQ(player.GetObject().GetChildren().size(), 1u);  // the picture of the clip before is gone
    }
    // The count starts again at 0 for each emoji, so this 1 is left by the last of them. If the
    // config held no emoji, the loop would check nothing and the count would still be 0 here.
    EXPECT_EQ(endings, 1);
}

TEST_F(Videos, ALoopEndsEachTimeRound) {
    player.loops = true;
    player.Play();
    // Two and a half lengths pass the end after the first and the second round and stop in the
    // middle of the third, hence two endings and a player that still plays.
    Pass(2.5 * player.GetClip()->GetLength());
    EXPECT_EQ(endings, 2);
    EXPECT_TRUE(player.IsPlaying());
}

TEST_F(Videos, AMissingVideoEndsAtOnce) {
    player.SetClip(nullptr);
    player.Play();
    EXPECT_EQ(endings, 1);
    EXPECT_TRUE(player.WaitForEnd().IsDone());
}

TEST_F(Videos, NobodyWaitsForAPlayerThatIsGone) {
    player.Play();
    // The task is taken while the player still exists. Destroying the screen must complete it, or
    // whoever awaits it would hang, but this does not count as an ending.
    const Task<> end = player.WaitForEnd();
    screen.Destroy();
    Pass(0.1);
    EXPECT_TRUE(end.IsDone());
    EXPECT_EQ(endings, 0);
}

}  // namespace game
