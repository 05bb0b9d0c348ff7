// How the view binds and fills the upgrade popup, and what the popup's buttons do.
#include "engine/base/format.h"
#include "engine/base/scope_guard.h"
#include "engine/tasks/waits.h"
#include "game/core/localization/localization.h"
#include "game/screens/wall/kit/wall_ui_assets.h"
#include "game/screens/wall/wall_screen.h"
#include "game/screens/wall/wall_slot.h"
#include "game/services/device/haptic.h"
#include "game/ui/framework/ui_manager.h"
#include "game/wall_meta/wall_manager.h"
#include "game/wall_meta/wall_types.h"

namespace game {

namespace {

// Counted twice in ShowInstantCost: once in the room reserved for the gem and once as the gem's
// own offset. Both uses must agree or price and gem are no longer centred.
constexpr float InstantIconGap = 6;
constexpr Color AmountShort{1, 0, 0, 1}, DamageGain{106 / 255.f, 254 / 255.f, 12 / 255.f, 1};
// Indexed by the numeric value of the material, so a material beyond the third needs an entry
// here.
constexpr Color DamageTints[] = {
    {0.86f, 0.6f, 0.33f, 1}, {0.93f, 0.45f, 0.3f, 1}, {0.66f, 0.8f, 0.93f, 1}};  // by material

// The state component is added on first use, so a popup button needs no preparation before it is
// passed in.
void SetInteractable(Button& button, bool isInteractable) {
    auto* state = button.GetComponent<WallPopupButtonState>();
    if (!state) state = &button.GetObject().AddComponent<WallPopupButtonState>();
    state->SetInteractable(isInteractable, nullptr);
}

// A hidden button keeps its last interactable state; the state is written again whenever the
// button is shown.
void ShowButton(Button& button, bool isShown, bool isInteractable) {
    button.SetActive(isShown);
    if (isShown) SetInteractable(button, isInteractable);
}

// The job row has no amounts, and the row of bricks has none for coins.
void ShowAmount(Label* label, int price, int held) {
    if (!label) return;
    label->SetText(std::to_string(price));
    // Holding exactly the price is enough: 50 held against a price of 50 stays white, 49 turns
    // red.
    label->SetColor(held < price ? AmountShort : Color::White);
}

// Returns the tint of the material whose level reduces damage by the most similar percentage.
Color MaterialTint(float percent) {
    // DamageReduction gives a fraction while percent is already scaled by 100. A level that
    // reduces by 0.25 is 5 away from a percent of 30.
    const auto difference = [percent](int level) {
        return std::abs(WallTypes::DamageReduction(level) * 100 - percent);
    };
    // The search starts at level 1, and the strict comparison below lets the lower level win a
    // tie.
    int nearest = 1;
    for (int level = 2; level <= WallTypes::Count(); ++level)
        if (difference(level) < difference(nearest)) nearest = level;
    return DamageTints[int(WallTypes::Lower(nearest).Material)];
}

}  // namespace

// ---- showing and hiding

void WallScreenView::ShowPopup() {
    // A bound popup or a request still under way blocks a second request, so repeated calls do no
    // harm.
    if (!_popup && !_popupRequested && _uiManager) RequestPopup(this, *_uiManager).Forget();
}

// This task is static so that it outlives the view: a popup that arrives late must be hidden again.
Task<> WallScreenView::RequestPopup(Ref<WallScreenView> view, UiManager& ui) {
    // Tests the reference first because the view may be gone after any wait. It asks for any
    // selection, not the one that started the request, so choosing another slot meanwhile keeps
    // the popup wanted.
    const auto isWanted = [&view] { return view && view->IsCurrent() && view->_host && view->HasSelection(); };
    WallPopupView* popup = nullptr;
    {
        view->_popupRequested = true;
        // Clears the flag on every way out of this block, exceptions included; otherwise ShowPopup
        // would refuse all later requests. The view is tested again because it may have been
        // destroyed during the wait.
        const ScopeGuard requestEnds([&] {
            if (view) view->_popupRequested = false;
        });
        // Ends either with a popup or because nobody wants one any more; in the second case popup
        // may still be null.
        while (!popup && isWanted()) {
            popup = co_await ui.ShowUiElement<WallPopupView>(PopupContainer);
            if (!popup) co_await NextFrame();  // It is still loading for an earlier view.
        }
    }
    if (!popup) co_return;
    // Goes through the ui parameter rather than the view's own pointer, since the view may no
    // longer exist here.
    if (!isWanted()) co_return ui.HideUiElement(popup);
    // Binding comes first because the fill methods dereference _popup and need the label positions
    // saved by BindPopup.
    view->BindPopup(*popup);
    view->Refresh();
}

void WallScreenView::HidePopup() {
    // The pointer is copied before UnbindPopup clears it. Unbinding before hiding also drops the
    // container subscription, so that hiding does not come back through OnPopupContainerChanged,
    // which dereferences _popup.
    WallPopupView* popup = _popup.Get();
    UnbindPopup();
    if (popup && popup->IsShown()) _uiManager->HideUiElement(popup);
}

// Handles a popup that was hidden by something other than HidePopup. A change that leaves it shown
// is ignored; otherwise the binding is dropped and an inspection still open is closed with it.
void WallScreenView::OnPopupContainerChanged() {
    if (_popup->IsShown()) return;
    UnbindPopup();
    if (HasSelection() && !_closed) CloseInspection();
}

void WallScreenView::BindPopup(WallPopupView& popup) {
    constexpr float FirstAlpha = 0.25f, FadeSeconds = 0.12f;
    _popup = &popup;
    // The earlier tween holds the details group of the popup bound before, so it must not go on
    // running.
    _detailTween.Kill();
    if (const Ref<AlphaGroup> details = popup.Details()) {
        details->SetAlpha(FirstAlpha);
        const auto fade = [details](float alpha) { details->SetAlpha(alpha); };
        // Created once and left paused: the details stay at a quarter of full alpha until the
        // tween is played. Unscaled time keeps the fade going when game time is slowed or stopped.
        _detailTween = Tween::Between(*details, FirstAlpha, 1, FadeSeconds, fade).Unscaled();
        _detailTween.Pause();
    }
    // A sprite already set on the button is kept; the shared one only fills a gap.
    if (auto* image = popup.Rv().GetComponent<Image>(); image && !image->GetSprite())
        image->SetSprite(&_assets->PurpleRvButton());

    // Each subscription captures this view and is kept in _unlisten. UnbindPopup empties that, so
    // the popup stops calling a view that has let it go.
    const auto listen = [this](const Button& button, void (WallScreenView::*command)()) {
        _unlisten.Add(button.OnButtonClick.Subscribe([this, command](Button&) { (this->*command)(); }));
    };
    listen(popup.Dimmer(), &WallScreenView::CloseInspection);
    listen(popup.Confirm(), &WallScreenView::Confirm);
    listen(popup.Instant(), &WallScreenView::Instant);
    listen(popup.Rv(), &WallScreenView::Rv);
    listen(popup.Claim(), &WallScreenView::Claim);
    _unlisten.Add(popup.OnContainerChanged.Subscribe([this](UiElement&) { OnPopupContainerChanged(); }));

    // Inactive objects are searched too, since the button may be hidden at this moment. FillOffer
    // writes to this label without a null check, so the button must contain one.
    _confirmLabel = popup.Confirm().GetObject().GetComponentInChildren<Label>(Inactive::Include);
    // Must be read before FillPopup can shift the label for a free job; it is the position that
    // UnbindPopup puts back.
    _instantLabelPosition = popup.InstantLabel().GetAnchoredPosition();
    PrepareInstantCost();
    // Gives _activeRow a value from the start, as the methods that show durations and amounts
    // dereference it.
    UseRow(popup.JobRow());
    popup.Title().SetText(Localization::GetTranslation("Wall.NewBuilding"));
    _presentationKey = std::numeric_limits<int32_t>::min();
}

// Gives the popup back as it was found. The label position is restored while _popup is still set;
// otherwise the next BindPopup would record a shifted position as the normal one. Calling this
// with nothing bound is harmless.
void WallScreenView::UnbindPopup() {
    _unlisten = {};
    _detailTween.Kill();
    if (_popup) _popup->InstantLabel().SetAnchoredPosition(_instantLabelPosition);
    _popup = nullptr;
    _activeRow = nullptr;
    _confirmLabel = nullptr;
    _instantIcon = nullptr;
}

// The gem hangs on the right edge of the price, so that ShowInstantCost can centre the two together.
void WallScreenView::PrepareInstantCost() {
    Label& price = _popup->InstantCost();
    RectTransform& rect = price.GetRect();
    // Height and vertical position are remembered because ShowInstantCost rewrites the size and
    // position each time and changes only the horizontal part.
    _instantCostY = rect.GetAnchoredPosition().y;
    _instantCostH = rect.GetSize().y;
    price.SetAutomaticSize(false);
    price.SetAlign(TextAlign::Center, TextPlace::Middle);
    // With anchor and pivot both in the middle, a horizontal position of 0 centres the price in
    // its parent, which the arithmetic in ShowInstantCost relies on.
    rect.SetAnchor(vec2(0.5f)).SetPivot(vec2(0.5f));
    // The first child with an image is taken as the gem. Without one _instantIcon stays null and
    // the price is centred alone.
    for (const auto& child : price.GetObject().GetChildren()) {
        const auto* gem = child->GetComponent<Image>();
        if (!gem) continue;
        _instantIcon = &gem->GetRect();
        _instantIconY = _instantIcon->GetAnchoredPosition().y;
        _instantIcon->SetAnchor({1, 0.5f}).SetPivot({0, 0.5f});
        break;
    }
}

// ---- filling

void WallScreenView::UseRow(const WallPopupView::Row& row) {
    // Exactly one of the three rows is left active. _activeRow points into the popup, so
    // UnbindPopup has to clear it.
    for (const WallPopupView::Row* each : {&_popup->BricksRow(), &_popup->CashRow(), &_popup->JobRow()})
        each->Root().SetActive(each == &row);
    _activeRow = &row;
}

void WallScreenView::FillPopup() {
    const WallJobState job = _wallManager->SlotJobState(_col, _row);
    const bool hasJob = job != WallJobState::None, isRunning = job == WallJobState::Running;
    const int level = _wallManager->State().Get(_col, _row);
    // A job knows the level it is building; without one the card previews the next level. If that
    // equals the current level, the arrow is hidden and the second card shows no gain.
    const int target = hasJob ? _wallManager->SlotJobTarget(_col, _row) : _wallManager->NextState(_col, _row);
    FillCard(_popup->Before(), level, false);
    FillCard(_popup->After(), target, target != level);
    _popup->Arrow().SetActive(target != level);

    // An open slot without a job keeps the button visible even when the upgrade is not possible
    // now; it is then only disabled.
    ShowButton(_popup->Confirm(), !hasJob && !_wallManager->IsSlotLocked(_col, _row),
               IsIdle() && _wallManager->CanUpgrade(_col, _row));
    ShowButton(_popup->Instant(), isRunning, IsIdle());
    ShowButton(_popup->Rv(), isRunning, IsIdle() && _wallManager->CanHalveWithRvAt(_col, _row));
    ShowButton(_popup->Claim(), job == WallJobState::Ready, IsIdle());

    const bool isFree = hasJob && _wallManager->IsTutorialJobAt(_col, _row);
    _popup->InstantCost().GetObject().SetActive(!isFree);
    // A free job hides its price, so the label moves to height 0 instead of leaving room for it.
    _popup->InstantLabel().SetAnchoredPosition({_instantLabelPosition.x, isFree ? 0 : _instantLabelPosition.y});
    if (hasJob)
        FillJob();
    else
        FillOffer(level);
}

void WallScreenView::FillOffer(int level) {
    const bool isTop = level >= WallBuildState::MaxState();
    const bool isOffered = !isTop && !_wallManager->IsSlotLocked(_col, _row);
    const int coins = _wallManager->CostSoft(_col, _row);
    _confirmLabel->SetText(level == 0 ? Localization::GetTranslation("Wall.Build")
                           : isTop    ? Localization::GetTranslation("Wall.MaxLevel")
                                      : Localization::GetTranslation("Meta.Upgrade"));
    // The top level and a locked slot use the row without amounts. An offer with 0 coins gets the
    // bricks row, and one with 1 coin or more gets the row with both.
    UseRow(!isOffered ? _popup->JobRow() : coins < 1 ? _popup->BricksRow() : _popup->CashRow());
    _activeRow->DurationGroup().SetActive(isOffered);
    _activeRow->DurationCaption().SetText(Localization::GetTranslation("Wall.TimeToBuild"));
    _activeRow->Duration().SetText(WallUiKit::BuildTimeText(_wallManager->CostSeconds(_col, _row)));
    ShowDuration(0);
    ShowAmount(_activeRow->BrickAmount(), _wallManager->CostBricks(_col, _row), _wallManager->Bricks());
    ShowAmount(_activeRow->SoftAmount(), coins, _wallManager->Soft());
}

void WallScreenView::FillJob() {
    UseRow(_popup->JobRow());
    _activeRow->DurationGroup().SetActive(true);
    _activeRow->DurationCaption().SetText(Localization::GetTranslation("Wall.TimeLeft"));
    if (IsRunning(_col, _row)) return ShowRunningJob();
    _activeRow->Duration().SetText(Localization::GetTranslation("Wall.Ready"));
    ShowDuration(1);
}

// Writes only what changes as time passes, and expects the job row to be active already.
void WallScreenView::ShowRunningJob() {
    ShowInstantCost();
    _activeRow->Duration().SetText(TimeLeftText(_col, _row));
    ShowDuration(DoneFraction(_col, _row));
    SetInteractable(_popup->Instant(), IsIdle());
}

void WallScreenView::ShowInstantCost() {
    Label& price = _popup->InstantCost();
    price.SetText(std::to_string(_wallManager->GemsToSkipAt(_col, _row)));
    const float gemRoom = _instantIcon ? _instantIcon->GetSize().x + InstantIconGap : 0;
    // Rounded up so that the text is never a fraction wider than its box.
    price.GetRect().SetSizeDelta({std::ceil(price.GetPreferredSize().x), _instantCostH});
    // Shifts the price left by half the gem's room. A price 40 wide with a gem 30 wide reserves 36
    // and sits at -18, spanning -38 to 2; the gem then spans 8 to 38, so the pair is centred on 0.
    price.GetRect().SetAnchoredPosition({-gemRoom / 2, _instantCostY});
    if (_instantIcon) _instantIcon->SetAnchoredPosition({InstantIconGap, _instantIconY});
}

// The fill is a mask over a bar of full length.
void WallScreenView::ShowDuration(float fraction) const {
    RectTransform* fill = _activeRow->DurationFill();
    if (!fill) return;
    const auto& children = fill->GetObject().GetChildren();
    const auto* bar = children.empty() ? nullptr : Cast<RectTransform>(&children.front()->GetTransform());
    // Only the mask changes width, so the bar is uncovered rather than squeezed: 0.5 of a bar 200
    // wide gives 100. The first child must be that bar; without children the width is 0.
    fill->SetSize(Axis::Horizontal, bar ? fraction * bar->GetSize().x : 0);
}

void WallScreenView::FillCard(const WallPopupView::Card& card, int level, bool isGain) const {
    // A level can mix materials, so the lower model takes the material of the bottom course and
    // the upper model that of the top one.
    constexpr int LowestCourse = 0, HighestCourse = 15;
    card.Name().SetText(WallTypes::Name(level));
    card.Level().SetText(level > 0 ? Format(Localization::GetTranslation("Wall.Level"), level) : "");
    Sprite* icon = WallTypes::Icon(level);
    card.Art().SetSprite(icon);
    card.Art().SetEnabled(icon);
    // The models stand in for a missing icon. Level 0 without an icon shows neither.
    const bool showsModels = level >= 1 && !icon;
    for (const auto& [model, course] :
         {std::pair(&card.ModelLower(), LowestCourse), {&card.ModelUpper(), HighestCourse}}) {
        model->GetObject().SetActive(showsModels);
        if (showsModels) model->SetMaterial(WallBuildState::MaterialAt(level, course));
    }

    const float percent = WallBuildState::ReductionForState(level) * 100;
    // Leaves early so that no reduction reads as a white 0 and never reaches MaterialTint, which
    // would give it the tint of some level.
    if (percent <= 0) {
        card.Damage().SetText(Format(Localization::GetTranslation("Wall.Damage"), 0));
        return card.Damage().SetColor(Color::White);
    }
    WallUiKit::SetReductionText(card.Damage(), percent, false);
    card.Damage().SetColor(!_assets->PopupDialog() ? MaterialTint(percent) : isGain ? DamageGain : Color::White);
}

// ---- commands

// The view is refreshed however the command ends.
void WallScreenView::RunCommand(const std::function<void()>& command) {
    // The failure is held back until _command is cleared and the view refreshed, then passed on to
    // the caller.
    std::exception_ptr failure;
    _command = true;
    try {
        command();
    } catch (...) {
        failure = std::current_exception();
    }
    _command = false;
    Refresh();
    if (failure) std::rethrow_exception(failure);
}

void WallScreenView::Confirm() {
    if (!IsIdle() || !HasSelection() || _wallManager->JobAt(_col, _row)) return;
    // The button may have been enabled on figures that no longer hold, so the view is brought up
    // to date instead.
    if (!_wallManager->CanUpgrade(_col, _row)) return Refresh();
    RunCommand([this] { _wallManager->StartUpgrade(_col, _row); });
}

void WallScreenView::Instant() {
    if (!IsIdle() || !HasSelection() || !IsRunning(_col, _row)) return;
    if (_wallManager->Gems() < _wallManager->GemsToSkipAt(_col, _row)) return _popup->ShowNotEnoughGems().Forget();
    // Column and row are copied so that the pulse goes to the slot whose job was skipped, even if
    // the selection changes during the command.
    RunCommand([this, column = _col, row = _row] {
        if (_wallManager->SkipWithGems(column, row) && IsReady(column, row)) StartCompletion(column, row);
    });
}

void WallScreenView::Rv() {
    if (!IsIdle() || !HasSelection() || !_wallManager->CanHalveWithRvAt(_col, _row)) return;
    // Set before the manager is called: if the callback came at once, OnRvDone would clear the
    // flag first and a later assignment would leave it on. The slot is stored too, since the
    // selection may move before the callback.
    _rvPending = true;
    _rvColumn = _col;
    _rvRow = _row;
    Refresh();
    // The manager shortens the job whether or not the view is still there.
    _wallManager->HalveWithRv(_rvColumn, _rvRow, [view = Ref<WallScreenView>(this)](bool isWatched) {
        if (view && view->IsCurrent() && view->IsActiveAndEnabled()) view->OnRvDone(isWatched);
    });
}

void WallScreenView::OnRvDone(bool isWatched) {
    _rvPending = false;
    Refresh();
    // Halving usually leaves time on the job; only one that is finished by it gets the completion
    // pulse.
    if (isWatched && _wallManager->SlotRvUsed(_rvColumn, _rvRow) && IsReady(_rvColumn, _rvRow))
        StartCompletion(_rvColumn, _rvRow);
}

// Without a selected slot this claims every finished job.
void WallScreenView::Claim() {
    if (!IsIdle()) return;
    // A selected slot limits the claim to itself: if it is not ready, nothing else is claimed in
    // its place.
    if (HasSelection()) {
        if (IsReady(_col, _row)) ClaimAt(_col, _row);
        return;
    }
    if (!_wallManager->AnyReady()) return;
    RunCommand([this] {
        bool hasClaimed = false;
        // Counts down so that a claimed job leaving the list does not shift those still to be
        // visited.
        for (int i = _wallManager->JobCount() - 1; i >= 0; --i) {
            const WallJob& job = *_wallManager->Jobs()[i];
            // The compound assignment calls ClaimSlot for every finished job; a short-circuiting
            // test on hasClaimed would stop after the first success.
            if (job.RemainingTicks <= 0) hasClaimed |= ClaimSlot(job.Column, job.Row);
        }
        if (hasClaimed) FinishClaim();
    });
}

// Called once per command, so claiming several jobs gives one haptic. Slot columns start at 0, so
// -1 matches none of them, and the refresh at the end of RunCommand already sees the selection
// gone.
void WallScreenView::FinishClaim() {
    _col = -1;
    Haptic::CollectHaptic();
}

}  // namespace game
