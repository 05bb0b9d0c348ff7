#pragma once
// The real menu of a player who has unlocked the wall. His wall is the starter wall: columns 2 and 4 and the bottom of
// column 5. The slots (1, 0) and (5, 1) are open for building.
#include "engine/base/format.h"
#include "engine/scene/scenes.h"
#include "game/screens/wall/preview/wall_preview.h"
#include "game/screens/wall/wall_popup_view.h"
#include "game/screens/wall/wall_screen_view.h"
#include "game/wall_meta/wall_feature.h"
#include "game/wall_meta/wall_manager.h"
#include "tests/game/screens/shop/shop_test.h"

namespace game {

struct WallScreenTest : ShopTest {
    WallScreenTest() {
        Give(Constants::BricksCurrencyId, 100);
        while (!wall().IsUnlocked()) {
            wall().BeginMatch();
            wall().OnMatchFinished();
        }
    }

    WallManager& wall() { return Get<WallManager>(); }
    static WallScreenView& view() { return *WallScreenView::Current(); }
    static WallPreview& preview() { return view().Preview(); }

    void OpenWall() { Play("tap ButtonsPanel/Wall\n wait-shown WallPreview\n wait 0.7"); }
    static SceneObject* Find(std::string_view path) { return Scenes::Current().FindObject(path); }
    static Rect PixelsOf(std::string_view path) {
        const auto& rect = *Cast<RectTransform>(&Find(path)->GetTransform());
        return {rect.LocalToScreen(rect.GetRect().min), rect.LocalToScreen(rect.GetRect().max)};
    }
};

}  // namespace game
