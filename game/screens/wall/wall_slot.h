#pragma once
// The widgets that lie over one slot of the wall, and what the view remembers of them.
#include "engine/ui/controls.h"
#include "engine/ui/groups.h"
#include "engine/ui/label.h"
#include "game/screens/wall/kit/wall_widgets.h"
#include "game/screens/wall/wall_screen_view.h"

namespace game {

struct WallScreenView::Slot {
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

    static void Show(const Ref<RectTransform>& part, bool isShown) { part->GetObject().SetActive(isShown); }
    static bool IsShown(const Ref<RectTransform>& part) { return part->GetObject().IsActiveSelf(); }
    bool IsAt(int column, int row) const { return C == column && R == row; }
};

}  // namespace game
