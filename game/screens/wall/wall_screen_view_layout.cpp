// How the view fits its board to the device, and how it places the widgets of each slot on the slot's front face.
#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/numbers.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "game/screens/wall/kit/wall_ui_assets.h"
#include "game/screens/wall/preview/wall_camera_controller.h"
#include "game/screens/wall/preview/wall_preview.h"
#include "game/screens/wall/wall_slot.h"
#include "game/wall_meta/wall_layout.h"
#include "game/wall_meta/wall_manager.h"

namespace game {

namespace {

constexpr float CompactHeight = 1760;  // On a shorter board the picture begins higher up.
// These are board units, measured downwards from the top of the board. A board 1700 high starts
// its picture at 304, one of 1800 at 340.
constexpr float PreviewTop = 340, CompactPreviewTop = 304, BottomMargin = 16;
constexpr double NavigationSettleSeconds = 0.6;

// The smallest scale keeps divisors and placed scales above zero when a slot has next to no room.
constexpr float LargestOverlayScale = 1.25f, SmallestScale = 0.001f;
constexpr float BadgeMinPixels = 20;  // A countdown is at least so high on the screen.
constexpr vec2 PlusBox{72, 88}, LockBox{56, 64};
constexpr float PlusFontSize = 64, PlusScaleFactor = 1.5f;
constexpr float LevelDropFactor = 0.7f;  // of the empty room below the level's letters
// The arrow's foot hangs on the card's top edge, so the negative gap sinks it 8 units into the
// card.
constexpr float UpgradeArrowSize = 50, UpgradeArrowGap = -8;
constexpr float TextSlack = 2;  // A label is so much larger than its text.

// Returns the scale at which something of this size fits into the room.
float ScaleToFit(vec2 room, vec2 size) {
    // A side below 1 counts as 1, which rules out a division by zero. A room of 100 by 50 and a
    // size of 50 by 50 give 2 and 1, so the result is 1.
    const vec2 scale = room / glm::max(size, 1.f);
    return std::min(scale.x, scale.y);
}

}  // namespace

// ---- the board

void WallScreenView::Fit() {
    if (!_safe) return;
    const Screen& screen = Application::Current().screen;
    const Rect safe{screen.safeMin, screen.safeMax};
    const vec2 growth = _root->GetSize() - _lastSize;
    const double now = Clock::Current().GetUnscaledTime();
    // A new size of the root or a new safe area calls for a new fit, and so does a negative settle
    // time.
    const bool hasChanged = _navSettleUntil < 0 || glm::dot(growth, growth) >= 1e-10f || safe != _lastSafe;
    if (hasChanged) {
        _navTopMax = -std::numeric_limits<float>::infinity();
        _navSettleUntil = now + NavigationSettleSeconds;
    }
    // For 0.6 seconds after a change the highest top of the tab bar is collected, since the bar
    // may still move. Tops of 200, 210 and 205 leave 210, so a bar that sinks again doesn't make
    // the picture jump.
    if (now < _navSettleUntil) _navTopMax = std::max(_navTopMax, NavigationTop());
    // A later frame fits the board again only if the collected top has moved by at least 0.1.
    if (!hasChanged && std::abs(_navTopMax - _lastNavTop) < 0.1f) return;

    _lastSize = _root->GetSize();
    // FitBoard reads the stored safe area, so this has to come before that call.
    _lastSafe = safe;
    _lastNavTop = _navTopMax;
    FitBoard();
    if (_preview->Resize(int(BoardWidth), RoundToInteger(_previewRect->GetSize().y)))
        _previewImage->SetTexture(_preview->GetTexture());
    _camera->RefreshScreenScale();
    _camera->CancelGesture();
    // The slots come last, because their places follow from the picture's new size.
    AnchorSlots();
}

void WallScreenView::FitBoard() {
    const Rect root = _root->GetRect();
    Rect safe = root;
    // The device's safe area only applies when the canvas is drawn to the screen. With a camera
    // that renders into a target, the whole root is used.
    if (const Camera* camera = _hostCanvas->GetRoot().GetCamera(); !camera || !camera->target)
        safe = root.CutTo({_root->ScreenToLocal(_lastSafe.min), _root->ScreenToLocal(_lastSafe.max)});
    // The rectangles of the root count upwards, while Place takes a distance from the upper edge
    // downwards.
    WallUiKit::Place(*_safe, {safe.min.x - root.min.x, root.max.y - safe.max.y, safe.GetWidth(), safe.GetHeight()});

    // The board has a fixed width and takes whatever height is left. A safe area half as wide as
    // BoardWidth and 900 high gives a scale of 0.5 and a board height of 1800.
    const float scale = std::max(safe.GetWidth() / BoardWidth, SmallestScale), height = safe.GetHeight() / scale;
    WallUiKit::Place(*_board, {0, 0, BoardWidth, height}, scale);
    const float top = height < CompactHeight ? CompactPreviewTop : PreviewTop;
    // The picture ends above the tab bar, or at the board's foot if the bar lies lower. With a
    // scale of 0.5, a safe top at 450 and a bar top at -350, the bar is at 800 / 0.5 = 1600, and
    // the picture ends at 1584.
    const float bottom = std::min(height, (safe.max.y - _navTopMax) / scale) - BottomMargin;
    // The height is at least 1, also when the bar leaves no room at all.
    WallUiKit::Place(*_previewRect, {0, top, BoardWidth, std::max(1.f, bottom - top)});
}

// Returns the highest point of the tab bar in the root's space.
float WallScreenView::NavigationTop() const {
    // Without an active bar the root's foot counts, and the picture can then reach down to the end
    // of the board.
    if (!_navPanel || !_navPanel->GetObject().IsActive()) return _root->GetRect().min.y;
    float top = RectTop(*_navPanel);
    // A graphic can rise above the panel's own rectangle, so each visible one is measured too.
    for (const auto& graphic : _navGraphics)
        if (graphic && graphic->IsActiveAndEnabled()) top = std::max(top, RectTop(graphic->GetRect()));
    return top;
}

float WallScreenView::RectTop(const RectTransform& rect) const {
    float top = -std::numeric_limits<float>::infinity();
    // The corners go through world space, so the rectangle may belong to any parent and have any
    // scale.
    for (const vec3& corner : rect.GetWorldCorners()) top = std::max(top, _root->ToLocal(corner).y);
    return top;
}

// ---- all slots

void WallScreenView::AnchorSlots() {
    if (_slots.empty()) return;
    const vec2 size = _previewRect->GetSize();
    std::vector<Slot*> shown;
    for (Slot& slot : _slots) {
        slot.Viewport = _preview->SlotViewportRect(slot.C, slot.R);
        if (WallPreview::IsShown(slot.C)) shown.push_back(&slot);
    }
    // Each pair is looked at once, after all viewports have been set. Slots in columns that aren't
    // shown take no part, so they can't cut into a visible one.
    for (size_t i = 0; i < shown.size(); ++i)
        for (size_t j = i + 1; j < shown.size(); ++j) SplitOverlap(*shown[i], *shown[j]);
    // LayoutSlotTag uses this scale as an upper limit, so it must be known before the loop over
    // the slots below.
    _tagScale = CommonTagScale(size);

    // With a safe area half as wide as BoardWidth and a canvas factor of 3, one board unit covers
    // 1.5 screen pixels.
    const float pixelFactor = _safe->GetSize().x / BoardWidth * (_hostCanvas ? _hostCanvas->GetScaleFactor() : 1);
    for (Slot& slot : _slots) {
        const Rect& viewport = slot.Viewport;
        // The viewport counts upwards from 0 to 1 and Place counts downwards: an upper edge at
        // 0.75 in a picture 800 high gives a y of 200.
        const vec2 upperLeft(viewport.min.x, viewport.max.y), extent = viewport.GetSize() * size;
        WallUiKit::Place(slot.Button->GetRect(),
                         {size.x * upperLeft.x, size.y * (1 - upperLeft.y), extent.x, extent.y});
        std::array<vec2, 4> corners;
        for (int corner = 0; corner < 4; ++corner) {
            corners[corner] = _preview->SlotViewportCorner(slot.C, slot.R, corner);
            // The outline's corners are measured from the button's upper left and still count
            // upwards. A corner at 0.25 under an upper edge of 0.75 lies at -400 in a picture 800
            // high.
            slot.Outline->SetCorner(corner, (corners[corner] - upperLeft) * size);
        }
        LayoutSlotTag(slot, size, corners, pixelFactor);
    }
    PlaceHint();
}

// The hint hangs just below the wall. Who looks closer has it at the foot of the picture.
void WallScreenView::PlaceHint() const {
    constexpr float HintGap = 48;
    const std::optional<Rect> wall = TryGetWallViewportRect();
    if (!_hint || !wall) return;
    RectTransform& plate = *_hint->GetRect().GetParentRect();
    const Rect picture = _previewRect->GetRect();
    const auto toPlace = [&](float y) { return plate.GetParentRect()->ToLocal(_previewRect->ToWorld({0, y, 0})).y; };
    vec3 position = plate.GetLocalPosition();
    // The first value keeps the gap below the wall, the second keeps the whole plate above the
    // picture's foot. The larger one is used, so a wall that runs out of the picture can't take
    // the hint with it.
    position.y = std::max(toPlace(picture.min.y + wall->min.y * picture.GetHeight()) - HintGap,
                          toPlace(picture.min.y) + plate.GetSize().y);
    plate.SetLocalPosition(position);
}

// In perspective the rectangles around two neighbours overlap. Each keeps its half of the overlap.
void WallScreenView::SplitOverlap(Slot& one, Slot& other) const {
    const Rect overlap = one.Viewport.CutTo(other.Viewport);
    if (overlap.IsEmpty()) return;
    const auto& columns = _wallManager->Layout().Columns;
    const bool isOneColumn = one.C == other.C;
    // Within a column the lower row number comes first. Between columns the centres decide and not
    // the indices, so the layout may list its columns in any order.
    const bool isOneFirst = isOneColumn ? one.R < other.R : columns[one.C].CenterX < columns[other.C].CenterX;
    // Only one axis is cut. Neighbours that span 0.20 to 0.42 and 0.40 to 0.60 then meet at 0.41.
    const int axis = int(isOneColumn ? Axis::Vertical : Axis::Horizontal);
    (isOneFirst ? one : other).Viewport.max[axis] = overlap.GetCenter()[axis];
    (isOneFirst ? other : one).Viewport.min[axis] = overlap.GetCenter()[axis];
}

// All tags have one scale, which the smallest face decides.
float WallScreenView::CommonTagScale(vec2 size) const {
    // The fourth root makes tags grow much more slowly than the wall: a zoom of 2 gives about
    // 1.19, and the limit of 1.25 is reached at a zoom of about 2.44.
    float scale = std::min(LargestOverlayScale, std::pow(_preview->Zoom(), 0.25f));
    for (const Slot& slot : _slots) {
        if (!Slot::IsShown(slot.Tag) || !WallPreview::IsShown(slot.C)) continue;
        const vec2 room = _preview->SlotFrontViewportSize(slot.C, slot.R) * size - 2 * TagGap;
        // A face with almost no room is passed over, because it would shrink the tags of all
        // slots. LayoutSlotTag still scales down its own tag.
        if (room.x > 1 && room.y > 1) scale = std::min(scale, ScaleToFit(room, {slot.RefWidth, slot.RefHeight}));
    }
    return scale;
}

// ---- the inside of a tag

void WallScreenView::LayoutCard(Slot& slot) const {
    constexpr float IconShare = 0.83f, IconInset = 2, Padding = 4;
    // The labels get their font, style and size first, since the measurements below depend on
    // them.
    FitCardText(*slot.Price, TagFontSize);
    FitCardText(*slot.SoftPrice, TagFontSize);
    FitCardText(*slot.LevelText, TagLevelFontSize);
    slot.LevelText->SetBold(true);

    // Both price rows share the width of the wider number. The coins count only where the slot has
    // them.
    const vec2 number =
        glm::max(slot.Price->GetPreferredSize(), slot.HasCoins ? slot.SoftPrice->GetPreferredSize() : vec2(0));
    const vec2 level = slot.LevelText->GetPreferredSize();
    const float row = std::ceil(std::max(TagRowHeight, number.y) + TextSlack), secondRow = row + PillGap;
    // A row 40 high has an icon of 33, which is then set 3.5 below the row's top to stand in its
    // middle.
    const auto icon = float(Round(row * IconShare));
    const float numberX = icon + Padding, numberWidth = std::ceil(number.x + TextSlack);

    slot.CostHeight = !slot.HasCost ? 0 : slot.HasCoins ? secondRow + row : row;
    slot.CostWidth = numberX + numberWidth + Padding;
    slot.LevelWidth = std::ceil(level.x + TextSlack);
    slot.LevelHeight = std::ceil(std::max(TagRowHeight, level.y) + TextSlack);
    // The reference size reserves both price rows, also for a slot with one or none, and the width
    // of a fixed number. The scale of the tags thus doesn't change with the price.
    slot.RefHeight = secondRow + row + TextSlack + slot.LevelHeight;
    slot.RefWidth = numberX + RefNumberWidth(*slot.Price) + Padding;

    const auto placeRow = [&](RectTransform& pill, RectTransform& picture, const Label& price, float y) {
        WallUiKit::Place(pill, {0, y, slot.CostWidth, row});
        WallUiKit::Place(picture, {IconInset, y + (row - icon) / 2, icon, icon});
        WallUiKit::Place(price.GetRect(), {numberX, y, numberWidth, row});
    };
    placeRow(*slot.BrickPill, *slot.BrickIcon, *slot.Price, 0);
    placeRow(*slot.SoftPill, *slot.SoftIcon, *slot.SoftPrice, secondRow);
    WallUiKit::Place(*slot.Cost, {0, 0, slot.CostWidth, slot.CostHeight});
    WallUiKit::Place(slot.LevelText->GetRect(), {0, 0, slot.LevelWidth, slot.LevelHeight});
    slot.Arrow->SetAnchor({0.5f, 1}).SetPivot({0.5f, 0}).SetSizeDelta(vec2(UpgradeArrowSize));
    slot.Arrow->SetAnchoredPosition({0, UpgradeArrowGap});
    slot.NumberCapHeight = CardCapHeight(*slot.Price);
    slot.LevelCapHeight = CardCapHeight(*slot.LevelText);
}

void WallScreenView::FitCardText(Label& label, float fontSize) const {
    constexpr float Margin = 8;
    if (_assets->FontOutlineThin) label.SetStyle(_assets->FontOutlineThin.Get());
    label.SetMargins(vec4(Margin));
    label.SetFontSize(fontSize);
    label.SetAlign(TextAlign::Left, TextPlace::Middle);
    label.SetOverflow(Overflow::Show);
}

float WallScreenView::RefNumberWidth(Label& price) {
    // A negative width means that nothing has been measured yet. The first label asked decides for
    // the whole run, so all price labels need the same font and size; a later change of the font
    // wouldn't be noticed.
    float& width = WallScreenMemory::Get()._refNumberWidth;
    if (width >= 0) return width;
    std::string text = price.GetText();
    // The label's own text is replaced just for the measurement and put back afterwards.
    price.SetText("000");
    width = std::ceil(price.GetPreferredSize().x + TextSlack);
    price.SetText(std::move(text));
    return width;
}

float WallScreenView::CardCapHeight(const Label& label) { return label.GetFont().GetCapHeight() * label.GetFontSize(); }

// ---- one slot

// Returns the part of a slot's front face that is surely seen, as a box in the picture.
WallScreenView::Box WallScreenView::SlotFace(const std::array<vec2, 4>& corners, vec2 size) {
    // Corners 0 and 2 are on the left, 1 and 3 on the right, 0 and 1 below, 2 and 3 above. Each
    // side takes the inner corner and stays in the picture: left corners at 0.10 and 0.12 in a
    // width of 1000 give 120 plus the gap.
    const float left = std::max({0.f, corners[0].x, corners[2].x}) * size.x + TagGap;
    const float right = std::min({1.f, corners[1].x, corners[3].x}) * size.x - TagGap;
    const float top = (1 - std::min({1.f, corners[2].y, corners[3].y})) * size.y + TagGap;
    const float bottom = (1 - std::max({0.f, corners[0].y, corners[1].y})) * size.y - TagGap;
    // A face outside the picture would get a negative size, so it ends at zero.
    return {left, top, std::max(0.f, right - left), std::max(0.f, bottom - top)};
}

// `pixelFactor` is the number of screen pixels in one unit of the board.
void WallScreenView::LayoutSlotTag(Slot& slot, vec2 size, const std::array<vec2, 4>& corners, float pixelFactor) const {
    Box face = SlotFace(corners, size);
    face.x -= slot.Viewport.min.x * size.x;  // From here on the face is measured from the slot's button.
    face.y -= (1 - slot.Viewport.max.y) * size.y;
    // A face that the picture's edge cuts can be smaller than the common scale allows, so its tag
    // shrinks further on its own.
    const float tagScale = std::min(_tagScale, ScaleToFit({face.width, face.height}, {slot.RefWidth, slot.RefHeight}));

    const bool hasBadge = Slot::IsShown(slot.Badge);
    // This solves pixelFactor * TimeFont * scale = BadgeMinPixels for the scale, so that the
    // countdown's letters reach 20 screen pixels.
    const float legibleScale = hasBadge ? BadgeMinPixels / TimeFont / std::max(SmallestScale, pixelFactor) : 0;
    const float fittingScale = ScaleToFit({face.width, face.height / 2}, {BadgeW, BadgeH});
    // Being legible comes before fitting, and the upper limit before both: a fitting scale of 0.4
    // with a legible one of 0.7 gives 0.7, with one of 2 it gives 1.25.
    const float badgeScale = std::min(std::max(fittingScale, legibleScale), LargestOverlayScale);
    const float aroundBadge = (face.height - BadgeH * badgeScale) / 2;

    // The badge stands in the middle, so the level may only use the space below it. PlacePlus has
    // to follow, because it reads the height and alpha that PlaceTag sets.
    PlaceTag(slot, face, tagScale, hasBadge ? aroundBadge - TagGap : face.height);
    PlacePlus(slot, face, tagScale);
    WallUiKit::Place(*slot.Badge,
                     {face.x + (face.width - BadgeW * badgeScale) / 2, face.y + aroundBadge, BadgeW, BadgeH},
                     std::max(SmallestScale, badgeScale));
    slot.BadgeAlpha = hasBadge ? 1 : TagReadability(pixelFactor * TimeFont * badgeScale);
    // A lower alpha takes effect at once, while a higher one is only stored here as BadgeAlpha.
    if (slot.BadgeFade->GetAlpha() > slot.BadgeAlpha) slot.BadgeFade->SetAlpha(slot.BadgeAlpha);
    AnchorOverlay(slot, *slot.Lock, LockBox, size);
}

// The cost stands at the top of the face. The level stands at its bottom and grows to fill its room, which is at most
// `levelRoom` high.
void WallScreenView::PlaceTag(Slot& slot, const Box& face, float scale, float levelRoom) {
    // The tag is scaled as a whole, so its inside is laid out in its own units: a face 120 high at
    // a scale of 0.5 offers 240.
    const float toTag = 1 / std::max(SmallestScale, scale);
    const float belowCost = slot.HasCost ? slot.CostHeight + TextSlack : 0, height = face.height * toTag;
    const vec2 room(face.width * toTag, std::min(height - belowCost, levelRoom * toTag));
    // The level only grows. Measuring 40 by 20 in a room of 100 by 60, it could grow by 2.5 or 3,
    // so it gets 2.5; in too little room it stays at 1.
    const float growth = slot.HasLevel ? std::max(1.f, ScaleToFit(room, {slot.LevelWidth, slot.LevelHeight})) : 1;
    const vec2 level(slot.HasLevel ? slot.LevelWidth * growth : 0, slot.LevelHeight * growth);
    // The label is higher than its letters, so the level sinks by a part of the empty room. A
    // height of 50 with capitals of 30 and a growth of 2 gives 10 * 2 * 0.7 = 14.
    const float drop = slot.HasLevel ? (slot.LevelHeight - slot.LevelCapHeight) / 2 * growth * LevelDropFactor : 0;
    // The level rests on the face's lower edge, but moves up no further than the end of the cost.
    const float levelY = std::max(belowCost, height - level.y) + drop;

    slot.TagHeight = slot.HasLevel ? levelY + level.y : slot.CostHeight;
    WallUiKit::Place(*slot.Level, {0, levelY, slot.LevelWidth, slot.LevelHeight}, growth);
    WallUiKit::Place(*slot.Tag, {face.x, face.y, std::max(level.x, slot.HasCost ? slot.CostWidth : 0), slot.TagHeight},
                     scale);
    slot.TagAlpha = Slot::IsShown(slot.Tag) ? 1 : 0;
    slot.TagFade->SetAlpha(slot.TagAlpha);
}

void WallScreenView::PlacePlus(const Slot& slot, const Box& face, float tagScale) {
    // The factor is applied after the limit, so the sign can reach 1.25 * 1.5 = 1.875 and its box
    // can exceed the face.
    float scale = std::min(ScaleToFit({face.width, face.height}, PlusBox), LargestOverlayScale) * PlusScaleFactor;
    float y = face.y + (face.height - PlusBox.y * scale) / 2;
    // An empty slot with a visible tag needs the sign below it. Take a face 72 by 200 at y 0, a
    // tag that ends at 80 with its gap, and a tag scale of 0.8: the sign shrinks from 1.5 to 1.2
    // and moves from 34 down to 80.
    if (slot.EmptyBuildable && slot.TagAlpha > 0) {
        const float belowTag = face.y + tagScale * (slot.TagHeight + TagGap), bottom = face.y + face.height;
        scale = std::max(0.f, std::min({scale, PlusScaleFactor * tagScale, (bottom - belowTag) / PlusBox.y}));
        y = std::min(std::max(y, belowTag), bottom - PlusBox.y * scale);
    }
    slot.Plus->SetFontSize(PlusFontSize);
    WallUiKit::Place(slot.Plus->GetRect(), {face.x + (face.width - PlusBox.x * scale) / 2, y, PlusBox.x, PlusBox.y},
                     std::max(SmallestScale, scale));
}

// Centres an overlay on the slot's face. It shrinks when the slot is too small for it.
void WallScreenView::AnchorOverlay(const Slot& slot, RectTransform& overlay, vec2 box, vec2 size) const {
    constexpr float FilledShare = 0.85f;
    // The overlay may fill 85 percent of the slot's rectangle and is never enlarged beyond its own
    // size.
    const float scale = std::min(1.f, ScaleToFit(FilledShare * slot.Viewport.GetSize() * size, box));
    // The centre comes from the face itself. The viewport's middle would be off, since perspective
    // and SplitOverlap shift its edges.
    const vec3 center = _preview->SlotViewportPoint(slot.C, slot.R, 0.5f, 0.5f);
    const vec2 corner = vec2(center.x - slot.Viewport.min.x, slot.Viewport.max.y - center.y) * size - box * scale / 2.f;
    WallUiKit::Place(overlay, {corner.x, corner.y, box.x, box.y}, scale);
}

// Returns how well letters that are so many screen pixels high can be read, from 0 to 1.
float WallScreenView::TagReadability(float pixels) { return SmoothStep(InverseLerp(12, 14, pixels)); }

}  // namespace game
