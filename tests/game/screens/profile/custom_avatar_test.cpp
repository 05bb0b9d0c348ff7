/*
 * Puts picked pictures through choosing, cropping, saving and showing. A test writes a PNG into
 * its folder, taps Choose and drops the file into the Gallery, then measures the sprites that the
 * views in an instantiated sample show and reads the saved avatar.png. Pictures that are refused
 * or cancelled must change neither of them. The sample does not come with the menu, so it has to
 * be made again after a restart.
 */
#include <gmock/gmock.h>

#include "engine/base/files.h"
#include "engine/device/gallery.h"
#include "engine/render/texture.h"
#include "game/screens/profile/avatar_views.h"
#include "game/screens/profile/avatars_manager.h"
#include "tests/game/screens/menu_test.h"

namespace game {

using testing::HasSubstr;

struct CustomAvatarTest : MenuTest {
    CustomAvatarTest() { ShowSample(); }

    void ShowSample() {
        sample = &SceneObject::Instantiate(Content::Load<SceneObject>("samples/custom_avatar"),
                                           &ui().GetUiContainer(UiLayers::Popups)->GetObject());
    }
    // The picture is transparent but for the lower left pixel of its centred square.
    std::filesystem::path Picture(int width, int height) {
        Texture picture(width, height);
        const int side = std::min(width, height);
        // A picture of 40 by 90 gets its red pixel at (0, 25), one of 100 by 60 at (20, 0). After
        // a correct crop it is pixel (0, 0) of the saved file.
        picture.SetPixel((width - side) / 2, (height - side) / 2, {255, 0, 0, 255});
        picture.WritePng(folder.path / "me.png");
        return folder.path / "me.png";
    }
    void Pick(const std::filesystem::path& file) {
        // The wait outlasts the pause after a tap on Choose, in which another tap opens nothing.
        // Without it, two picks in a row would fail.
        Play("wait 1.1\n tap Choose");
        Get<Gallery>().Drop(file);
    }
    void ExpectEachViewToShow(int side) {
        Pass(0.1);
        for (const AvatarView* view : sample->GetComponentsInChildren<AvatarView>()) {
            const Sprite* shown = view->GetObject().FindBelow("Avatar")->GetComponent<Image>()->GetSprite();
            ASSERT_TRUE(shown);
            EXPECT_EQ(shown->GetSize(), glm::vec2(side));
        }
    }

    static constexpr int BuiltInSide = 192;
    const std::filesystem::path saved = folder.path / "avatar.png";
    Ref<SceneObject> sample;
};

TEST_F(CustomAvatarTest, TheCentredSquareIsShownSavedAndLoadedAgain) {
    ExpectEachViewToShow(BuiltInSide);
    Pick(Picture(40, 90));
    ExpectEachViewToShow(40);
    Pick(Picture(100, 60));
    ExpectEachViewToShow(60);
    EXPECT_EQ(Texture::FromFile(saved)->GetPixel(0, 0).r, 255);

    Restart();
    WaitForMenu();
    ShowSample();
    ExpectEachViewToShow(60);
}

TEST_F(CustomAvatarTest, TheOldAvatarStaysUnlessANewOneIsCropped) {
    Pick(Picture(40, 40));
    Pass(0.1);
    const std::string before = ReadFile(saved);
    int changes = 0;
    // Counting starts after the first picture has been taken, so a change announced by a later
    // attempt makes the final count differ from 0.
    const Subscription onChanged = Get<AvatarsManager>().OnImageChanged.Subscribe([&] { ++changes; });

    Pick(Picture(64, 64));
    Get<ImageCropper>().Cancel();

    const std::string png = ReadFile(Picture(64, 64));
    const auto withSize = [&](std::string_view widthAndHeight) {
        // A PNG keeps its width and height in the eight bytes from offset 16, high byte first. 00
        // 00 30 00 is 12288, so the first forged header claims 12288 by 12288, about 151 million
        // pixels, in a tiny file.
        return std::string(png).replace(16, 8, widthAndHeight);
    };
    using namespace std::string_view_literals;
    const std::pair<std::string, const char*> refused[] = {{"", ""},
                                                           {"no picture", ""},
                                                           {png.substr(0, 60), ""},
                                                           {withSize("\0\0\x30\0\0\0\x30\0"sv), "too many pixels"},
                                                           {withSize("\x7F\0\0\0\0\0\0\1"sv), ""},
                                                           {png + std::string(33 << 20, ' '), "too large"}};
    for (const auto& [content, reason] : refused) {
        // Otherwise the refusal of the file before would satisfy the check for this one.
        log.clear();
        ReplaceFile(folder.path / "bad.png", content);
        Pick(folder.path / "bad.png");
        EXPECT_THAT(log, testing::AllOf(HasSubstr("A picture is refused"), HasSubstr(reason)));
    }
    Pick(folder.path);

    Get<AvatarsManager>().AvatarEnabled = false;
    Pick(Picture(64, 64));
    EXPECT_FALSE(Get<ImageCropper>().IsOpen());

    // Switching the sample off and on enables the views again, and they must still come up with
    // the avatar of 40 from the first pick.
    sample->SetActive(false);
    sample->SetActive(true);
    ExpectEachViewToShow(40);
    EXPECT_EQ(ReadFile(saved), before);
    EXPECT_EQ(changes, 0);
}

// Unlike in Pick, no wait stands before the second tap, so it falls within the pause.
TEST_F(CustomAvatarTest, ASecondTapWithinThePauseOpensNothing) {
    Play(R"(
        tap Choose
        expect "Drop zone"
        drop-file missing.png
        tap Choose
        expect-not "Drop zone"
    )");
}

}  // namespace game
