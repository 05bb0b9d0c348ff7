#pragma once
// The widgets that lie over one slot of the wall: a button with an outline, a tag with the cost and the level, and a
// badge for the slot's job. They follow the slot's front face in the picture of the preview.
//
// A `picture` is the size of that picture in units of the board.
#include <functional>

#include "engine/tween/tween.h"
#include "engine/ui/controls.h"
#include "engine/ui/groups.h"
#include "engine/ui/label.h"
#include "game/screens/wall/kit/wall_ui_kit.h"
#include "game/screens/wall/kit/wall_widgets.h"

namespace game {

class WallManager;
class WallPreview;
class WallUiAssets;

class WallSlot {
public:
    static constexpr float LargestScale = 1.25f;  // of the tag, the badge and the plus sign

    WallSlot(SceneObject& layer, int column, int row, WallManager& wallManager, WallUiAssets& assets,
             std::function<void()> tap);

    // The tag of a slot on which the player builds for free has no cost.
    void Refresh(bool isSelected, bool isFree);
    void UpdateTimer();
    void Animate();  // in each frame
    // The outline swells and glows when the slot's job is finished.
    void StartCompletion();
    void EndCompletion();

    // Returns the largest scale at which a full tag fits on the slot. It is infinite when there is no tag to fit.
    float GetTagScale(const WallPreview& preview, vec2 picture) const;
    // Puts the widgets where the preview shows the slot. `pixelFactor` is the number of screen pixels in one unit of the
    // board.
    void Anchor(const WallPreview& preview, vec2 picture, float commonTagScale, float pixelFactor);

    bool IsAt(int column, int row) const { return C == column && R == row; }

    int C = 0, R = 0;  // column and row; row 0 is the bottom one
    Ref<PushButton> Button;
    // The tag holds the cost and the level. The badge shows a job: its timer, or that it can be claimed.
    Ref<RectTransform> Tag, Cost, Badge, Lock, Selection, Level;
    Ref<WallSlotOutline> Outline;
    Ref<RectTransform> SoftIcon, BrickIcon, BrickPill, SoftPill, Arrow, Timer, TimerFillMask, ClaimTag;
    Ref<Label> SoftPrice, LevelText, Plus, Price, Time;

    Tween HighlightTween;  // fades the outline in when the slot is selected
    Ref<AlphaGroup> SelectionFade;
    Color RestOutlineColor;  // The outline returns to these two after a completion pulse.
    bool RestOutlineVisible = false;
    double CompletionStart = -1;  // unscaled time at which the pulse began; -1 without one
    bool Selected = false;        // at the last refresh
    bool Attention = false;       // It has a job, or the player may build here.

    Ref<AlphaGroup> TagFade, BadgeFade;
    float TagAlpha = 0, BadgeAlpha = 0;  // what the two groups move towards

    // The sizes of the tag before it is scaled. The reference size is that of a full tag with three-digit prices.
    float TagHeight = 0, CostWidth = 0, CostHeight = 0, LevelWidth = 0, LevelHeight = 0;
    float NumberCapHeight = 0, LevelCapHeight = 0, RefWidth = 0, RefHeight = 0;
    bool HasCost = false, HasLevel = false, HasCoins = false, EmptyBuildable = false, CanUpgrade = false;
    int CachedState = -1, CachedBricks = -1, CachedSoft = -1;  // what the labels show

    Rect Viewport;  // the slot's front face in the preview's picture

private:
    using Box = WallUiKit::Box;

    static void Show(const Ref<RectTransform>& part, bool isShown) { part->GetObject().SetActive(isShown); }
    static bool IsShown(const Ref<RectTransform>& part) { return part->GetObject().IsActiveSelf(); }

    void BuildTag();
    void BuildBadge();
    void RefreshOutline(bool isSelected, bool isBright);
    void RefreshTag(int level, bool isLocked, bool hasJob, bool isFree);
    void AdvanceCompletion();
    void LayoutCard();
    void FitCardText(Label& label, float fontSize) const;
    void LayoutSlotTag(const Box& face, float commonTagScale, float pixelFactor);
    void PlaceTag(const Box& face, float scale, float levelRoom);
    void PlacePlus(const Box& face, float tagScale);
    void AnchorOverlay(RectTransform& overlay, vec2 box, vec2 center, vec2 picture) const;

    WallManager& _wallManager;
    Ref<WallUiAssets> _assets;
};

}  // namespace game
