#pragma once
// The fonts and sprites from which the wall screen builds its widgets.
#include <memory>

#include "engine/base/map.h"
#include "engine/content/asset.h"
#include "engine/render/texture.h"
#include "engine/ui/sprite.h"
#include "engine/ui/text_style.h"
#include "game/names.h"

namespace game {

class WallUiAssets : public Asset {
    REFLECTED(WallUiAssets, Asset)
    static void Describe(Fields<WallUiAssets>& fields);

public:
    static constexpr std::string_view AddressableKey = "screens/wall/assets";
    static constexpr std::string_view FloorGridShader = "Wall/FloorGrid";
    static constexpr std::string_view FloorGridResource = "materials/WallFloorGrid";

    // Reads the asset inside the call unless it is there already. The result is none when it can't be read.
    static WallUiAssets* Instance();
    // Begins to read the asset, a little each frame.
    static void PrewarmAsync();
    // Both forget the asset, so that the next user asks for it again. Reload also lets the content free it.
    static void Reload();
    static void ResetStatics();

    Sprite* PopupArt(std::string_view name) const;  // none when the list lacks it
    Sprite* PopupDialog() const { return PopupArt("wall_popup_dialog"); }
    Sprite* TagPill() const { return PopupArt("wall_tag_pill"); }
    Sprite* TimerPill2() const { return PopupArt("wall_timer_pill"); }
    Sprite* FillPill() const { return PopupArt("wall_fill_pill"); }
    Sprite* UpgradeArrow() const { return PopupArt("wall_upgrade_arrow"); }

    // These two are drawn at their first use and live as long as the asset.
    Sprite& PurpleRvButton();
    Sprite& PlacementTile();

    Ref<TextStyle> Font, FontOutline, FontOutlineThin;
    Ref<Sprite> Background, Panel, Header, InfoPill, GreenButton, SoftIcon, TimerIcon, Attention, LockIcon, Slot, Popup,
        Brick, Reward;
    Ref<Texture> Atlas;  // of the wall's blocks
    Map<std::string, Ref<Sprite>> PopupSprites;

private:
    std::unique_ptr<Sprite> _purpleRv, _placementTile;  // Each owns its texture.
};

}  // namespace game
