// The widgets over the slots: how they are built, what they show, and what happens when a block is claimed.
#include <numbers>

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/particles/ui_particles.h"
#include "engine/ui/canvas.h"
#include "game/core/localization/localization.h"
#include "game/core/utilities/particle_tools.h"
#include "game/presentation/effects/vfx_factory.h"
#include "game/screens/wall/kit/wall_ui_assets.h"
#include "game/screens/wall/preview/wall_camera_controller.h"
#include "game/screens/wall/preview/wall_preview.h"
#include "game/screens/wall/wall_slot.h"
#include "game/wall_meta/wall_layout.h"
#include "game/wall_meta/wall_manager.h"
#include "game/walls/match/wall_impact_fx.h"

namespace game {

namespace {

constexpr Color CompletionGold{1, 0.84f, 0.2f, 1}, CompletionCyan{0.55f, 1, 0.95f, 1};
constexpr Color PriceShort{1, 59 / 255.f, 59 / 255.f, 1}, TimerFill{1, 0.8f, 0, 1}, PlusGreen{0.65f, 1, 0.1f, 1};
constexpr const char* ClaimVfxKey = "Wall Segment Claim";
constexpr float ClaimVfxSlotScale = 0.5f;

using Box = WallUiKit::Box;

// Returns the rectangle rather than the image, because callers go on to move, resize or nest it.
RectTransform& AddPlate(const RectTransform& parent, std::string name, const Box& box, Sprite* sprite,
                        const Color& color = Color::White) {
    return WallUiKit::Img(WallUiKit::Rect(parent.GetObject(), std::move(name), box), sprite, color).GetRect();
}

RectTransform& AddIcon(const RectTransform& parent, std::string name, const Box& box, Sprite* sprite) {
    RectTransform& icon = AddPlate(parent, std::move(name), box, sprite);
    // The box is only a limit: a sprite of another shape is fitted inside it instead of being
    // stretched.
    icon.GetObject().GetComponent<Image>()->SetKeepsAspect(true);
    return icon;
}

// The label is upright and keeps to one line.
Label& AddLine(const RectTransform& parent, std::string name, const Box& box, float fontSize) {
    // The text starts empty and is filled in by the caller or by a later refresh.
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

void ShowPrice(Label& label, int& shown, int price, int held) {
    // The exchange stores the new price and returns the old one, so the text is rebuilt only when
    // the number changes.
    if (std::exchange(shown, price) != price) label.SetText(std::to_string(price));
    // Set on every call, because the amount held can change while the price does not: a price of
    // 40 turns red when holdings fall from 50 to 30.
    label.SetColor(held < price ? PriceShort : Color::White);
}

}  // namespace

// ---- building

void WallScreenView::BuildSlots(SceneObject& layer) {
    // Only usable positions get a slot, so _slots may have gaps and its index says nothing about
    // column or row; FindSlot does the lookup.
    const WallLayout& layout = _wallManager->Layout();
    for (int column = 0; column < std::ssize(layout.Columns); ++column)
        for (const int row : {0, 1})
            if (layout.IsSlotUsable(column, row)) _slots.push_back(BuildSlot(layer, column, row));
}

WallScreenView::Slot WallScreenView::BuildSlot(SceneObject& layer, int column, int row) {
    constexpr float HighlightSeconds = 0.1f;
    Slot slot;
    slot.C = column;
    slot.R = row;
    RectTransform& rect = WallUiKit::Rect(layer, Format("WallSlot_{0}_{1}", column, row), {0, 0, 130, 140});
    // Captures the position rather than the slot, which is still a local here and is moved into
    // _slots afterwards. The camera can veto the click.
    const auto select = [this, column, row] {
        if (!_camera->SuppressClick()) SelectSlot(column, row, true);
    };
    // The button has no sprite and a clear colour: it only catches presses, and everything visible
    // is added beneath it.
    slot.Button = &WallUiKit::Btn(rect, nullptr, select, Color::Clear);
    rect.GetObject().AddComponent<WallCameraInput>().Owner = _camera;

    slot.Selection = &WallUiKit::Stretch(rect.GetObject(), "WallSelectionOutline");
    slot.Outline = &slot.Selection->GetObject().AddComponent<WallSlotOutline>();
    slot.Outline->SetCatchesPointers(false);
    // Starts invisible; RefreshOutline or StartCompletion raises the alpha.
    slot.SelectionFade = &AddFade(*slot.Selection, 0);
    // Holds the group's own pointer, not a reference to the slot, so it stays valid when the slot
    // is returned and when _slots grows.
    const auto fade = [group = slot.SelectionFade](float alpha) { group->SetAlpha(alpha); };
    // Built once and kept paused, so that selecting the slot only has to restart it.
    slot.HighlightTween = Tween::Between(*slot.Outline, 0.f, 1, HighlightSeconds, fade).Unscaled();
    slot.HighlightTween.Pause();

    slot.Plus = &AddLine(rect, "WallGhostPlus", {12, 7, 112, 152}, 108);
    slot.Plus->SetText("+");
    slot.Plus->SetColor(PlusGreen);
    slot.Plus->SetOverflow(Overflow::Show);
    BuildTag(slot);
    BuildBadge(slot);
    slot.Lock = &AddPlate(rect, "WallSlotLock", {45, 46, 40, 48}, _assets->LockIcon.Get());
    LayoutCard(slot);
    return slot;
}

// Builds a column three rows high: bricks and coins share the first two inside the cost block, and
// the level badge takes the third. The blocks are separate so that RefreshTag can hide cost and
// level independently.
void WallScreenView::BuildTag(Slot& slot) const {
    slot.Tag = &WallUiKit::Rect(slot.Button->GetObject(), "WallGhostCost", {0, 0, TagWidth, TagWidth});
    slot.TagFade = &AddFade(*slot.Tag, 0);

    slot.Cost = &WallUiKit::Rect(slot.Tag->GetObject(), "WallUpgradeCost", {0, 0, TagWidth, 2 * TagRowHeight});
    const RectTransform& cost = *slot.Cost;
    // Both pills are added before the icons and prices so that they lie behind them.
    slot.BrickPill = &AddPlate(cost, "BrickPill", {0, 0, TagWidth, TagRowHeight}, _assets->TagPill());
    slot.SoftPill =
        &AddPlate(cost, "SoftPill", {0, TagRowHeight + PillGap, TagWidth, TagRowHeight}, _assets->TagPill());
    slot.BrickIcon = &AddIcon(cost, "Brick", {6, 10, 28, 28}, _assets->Brick.Get());
    slot.SoftIcon = &AddIcon(cost, "Coin", {6, 58, 28, 28}, _assets->SoftIcon.Get());
    slot.Price = &AddLine(cost, "Price", {38, 0, 92, TagRowHeight}, TagFontSize);
    slot.SoftPrice = &AddLine(cost, "SoftPrice", {38, TagRowHeight, 92, TagRowHeight}, TagFontSize);

    slot.Level =
        &WallUiKit::Rect(slot.Tag->GetObject(), "WallLevelBadge", {0, 2 * TagRowHeight, TagWidth, TagRowHeight});
    slot.LevelText = &AddLine(*slot.Level, "Level", {0, 0, 124, TagRowHeight}, TagLevelFontSize);
    slot.Arrow = &AddIcon(*slot.Level, "UpgradeArrow", {0, 0, 48, 48}, _assets->UpgradeArrow());
}

// Builds two faces in the same box, the running timer and the claim tag. RefreshSlot shows one of
// them according to the job's state.
void WallScreenView::BuildBadge(Slot& slot) const {
    constexpr float SmallestTimeFont = 14;
    slot.Badge = &WallUiKit::Rect(slot.Button->GetObject(), "WallJobBadge", {3, 7, BadgeW, BadgeH});
    slot.BadgeFade = &AddFade(*slot.Badge, 1);

    slot.Timer = &WallUiKit::Rect(slot.Badge->GetObject(), "Timer", {0, 0, BadgeW, BadgeH});
    const RectTransform& timer = *slot.Timer;
    AddPlate(timer, "Pill", {11, 9, 159, 55}, _assets->TimerPill2() ? _assets->TimerPill2() : _assets->InfoPill.Get());
    // The mask starts with no width and UpdateTimer widens it. The bar inside has its full length
    // from the start, so progress uncovers it without distorting it.
    slot.TimerFillMask = &WallUiKit::Rect(timer.GetObject(), "Fill", {FillX, FillY, 0, FillH});
    slot.TimerFillMask->GetObject().AddComponent<RectMask>();
    AddPlate(*slot.TimerFillMask, "Bar", {0, 0, FillW, FillH}, _assets->FillPill(), TimerFill);
    slot.Time = &AddLine(timer, "Time", {66, 9, 98, 55}, TimeFont);
    slot.Time->SetMargins({2, 2, 4, 2});
    // Long times shrink to fit the pill, but not below the smallest font.
    slot.Time->SetAutomaticSize(SmallestTimeFont, TimeFont);
    AddIcon(timer, "Stopwatch", {-8, -3.4f, 74.8f, 74.8f}, _assets->TimerIcon.Get());

    slot.ClaimTag = &AddPlate(*slot.Badge, "Claim", {0, 0, BadgeW, BadgeH}, _assets->GreenButton.Get());
    RectTransform& caption = WallUiKit::Stretch(slot.ClaimTag->GetObject(), "Label", 8, 8, 4, 10);
    WallUiKit::Text(caption, Localization::GetTranslation("Wall.Claim"), TimeFont).SetWraps(false);
}

// ---- showing

WallScreenView::Slot* WallScreenView::FindSlot(int column, int row) {
    // The result points into _slots, so it must not be kept across a change to that vector. Null
    // means that the position has no slot.
    const auto found = std::ranges::find_if(_slots, [=](const Slot& slot) { return slot.IsAt(column, row); });
    return found == _slots.end() ? nullptr : &*found;
}

bool WallScreenView::IsRunning(int column, int row) const {
    return _wallManager->SlotJobState(column, row) == WallJobState::Running;
}
bool WallScreenView::IsReady(int column, int row) const {
    return _wallManager->SlotJobState(column, row) == WallJobState::Ready;
}

// Level 0 gives an empty text, and the highest level has a wording of its own without a number.
std::string WallScreenView::LevelLabel(int level) {
    if (level <= 0) return "";
    return level < WallBuildState::MaxState() ? Format(Localization::GetTranslation("Wall.Level"), level)
                                              : Localization::GetTranslation("Wall.TopLevel");
}

void WallScreenView::RefreshSlot(Slot& slot, bool isFree) {
    SceneObject& button = slot.Button->GetObject();
    // A slot whose column is not shown is switched off and left stale; it catches up on the first
    // refresh after it is shown again.
    button.SetActive(WallPreview::IsShown(slot.C));
    if (!button.IsActiveSelf()) return;

    const int level = _wallManager->State().Get(slot.C, slot.R);
    const WallJobState job = _wallManager->SlotJobState(slot.C, slot.R);
    const bool hasJob = job != WallJobState::None, isEmpty = level == 0;
    const bool isLocked = _wallManager->IsSlotLocked(slot.C, slot.R);
    // Besides selection, a job or an empty block makes the outline bright; a built block at rest
    // gets the faint one.
    RefreshOutline(slot, hasJob || isEmpty);
    slot.Attention = hasJob || (isEmpty && !isLocked);
    // Plus, lock and badge exclude one another: a job shows the badge, an empty slot without a job
    // shows the lock if locked and the plus if not, and a built block shows none of them.
    slot.Plus->GetObject().SetActive(!hasJob && isEmpty && !isLocked);
    Slot::Show(slot.Lock, !hasJob && isEmpty && isLocked);
    Slot::Show(slot.Badge, hasJob);
    RefreshTag(slot, level, isLocked, hasJob, isFree);
    if (!hasJob) return;

    button.SetSiblingIndex(std::ssize(_slots));  // The badge may be wider than its slot.
    Slot::Show(slot.Timer, job == WallJobState::Running);
    Slot::Show(slot.ClaimTag, job == WallJobState::Ready);
    if (job == WallJobState::Running) UpdateTimer(slot);
}

void WallScreenView::RefreshOutline(Slot& slot, bool isBright) const {
    constexpr float FaintAlpha = 0.35f, SelectedStroke = 6, Stroke = 4;
    const bool isSelected = slot.IsAt(_col, _row), isPulsing = slot.CompletionStart >= 0;
    // The resting look is stored before the pulse is advanced, because AdvanceCompletion blends
    // towards this colour and EndCompletion restores it.
    slot.RestOutlineVisible = true;
    slot.RestOutlineColor = isSelected ? CompletionGold : CompletionCyan.WithAlpha(isBright ? 1 : FaintAlpha);
    Slot::Show(slot.Selection, true);
    slot.Outline->SetStrokeWidth(isSelected ? SelectedStroke : Stroke);
    slot.Outline->SetColor(slot.RestOutlineColor);

    // Comes after the plain colour was set, so a refresh in the middle of a pulse does not
    // interrupt it for a frame.
    if (isPulsing) AdvanceCompletion(slot);
    if (!isSelected) {
        // The tween drives the same alpha, so it is stopped before the outline is made fully
        // visible.
        slot.HighlightTween.Pause();
        slot.SelectionFade->SetAlpha(1);
    } else if (!isPulsing && !slot.Selected) {
        // Runs only when the slot becomes selected, not on every refresh, or the outline would
        // keep fading in anew. A pulse under way already holds the alpha at 1.
        slot.HighlightTween.Restart();
    }
    // Updated last, since the test above needs the value from the previous refresh.
    slot.Selected = isSelected;
}

void WallScreenView::RefreshTag(Slot& slot, int level, bool isLocked, bool hasJob, bool isFree) {
    slot.EmptyBuildable = level == 0 && !isLocked && !hasJob;
    slot.HasLevel = level > 0;
    // A price is offered only where an upgrade could start: no job, not locked and below the top
    // level. Otherwise both amounts are taken as 0.
    slot.HasCost = !hasJob && !isFree && !isLocked && level < WallBuildState::MaxState();
    const int bricks = slot.HasCost ? _wallManager->CostBricks(slot.C, slot.R) : 0;
    const int coins = slot.HasCost ? _wallManager->CostSoft(slot.C, slot.R) : 0;
    const int heldBricks = _wallManager->Bricks(), heldCoins = _wallManager->Soft();
    slot.HasCoins = coins > 0;
    // Needs a built block, so an affordable empty slot shows its price without the arrow. With a
    // cost of 30 bricks and 5 coins, holding 30 and 5 is enough and 30 and 4 is not.
    slot.CanUpgrade = slot.HasLevel && slot.HasCost && heldBricks >= bricks && heldCoins >= coins;

    ShowPrice(*slot.Price, slot.CachedBricks, bricks, heldBricks);
    ShowPrice(*slot.SoftPrice, slot.CachedSoft, coins, heldCoins);
    // The text is rebuilt only when the level differs from the one last shown.
    if (std::exchange(slot.CachedState, level) != level) slot.LevelText->SetText(LevelLabel(level));
    Slot::Show(slot.Arrow, slot.CanUpgrade);
    Slot::Show(slot.Cost, slot.HasCost);
    Slot::Show(slot.Level, slot.HasLevel);
    Slot::Show(slot.SoftIcon, slot.HasCoins);
    Slot::Show(slot.SoftPill, slot.HasCoins);
    slot.SoftPrice->GetObject().SetActive(slot.HasCoins);
    Slot::Show(slot.Tag, slot.HasCost || slot.HasLevel);
    // Runs after the flags and visibility above are settled, so that the layout follows the new
    // state.
    LayoutCard(slot);
}

void WallScreenView::UpdateTimer(const Slot& slot) const {
    slot.Time->SetText(TimeLeftText(slot.C, slot.R));
    // The width is the finished share of the full bar: a quarter done uncovers a quarter of FillW.
    slot.TimerFillMask->SetSizeDelta({FillW * DoneFraction(slot.C, slot.R), FillH});
}

std::string WallScreenView::TimeLeftText(int column, int row) const {
    return WallUiKit::TimeLeftText(WallUiKit::SecondsLeft(_wallManager->SlotJobLeft(column, row).GetTicks()));
}

float WallScreenView::DoneFraction(int column, int row) const {
    const WallJob* job = _wallManager->JobAt(column, row);
    // With 600 ticks in total and 150 remaining the result is 0.75. No job, or a total below 1,
    // gives 0 and avoids dividing by zero; the clamp keeps an overdue job at 1.
    return job && job->TotalTicks >= 1 ? Clamp01(1 - float(job->RemainingTicks) / float(job->TotalTicks)) : 0;
}

// ---- claiming

void WallScreenView::ClaimAt(int column, int row) {
    // Checked before RunCommand raises _command, so a claim cannot start inside another command.
    if (!IsIdle()) return;
    RunCommand([&] {
        if (ClaimSlot(column, row)) FinishClaim();
    });
}

// Claims one slot without refreshing or giving haptic feedback; the caller does that, which lets
// Claim run it for several jobs in one command. It returns false, with no effect played, when the
// manager reports a negative result.
bool WallScreenView::ClaimSlot(int column, int row) {
    if (_wallManager->Claim(column, row) < 0) return false;
    _preview->SettleClaim(column, row);
    StartCompletion(column, row);
    PlayClaimEffect(this, column, row).Forget();
    return true;
}

void WallScreenView::StartCompletion(int column, int row) {
    Slot* slot = FindSlot(column, row);
    if (!slot) return;
    // Stops the selection fade, which would otherwise go on changing the alpha during the pulse.
    slot->HighlightTween.Pause();
    slot->SelectionFade->SetAlpha(1);
    // A start time of 0 or more marks a pulse under way, and -1 marks none. AdvanceCompletion has
    // to read the same unscaled clock.
    slot->CompletionStart = Clock::Current().GetUnscaledTime();
    // Applies the first step at once instead of leaving the old colour until the next update.
    AdvanceCompletion(*slot);
}

void WallScreenView::AdvanceCompletion(Slot& slot) {
    constexpr float PulseSeconds = 0.6f, Swell = 0.08f;
    // The position follows from the start time, not from counted steps, so the method may be
    // called at any rate, and twice in a frame without harm.
    const float t = float(Clock::Current().GetUnscaledTime() - slot.CompletionStart) / PulseSeconds;
    if (t >= 1) return EndCompletion(slot);
    Slot::Show(slot.Selection, true);
    // Half a sine wave: the scale is 1 at the start, 1.08 at t = 0.5 and back to 1 at the end.
    slot.Selection->SetLocalScale(vec3(1 + Swell * std::sin(std::numbers::pi_v<float> * t)));
    // The first half runs from gold to cyan, the second from cyan to the resting colour. At t =
    // 0.25 it is halfway to cyan; at t = 0.75 it is halfway from cyan to rest.
    slot.Outline->SetColor(t < 0.5f ? Lerp(CompletionGold, CompletionCyan, 2 * t)
                                    : Lerp(CompletionCyan, slot.RestOutlineColor, 2 * t - 1));
}

// Clears the start time, so that the next RefreshOutline no longer counts the slot as pulsing, and
// undoes the scale and colour of the last step.
void WallScreenView::EndCompletion(Slot& slot) {
    slot.CompletionStart = -1;
    slot.Selection->SetLocalScale(vec3(1));
    slot.Outline->SetColor(slot.RestOutlineColor);
    Slot::Show(slot.Selection, slot.RestOutlineVisible);
}

// This task is static so that it outlives the view: an effect that arrives late must go back to its pool.
Task<> WallScreenView::PlayClaimEffect(Ref<WallScreenView> view, int column, int row) {
    VFXFactory* factory = WallImpactFX::Factory();
    if (!factory || !view->_preview || !view->_previewRect) co_return;
    const WallPreview& preview = *view->_preview;
    // The midpoint of two corners of the slot, in fractions of the preview picture: (0.2, 0.1) and
    // (0.4, 0.1) give (0.3, 0.1).
    const vec2 foot = (preview.SlotViewportCorner(column, row, 0) + preview.SlotViewportCorner(column, row, 1)) / 2.f;
    const Rect picture = view->_previewRect->GetRect();
    // Turns the fraction into a point of the picture's rectangle and then into world space. With a
    // left edge at -200 and a width of 400, 0.3 becomes -80.
    const vec3 point = view->_previewRect->ToWorld({picture.min + foot * picture.GetSize(), 0});

    // Everything needed from the view is read by now; after this wait it may be gone, so it is
    // tested again before use.
    VFXInstance* effect = co_await factory->SpawnVFX(ClaimVfxKey, point, 1, &view->_root->GetObject());
    if (!effect) co_return;
    if (view && view->IsCurrent())
        view->PlaceClaimEffect(effect->GetObject(), point, column, row);
    else
        effect->Release();
}

void WallScreenView::PlaceClaimEffect(SceneObject& effect, const vec3& point, int column, int row) const {
    // Climbs from the view to its ancestor directly below _root, where the effect was spawned.
    // Placing the effect right after that ancestor puts it above this screen but below later
    // siblings. If there is no such ancestor, the order is left alone.
    const SceneObject* holder = &GetObject();
    while (holder && holder->GetParent() != &_root->GetObject()) holder = holder->GetParent();
    if (holder) effect.SetSiblingIndex(holder->GetSiblingIndex() + 1);
    effect.GetTransform().SetPositionAndRotation(point, NoRotation);

    if (const auto* particles = effect.GetComponentInChildren<UiParticles>()) {
        // Converts lengths in the preview picture to canvas units, since the two may be scaled
        // differently.
        const float toCanvas = _previewRect->GetScale().x / _hostCanvas->GetRoot().GetTransform().GetScale().x;
        // The slot's size is a fraction of the picture: 0.1 by 0.2 of a picture 1000 by 800 is 100
        // by 160 at equal scales. The longer side, 160, times 0.5 then gives a particle scale of
        // 80.
        const vec2 size = _preview->SlotViewportRect(column, row).GetSize() * _previewRect->GetSize() * toCanvas;
        particles->GetTransform().SetLocalScale(vec3(std::max(size.x, size.y) * ClaimVfxSlotScale));
    }
    if (auto* particles = effect.GetComponentInChildren<ParticleEffect>()) TryReload(*particles);
}

}  // namespace game
