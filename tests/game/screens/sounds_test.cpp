#include <algorithm>

#include "engine/audio/audio_source.h"
#include "engine/scene/scene_object.h"
#include "game/presentation/audio/audio_manager.h"
#include "tests/game/screens/menu_test.h"

namespace game {
namespace {

int CountPlayingSounds() {
    const SceneObject& manager = Legacy::AudioManager::Instance()->GetObject();
    return int(std::ranges::count_if(manager.GetComponentsInChildren<AudioSource>(), &AudioSource::IsPlaying));
}

// These have no ordinary button: one leaves with its screen before the click, and the other is made in code.
TEST_F(MenuTest, HearsPressesOnTheArenasPowerAndOnTheWall) {
    for (const char* name : {R"("Home/Safe/Arena/Get stronger")", "WallSlot_1_0"}) {
        Play("open MainMenuScreen");
        if (std::string_view(name).starts_with("Wall")) Play("open WallScreen");
        Pass(2);
        const int before = CountPlayingSounds();
        Play(std::string("tap ") + name);
        EXPECT_GT(CountPlayingSounds(), before) << name;
    }
}

}  // namespace
}  // namespace game
