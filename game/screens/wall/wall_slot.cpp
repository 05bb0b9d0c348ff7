/*
 * Builds the button, outline, tag and badge that lie over one slot of the wall, and keeps them in
 * step with the wall manager and the preview. The constructor creates the widgets once with
 * provisional boxes. `Refresh` then reads the slot's state, switches widgets on or off, and has
 * the tag measured in its own unscaled units. `Anchor` turns these sizes into a place and a scale
 * on the slot's face, so it needs a current `Viewport` and the results of the last refresh.
 * `Animate` applies the alphas that `Anchor` chose and moves a running completion pulse on.
 */
#include "game/screens/wall/wall_slot.h"

#include <numbers>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "game/core/localization/localization.h"
#include "game/screens/wall/kit/wall_ui_assets.h"
#include "game/screens/wall/preview/wall_preview.h"
#include "game/screens/wall/wall_screen_view.h"
#include "game/wall_meta/wall_manager.h"

namespace game {

// A run measures it once.
class WallPriceWidth : public Object {
    REFLECTED(WallPriceWidth, Object)

public:
    // A negative width means that nothing has been measured yet; `RefNumberWidth` tests for it.
    float width = -1;  // of a price with three digits
};
REGISTER(WallPriceWidth)

namespace {

using Box = WallUiKit::Box;

constexpr Color CompletionGold{1, 0.84f, 0.2f, 1}, CompletionCyan{0.55f, 1, 0.95f, 1};
constexpr Color PriceShort{1, 59 / 255.f, 59 / 255.f, 1}, TimerFill{1, 0.8f, 0, 1}, PlusGreen{0.65f, 1, 0.1f, 1};

constexpr float TagWidth = 136, TagRowHeight = 48, TagFontSize = 40, TagLevelFontSize = 36, TagGap = 6;
constexpr float PillGap = 5;
constexpr float BadgeW = 170, BadgeH = 68, TimeFont = 36;
constexpr float FillX = 15, FillY = 13, FillW = 151, FillH = 47;  // the progress bar of a badge

constexpr float SmallestScale = 0.001f;
constexpr float BadgeMinPixels = 20;  // A countdown is at least so high on the screen.
constexpr vec2 PlusBox{72, 88}, LockBox{56, 64};
constexpr float PlusFontSize = 64, PlusScaleFactor = 1.5f;
constexpr float LevelDropFactor = 0.7f;  // of the empty room below the level's letters
constexpr float UpgradeArrowSize = 50, UpgradeArrowGap = -8;
constexpr float TextSlack = 2;  // A label is so much larger than its text.

// Returns the scale at which something of this size fits into the room.
float ScaleToFit(vec2 room, vec2 size) {
    // Raising the size to at least 1 keeps the division from dividing by zero. The room is not
    // clamped, so an empty one gives 0 and a negative one a negative scale; callers apply their
    // own floor.
    const vec2 scale = room / glm::max(size, 1.f);
    return std::min(scale.x, scale.y);
}

RectTransform& AddPlate(const RectTransform& parent, std::string name, const Box& box, Sprite* sprite,
                        const Color& color = Color::White) {
    return WallUiKit::Img(WallUiKit::Rect(parent.GetObject(), std::move(name), box), sprite, color).GetRect();
}

RectTransform& AddIcon(const RectTransform& parent, std::string name, const Box& box, Sprite* sprite) {
    RectTransform& icon = AddPlate(parent, std::move(name), box, sprite);
    icon.GetObject().GetComponent<Image>()->SetKeepsAspect(true);
    return icon;
}

// The label is upright and keeps to one line.
Label& AddLine(const RectTransform& parent, std::string name, const Box& box, float fontSize) {
    Label& label = WallUiKit::Text(WallUiKit::Rect(parent.GetObject(), std::move(name), box), "", fontSize);
    label.SetItalic(false);
    label.SetWraps(false);
    return label;
}

// The group lets fingers through.
AlphaGroup& AddFade(const RectTransform& rect, float alpha) {
    auto& group = rect.GetObject().AddComponent<AlphaGroup>();
    group.SetAlpha(alpha);
    group.SetCatchesPointers(false);
    return group;
}

// The old number is swapped out, so the text is set anew just when the price differs. The colour
// is set on each call, because the held amount can change while the price stays. Holding exactly
// the price counts as enough.
void ShowPrice(Label& label, int& shown, int price, int held) {
    if (std::exchange(shown, price) != price) label.SetText(std::to_string(price));
    label.SetColor(held < price ? PriceShort : Color::White);
}

// Measures "000" in the label's present font, size and margins, so `FitCardText` must have run on
// it before. The label's own text is put back afterwards, as `ShowPrice` would not write an
// unchanged number again. Later calls from any slot get the stored width.
float RefNumberWidth(Label& price) {
    float& width = Application::Current().container->GetOrRegister<WallPriceWidth>().width;
    if (width >= 0) return width;
    std::string text = price.GetText();
    price.SetText("000");
    width = std::ceil(price.GetPreferredSize().x + TextSlack);
    price.SetText(std::move(text));
    return width;
}

float CardCapHeight(const Label& label) { return label.GetFont().GetCapHeight() * label.GetFontSize(); }

// Returns the part of a slot's front face that is surely seen, as a box in the picture.
Box SlotFace(const std::array<vec2, 4>& corners, vec2 size) {
    // Corners 0 and 1 are the lower left and right ones, 2 and 3 the upper ones. In perspective
    // the sides slant, so the inner one of each pair counts, clipped to the picture. With left
    // corners at 0.1 and 0.12 in a picture 1000 wide, the box begins at 120 + 6 = 126.
    const float left = std::max({0.f, corners[0].x, corners[2].x}) * size.x + TagGap;
    const float right = std::min({1.f, corners[1].x, corners[3].x}) * size.x - TagGap;
    // Viewport heights grow upwards and the box's y grows downwards, hence the `1 -`.
    const float top = (1 - std::min({1.f, corners[2].y, corners[3].y})) * size.y + TagGap;
    const float bottom = (1 - std::max({0.f, corners[0].y, corners[1].y})) * size.y - TagGap;
    // When the edges cross, as on a face outside the picture, the box gets a size of 0 and not a
    // negative one.
    return {left, top, std::max(0.f, right - left), std::max(0.f, bottom - top)};
}

// Returns how well letters that are so many screen pixels high can be read, from 0 to 1.
float TagReadability(float pixels) { return SmoothStep(InverseLerp(12, 14, pixels)); }

}  // namespace

// ---- building

WallSlot::WallSlot(SceneObject& layer, int column, int row, WallManager& wallManager, WallUiAssets& assets,
                   std::function<void()> tap)
    : C(column), R(row), _wallManager(wallManager), _assets(&assets) {
    constexpr float HighlightSeconds = 0.1f;
    RectTransform& rect = WallUiKit::Rect(layer, Format("WallSlot_{0}_{1}", column, row), {0, 0, 130, 140});
    Button = &WallUiKit::Btn(rect, nullptr, std::move(tap), Color::Clear);

    Selection = &WallUiKit::Stretch(rect.GetObject(), "WallSelectionOutline");
    Outline = &Selection->GetObject().AddComponent<WallSlotOutline>();
    Outline->SetCatchesPointers(false);
    SelectionFade = &AddFade(*Selection, 0);
    // The callback holds the group itself and not `this`, so it does not depend on where the slot
    // object lies.
    const auto fade = [group = SelectionFade](float alpha) { group->SetAlpha(alpha); };
    HighlightTween = Tween::Between(*Outline, 0.f, 1, HighlightSeconds, fade).Unscaled();
    HighlightTween.Complete();  // It is restarted when the slot is selected.

    Plus = &AddLine(rect, "WallGhostPlus", {12, 7, 112, 152}, 108);
    Plus->SetText("+");
    Plus->SetColor(PlusGreen);
    Plus->SetOverflow(Overflow::Show);
    BuildTag();
    BuildBadge();
    Lock = &AddPlate(rect, "WallSlotLock", {45, 46, 40, 48}, _assets->LockIcon.Get());
    // Gives the tag its first sizes, among them the reference size by which `LayoutSlotTag`
    // divides, so that they exist before any refresh.
    LayoutCard();
}

void WallSlot::BuildTag() {
    Tag = &WallUiKit::Rect(Button->GetObject(), "WallGhostCost", {0, 0, TagWidth, TagWidth});
    TagFade = &AddFade(*Tag, 0);

    Cost = &WallUiKit::Rect(Tag->GetObject(), "WallUpgradeCost", {0, 0, TagWidth, 2 * TagRowHeight});
    const RectTransform& cost = *Cost;
    // The pills are added before the icons and prices, which have to lie on top of them.
    // `LayoutCard` replaces all the boxes given here for the cost.
    BrickPill = &AddPlate(cost, "BrickPill", {0, 0, TagWidth, TagRowHeight}, _assets->TagPill());
    SoftPill = &AddPlate(cost, "SoftPill", {0, TagRowHeight + PillGap, TagWidth, TagRowHeight}, _assets->TagPill());
    BrickIcon = &AddIcon(cost, "Brick", {6, 10, 28, 28}, _assets->Brick.Get());
    SoftIcon = &AddIcon(cost, "Coin", {6, 58, 28, 28}, _assets->SoftIcon.Get());
    Price = &AddLine(cost, "Price", {38, 0, 92, TagRowHeight}, TagFontSize);
    SoftPrice = &AddLine(cost, "SoftPrice", {38, TagRowHeight, 92, TagRowHeight}, TagFontSize);

    Level = &WallUiKit::Rect(Tag->GetObject(), "WallLevelBadge", {0, 2 * TagRowHeight, TagWidth, TagRowHeight});
    LevelText = &AddLine(*Level, "Level", {0, 0, 124, TagRowHeight}, TagLevelFontSize);
    Arrow = &AddIcon(*Level, "UpgradeArrow", {0, 0, 48, 48}, _assets->UpgradeArrow());
}

void WallSlot::BuildBadge() {
    constexpr float SmallestTimeFont = 14;
    Badge = &WallUiKit::Rect(Button->GetObject(), "WallJobBadge", {3, 7, BadgeW, BadgeH});
    BadgeFade = &AddFade(*Badge, 1);

    Timer = &WallUiKit::Rect(Badge->GetObject(), "Timer", {0, 0, BadgeW, BadgeH});
    const RectTransform& timer = *Timer;
    AddPlate(timer, "Pill", {11, 9, 159, 55}, _assets->TimerPill2() ? _assets->TimerPill2() : _assets->InfoPill.Get());
    // The mask starts with no width and `UpdateTimer` widens it. The bar inside keeps its full
    // width, so progress uncovers it and does not squeeze its rounded ends.
    TimerFillMask = &WallUiKit::Rect(timer.GetObject(), "Fill", {FillX, FillY, 0, FillH});
    TimerFillMask->GetObject().AddComponent<RectMask>();
    AddPlate(*TimerFillMask, "Bar", {0, 0, FillW, FillH}, _assets->FillPill(), TimerFill);
    Time = &AddLine(timer, "Time", {66, 9, 98, 55}, TimeFont);
    Time->SetMargins({2, 2, 4, 2});
    Time->SetAutomaticSize(SmallestTimeFont, TimeFont);
    AddIcon(timer, "Stopwatch", {-8, -3.4f, 74.8f, 74.8f}, _assets->TimerIcon.Get());

    // Covers the same box as the timer. `Refresh` shows one or the other, depending on the job's
    // state.
    ClaimTag = &AddPlate(*Badge, "Claim", {0, 0, BadgeW, BadgeH}, _assets->GreenButton.Get());
    RectTransform& caption = WallUiKit::Stretch(ClaimTag->GetObject(), "Label", 8, 8, 4, 10);
    WallUiKit::Text(caption, Localization::GetTranslation("Wall.Claim"), TimeFont).SetWraps(false);
}

// ---- showing

void WallSlot::Refresh(bool isSelected, bool isFree) {
    SceneObject& button = Button->GetObject();
    button.SetActive(WallPreview::IsShown(C));
    // A slot in a hidden column stops here, so its other fields, such as `Attention` and
    // `HasCost`, keep the values of the last refresh in which it was shown.
    if (!button.IsActiveSelf()) return;

    const int level = _wallManager.State().Get(C, R);
    const WallJobState job = _wallManager.SlotJobState(C, R);
    // A job hides both the plus and the lock. Without one, an empty slot shows the lock if it is
    // locked and the plus if not; a slot with a level shows neither.
    const bool hasJob = job != WallJobState::None, isEmpty = level == 0;
    const bool isLocked = _wallManager.IsSlotLocked(C, R);
    RefreshOutline(isSelected, hasJob || isEmpty);
    Attention = hasJob || (isEmpty && !isLocked);
    Plus->GetObject().SetActive(!hasJob && isEmpty && !isLocked);
    Show(Lock, !hasJob && isEmpty && isLocked);
    Show(Badge, hasJob);
    RefreshTag(level, isLocked, hasJob, isFree);
    if (!hasJob) return;

    button.SetSiblingIndex(std::ssize(button.GetParent()->GetChildren()));  // The badge may be wider than its slot.
    Show(Timer, job == WallJobState::Running);
    Show(ClaimTag, job == WallJobState::Ready);
    // Fills in the time at once, so that a badge just switched on does not show an old text until
    // the next timer update. The badge must already be active, or the call does nothing.
    UpdateTimer();
}

void WallSlot::RefreshOutline(bool isSelected, bool isBright) {
    constexpr float FaintAlpha = 0.35f, SelectedStroke = 6, Stroke = 4;
    // Read before `AdvanceCompletion`, which may end the pulse. A slot selected in that very
    // refresh therefore does not start its highlight on top of the pulse.
    const bool isPulsing = CompletionStart >= 0;
    RestOutlineVisible = true;
    RestOutlineColor = isSelected ? CompletionGold : CompletionCyan.WithAlpha(isBright ? 1 : FaintAlpha);
    Show(Selection, true);
    Outline->SetStrokeWidth(isSelected ? SelectedStroke : Stroke);
    Outline->SetColor(RestOutlineColor);

    // The resting colour set just above would show through for a moment in the middle of a pulse,
    // so the pulse's colour is put back over it.
    if (isPulsing) AdvanceCompletion();
    if (!isSelected) {
        HighlightTween.Pause();
        // The tween may have been paused halfway, so full alpha has to be restored by hand.
        SelectionFade->SetAlpha(1);
    } else if (!isPulsing && !Selected) {
        // Starts when the slot becomes selected. Without the test of `Selected`, each refresh of a
        // selected slot would fade its outline in again.
        HighlightTween.Restart();
    }
    Selected = isSelected;
}

void WallSlot::RefreshTag(int level, bool isLocked, bool hasJob, bool isFree) {
    EmptyBuildable = level == 0 && !isLocked && !hasJob;
    HasLevel = level > 0;
    // An empty slot that can be built on has a cost too. At the highest level there is nothing
    // left to buy, so the manager is not asked for a price.
    HasCost = !hasJob && !isFree && !isLocked && level < WallBuildState::MaxState();
    const int bricks = HasCost ? _wallManager.CostBricks(C, R) : 0;
    const int coins = HasCost ? _wallManager.CostSoft(C, R) : 0;
    const int heldBricks = _wallManager.Bricks(), heldCoins = _wallManager.Soft();
    HasCoins = coins > 0;
    // `HasLevel` keeps the arrow off empty slots, where the plus already invites the player to
    // build.
    CanUpgrade = HasLevel && HasCost && heldBricks >= bricks && heldCoins >= coins;

    ShowPrice(*Price, CachedBricks, bricks, heldBricks);
    ShowPrice(*SoftPrice, CachedSoft, coins, heldCoins);
    if (std::exchange(CachedState, level) != level) LevelText->SetText(WallScreenView::LevelLabel(level));
    Show(Arrow, CanUpgrade);
    Show(Cost, HasCost);
    Show(Level, HasLevel);
    Show(SoftIcon, HasCoins);
    Show(SoftPill, HasCoins);
    SoftPrice->GetObject().SetActive(HasCoins);
    Show(Tag, HasCost || HasLevel);
    // Has to come last: it measures the texts set above and reads `HasCost` and `HasCoins`.
    LayoutCard();
}

void WallSlot::UpdateTimer() {
    // The job may have finished since the last refresh while the timer is still on show. The state
    // is therefore asked again before the job is dereferenced.
    if (!IsShown(Badge) || _wallManager.SlotJobState(C, R) != WallJobState::Running) return;
    const WallJob& job = *_wallManager.JobAt(C, R);
    Time->SetText(WallUiKit::TimeLeftText(WallUiKit::SecondsLeft(job.RemainingTicks)));
    // A job that is half done uncovers 151 * 0.5 = 75.5 units of the bar.
    TimerFillMask->SetSizeDelta({FillW * job.DoneShare(), FillH});
}

void WallSlot::Animate() {
    constexpr float FadeSeconds = 0.12f;
    if (CompletionStart >= 0) AdvanceCompletion();
    // The tag takes its alpha at once, while the badge needs 0.12 seconds from 0 to 1. At 60
    // frames a second, a step is about 0.14.
    TagFade->SetAlpha(TagAlpha);
    const float step = Clock::Current().GetUnscaledDelta() / FadeSeconds;
    BadgeFade->SetAlpha(MoveToward(BadgeFade->GetAlpha(), BadgeAlpha, step));
}

void WallSlot::StartCompletion() {
    // A highlight still fading in would dim the pulse, so it is stopped and the outline made
    // opaque. A call during a pulse starts it from the beginning.
    HighlightTween.Pause();
    SelectionFade->SetAlpha(1);
    CompletionStart = Clock::Current().GetUnscaledTime();
    AdvanceCompletion();
}

void WallSlot::AdvanceCompletion() {
    constexpr float PulseSeconds = 0.6f, Swell = 0.08f;
    // The times are subtracted as doubles and narrowed afterwards, so that a long session does not
    // cost the pulse its precision.
    const float t = float(Clock::Current().GetUnscaledTime() - CompletionStart) / PulseSeconds;
    if (t >= 1) return EndCompletion();
    Show(Selection, true);
    // The sine takes the scale from 1 up to 1.08 at half time and back to 1. The colour runs from
    // gold to cyan in the first half and on to the resting colour in the second. At t = 0.25 the
    // scale is about 1.057 and the colour halfway to cyan.
    Selection->SetLocalScale(vec3(1 + Swell * std::sin(std::numbers::pi_v<float> * t)));
    Outline->SetColor(t < 0.5f ? Lerp(CompletionGold, CompletionCyan, 2 * t)
                               : Lerp(CompletionCyan, RestOutlineColor, 2 * t - 1));
}

void WallSlot::EndCompletion() {
    CompletionStart = -1;
    Selection->SetLocalScale(vec3(1));
    Outline->SetColor(RestOutlineColor);
    // Before the first refresh `RestOutlineVisible` is false, and a pulse that ends then hides the
    // outline.
    Show(Selection, RestOutlineVisible);
}

// ---- the inside of the tag

void WallSlot::LayoutCard() {
    constexpr float IconShare = 0.83f, IconInset = 2, Padding = 4;
    // Font, margins and size come first, because all the measurements below depend on them.
    FitCardText(*Price, TagFontSize);
    FitCardText(*SoftPrice, TagFontSize);
    FitCardText(*LevelText, TagLevelFontSize);
    LevelText->SetBold(true);

    // Both rows share the width of the wider number, so their pills end at the same place. The
    // coin price does not count while it is hidden.
    const vec2 number = glm::max(Price->GetPreferredSize(), HasCoins ? SoftPrice->GetPreferredSize() : vec2(0));
    const vec2 level = LevelText->GetPreferredSize();
    // A number 60 high gives a row of 62, an icon of 51, a second row at 67 and numbers that begin
    // at 55. With coins the cost is then 129 high, without them 62.
    const float row = std::ceil(std::max(TagRowHeight, number.y) + TextSlack), secondRow = row + PillGap;
    const auto icon = float(Round(row * IconShare));
    const float numberX = icon + Padding, numberWidth = std::ceil(number.x + TextSlack);

    CostHeight = !HasCost ? 0 : HasCoins ? secondRow + row : row;
    CostWidth = numberX + numberWidth + Padding;
    LevelWidth = std::ceil(level.x + TextSlack);
    LevelHeight = std::ceil(std::max(TagRowHeight, level.y) + TextSlack);
    // Counts both price rows and the level even if this slot lacks some of them. The tag's scale
    // thus does not jump when a cost disappears or a level is gained.
    RefHeight = secondRow + row + TextSlack + LevelHeight;
    RefWidth = numberX + RefNumberWidth(*Price) + Padding;

    const auto placeRow = [&](RectTransform& pill, RectTransform& picture, const Label& price, float y) {
        WallUiKit::Place(pill, {0, y, CostWidth, row});
        WallUiKit::Place(picture, {IconInset, y + (row - icon) / 2, icon, icon});
        WallUiKit::Place(price.GetRect(), {numberX, y, numberWidth, row});
    };
    placeRow(*BrickPill, *BrickIcon, *Price, 0);
    placeRow(*SoftPill, *SoftIcon, *SoftPrice, secondRow);
    WallUiKit::Place(*Cost, {0, 0, CostWidth, CostHeight});
    WallUiKit::Place(LevelText->GetRect(), {0, 0, LevelWidth, LevelHeight});
    // The arrow hangs on the middle of the level's upper edge and overlaps it by 8 units, so it
    // follows the level wherever `PlaceTag` puts it.
    Arrow->SetAnchor({0.5f, 1}).SetPivot({0.5f, 0}).SetSizeDelta(vec2(UpgradeArrowSize));
    Arrow->SetAnchoredPosition({0, UpgradeArrowGap});
    NumberCapHeight = CardCapHeight(*Price);
    LevelCapHeight = CardCapHeight(*LevelText);
}

void WallSlot::FitCardText(Label& label, float fontSize) const {
    constexpr float Margin = 8;
    if (_assets->FontOutlineThin) label.SetStyle(_assets->FontOutlineThin.Get());
    label.SetMargins(vec4(Margin));
    label.SetFontSize(fontSize);
    label.SetAlign(TextAlign::Left, TextPlace::Middle);
    label.SetOverflow(Overflow::Show);
}

// ---- the place in the picture

float WallSlot::GetTagScale(const WallPreview& preview, vec2 picture) const {
    const vec2 room = preview.SlotFrontViewportSize(C, R) * picture - 2 * TagGap;
    const bool isFitted = IsShown(Tag) && room.x > 1 && room.y > 1;
    // Infinity drops out of the minimum in `CommonTagScale`, so a slot without a tag, or one whose
    // face has almost no room, does not shrink the tags of the others.
    return isFitted ? ScaleToFit(room, {RefWidth, RefHeight}) : std::numeric_limits<float>::infinity();
}

void WallSlot::Anchor(const WallPreview& preview, vec2 picture, float commonTagScale, float pixelFactor) {
    const vec2 upperLeft(Viewport.min.x, Viewport.max.y), size = Viewport.GetSize() * picture;
    // Turns the viewport's upward y into the downward y of the board. In a picture of 800 x 600, a
    // viewport from (0.25, 0.5) to (0.5, 0.75) puts the button at (200, 150) with a size of 200 x
    // 150.
    const vec2 origin(picture.x * upperLeft.x, picture.y * (1 - upperLeft.y));
    WallUiKit::Place(Button->GetRect(), {origin.x, origin.y, size.x, size.y});
    std::array<vec2, 4> corners;
    for (int corner = 0; corner < 4; ++corner) {
        corners[corner] = preview.SlotViewportCorner(C, R, corner);
        // The outline gets the true corners, measured from the button's upper left. They can lie
        // outside the button, whose rectangle may have been cut back where neighbours overlap.
        Outline->SetCorner(corner, (corners[corner] - upperLeft) * picture);
    }
    Box face = SlotFace(corners, picture);
    // The tag, the badge and the plus are children of the button, so the face is moved into its
    // coordinates.
    face.x -= origin.x;
    face.y -= origin.y;
    LayoutSlotTag(face, commonTagScale, pixelFactor);
    AnchorOverlay(*Lock, LockBox, preview.SlotViewportPoint(C, R, 0.5f, 0.5f), picture);
}

void WallSlot::LayoutSlotTag(const Box& face, float commonTagScale, float pixelFactor) {
    // The common scale comes from the preview's size of the face. The face measured here is
    // clipped and inset, and can be smaller, so the tag is fitted once more.
    const float tagScale = std::min(commonTagScale, ScaleToFit({face.width, face.height}, {RefWidth, RefHeight}));
    const bool hasBadge = IsShown(Badge);
    // The scale at which the time is 20 screen pixels high. With half a pixel per unit it is 20 /
    // 36 / 0.5, about 1.11.
    const float legibleScale = hasBadge ? BadgeMinPixels / TimeFont / std::max(SmallestScale, pixelFactor) : 0;
    const float fittingScale = ScaleToFit({face.width, face.height / 2}, {BadgeW, BadgeH});
    // Being legible outranks fitting into half the face, so a badge may stick out of a small slot.
    // `LargestScale` limits both.
    const float badgeScale = std::min(std::max(fittingScale, legibleScale), LargestScale);
    const float aroundBadge = (face.height - BadgeH * badgeScale) / 2;

    // The level has to stay below the badge. On a face 200 high with a badge scale of 1, (200 -
    // 68) / 2 = 66 units remain under it, and the level gets 60 of them. `PlacePlus` follows
    // because it reads the `TagHeight` and `TagAlpha` set here.
    PlaceTag(face, tagScale, hasBadge ? aroundBadge - TagGap : face.height);
    PlacePlus(face, tagScale);
    WallUiKit::Place(*Badge, {face.x + (face.width - BadgeW * badgeScale) / 2, face.y + aroundBadge, BadgeW, BadgeH},
                     std::max(SmallestScale, badgeScale));
    BadgeAlpha = hasBadge ? 1 : TagReadability(pixelFactor * TimeFont * badgeScale);
    // A badge that should be fainter drops at once; a rise is left to `Animate`.
    if (BadgeFade->GetAlpha() > BadgeAlpha) BadgeFade->SetAlpha(BadgeAlpha);
}

// The cost stands at the top of the face. The level stands at its bottom and grows to fill its room, which is at most
// `levelRoom` high.
void WallSlot::PlaceTag(const Box& face, float scale, float levelRoom) {
    // Converts board units into the tag's own units, in which everything up to the last `Place` is
    // reckoned. At a scale of 0.5, a face of 100 x 150 offers 200 x 300.
    const float toTag = 1 / std::max(SmallestScale, scale);
    const float belowCost = HasCost ? CostHeight + TextSlack : 0, height = face.height * toTag;
    const vec2 room(face.width * toTag, std::min(height - belowCost, levelRoom * toTag));
    // The level grows but does not shrink below its measured size, even when the room is smaller.
    const float growth = HasLevel ? std::max(1.f, ScaleToFit(room, {LevelWidth, LevelHeight})) : 1;
    const vec2 level(HasLevel ? LevelWidth * growth : 0, LevelHeight * growth);
    // The letters stand in the middle of their box, with empty room below them. Moving the box
    // down by 70% of that room brings them closer to the face's lower edge.
    const float drop = HasLevel ? (LevelHeight - LevelCapHeight) / 2 * growth * LevelDropFactor : 0;
    // The level stands at the bottom unless that would push it up into the cost.
    const float levelY = std::max(belowCost, height - level.y) + drop;

    TagHeight = HasLevel ? levelY + level.y : CostHeight;
    WallUiKit::Place(*Level, {0, levelY, LevelWidth, LevelHeight}, growth);
    WallUiKit::Place(*Tag, {face.x, face.y, std::max(level.x, HasCost ? CostWidth : 0), TagHeight}, scale);
    TagAlpha = IsShown(Tag) ? 1 : 0;
    TagFade->SetAlpha(TagAlpha);
}

void WallSlot::PlacePlus(const Box& face, float tagScale) {
    float scale = std::min(ScaleToFit({face.width, face.height}, PlusBox), LargestScale) * PlusScaleFactor;
    float y = face.y + (face.height - PlusBox.y * scale) / 2;
    if (EmptyBuildable && TagAlpha > 0) {
        const float belowTag = face.y + tagScale * (TagHeight + TagGap), bottom = face.y + face.height;
        // Under a cost, the plus takes what room is left. On a face 200 x 200 with a tag 50 high
        // at scale 1, the tag ends at 56 with its gap. The limits are 1.875, 1.5 and 144 / 88, so
        // the scale is 1.5 and the plus stands at y = 56. Without a tag it would be centred at
        // 1.875.
        scale = std::max(0.f, std::min({scale, PlusScaleFactor * tagScale, (bottom - belowTag) / PlusBox.y}));
        y = std::min(std::max(y, belowTag), bottom - PlusBox.y * scale);
    }
    Plus->SetFontSize(PlusFontSize);
    WallUiKit::Place(Plus->GetRect(), {face.x + (face.width - PlusBox.x * scale) / 2, y, PlusBox.x, PlusBox.y},
                     std::max(SmallestScale, scale));
}

// Centres an overlay on this point of the viewport. It shrinks when the slot is too small for it.
void WallSlot::AnchorOverlay(RectTransform& overlay, vec2 box, vec2 center, vec2 picture) const {
    constexpr float FilledShare = 0.85f;
    const float scale = std::min(1.f, ScaleToFit(FilledShare * Viewport.GetSize() * picture, box));
    // The viewport's upper left is the button's origin, so this is the overlay's own upper left
    // corner within the button.
    const vec2 corner = vec2(center.x - Viewport.min.x, Viewport.max.y - center.y) * picture - box * scale / 2.f;
    WallUiKit::Place(overlay, {corner.x, corner.y, box.x, box.y}, scale);
}

}  // namespace game
