/*
 * Takes one upgrade popup from request through binding and filling to release. ShowPopup notes the
 * slot and requests the view, BindPopup connects its buttons, and OnBound tells the owner that
 * FillPopup can now do its work. FillPopup reads the manager's state and lays out either an offer
 * or a job; while the job runs, UpdateJob renews the texts and OnUpdate moves the bar. A column of
 * -1 means that no popup is wanted, which the request checks before it binds. The button commands
 * read the slot when they are pressed, so one bound view can serve several slots in turn.
 */
#include "game/screens/wall/wall_popup_controller.h"

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/tasks/waits.h"
#include "game/core/localization/localization.h"
#include "game/screens/wall/kit/wall_ui_assets.h"
#include "game/screens/wall/kit/wall_ui_kit.h"
#include "game/screens/wall/wall_commands.h"
#include "game/screens/wall/wall_hashes.h"
#include "game/ui/framework/ui_manager.h"
#include "game/wall_meta/wall_manager.h"
#include "game/wall_meta/wall_types.h"

namespace game {

REGISTER(WallPopupController)

namespace {

constexpr UiLayers PopupContainer = UiLayers::Screens;
constexpr float InstantIconGap = 6;
constexpr Color AmountShort{1, 0, 0, 1}, DamageGain{106 / 255.f, 254 / 255.f, 12 / 255.f, 1};
constexpr Color DamageTints[] = {
    {0.86f, 0.6f, 0.33f, 1}, {0.93f, 0.45f, 0.3f, 1}, {0.66f, 0.8f, 0.93f, 1}};  // by material

void SetInteractable(Button& button, bool isInteractable) {
    // The state component is added on first use and found again on later calls.
    auto* state = button.GetComponent<WallPopupButtonState>();
    if (!state) state = &button.GetObject().AddComponent<WallPopupButtonState>();
    state->SetInteractable(isInteractable, nullptr);
}

void ShowButton(Button& button, bool isShown, bool isInteractable) {
    button.SetActive(isShown);
    if (isShown) SetInteractable(button, isInteractable);
}

// The job row has no amounts, and the row of bricks has none for coins.
void ShowAmount(Label* label, int price, int held) {
    if (!label) return;
    label->SetText(std::to_string(price));
    // Holding exactly the price is enough, so 100 held for a price of 100 stays white.
    label->SetColor(held < price ? AmountShort : Color::White);
}

// Returns the tint of the material whose level reduces damage by the most similar percentage.
Color MaterialTint(float percent) {
    const auto difference = [percent](int level) {
        return std::abs(WallTypes::DamageReduction(level) * 100 - percent);
    };
    int nearest = 1;
    for (int level = 2; level <= WallTypes::Count(); ++level)
        if (difference(level) < difference(nearest)) nearest = level;
    return DamageTints[int(WallTypes::Lower(nearest).Material)];
}

}  // namespace

void WallPopupController::Initialize(WallCommands& commands, WallUiAssets& assets) {
    _commands = &commands;
    _assets = &assets;
}

// ---- showing and hiding

void WallPopupController::ShowPopup(int column, int row) {
    _col = column;
    _row = row;
    // With a popup bound, only the slot changes here, and the new contents come with the next
    // FillPopup. A request that is under way serves the new slot as well.
    if (!_popup && !_popupRequested) RequestPopup(this, *_uiManager).Forget();
}

// This task is static so that it outlives the controller: a popup that arrives late must be hidden again.
Task<> WallPopupController::RequestPopup(Ref<WallPopupController> controller, UiManager& ui) {
    const auto isWanted = [&controller] { return controller && controller->HasSlot(); };
    WallPopupView* popup = nullptr;
    {
        controller->_popupRequested = true;
        // The guard clears the flag however the wait ends. Its block closes before the binding, so
        // listeners of OnBound already find the request finished.
        const ScopeGuard requestEnds([&] {
            if (controller) controller->_popupRequested = false;
        });
        while (!popup && isWanted()) {
            popup = co_await ui.ShowUiElement<WallPopupView>(PopupContainer);
            if (!popup) co_await NextFrame();  // It is still loading for an earlier view.
        }
    }
    if (!popup) co_return;
    // HidePopup may have run while the view was loading, or the controller may be gone.
    if (!isWanted()) co_return ui.HideUiElement(popup);
    controller->BindPopup(*popup);
    controller->OnBound.Raise();
}

void WallPopupController::HidePopup() {
    // Clearing the column first makes a pending request give up. Unbinding before hiding drops the
    // subscription, so that hiding the view here is not taken for the player leaving.
    _col = -1;
    WallPopupView* popup = _popup.Get();
    UnbindPopup();
    if (popup && popup->IsShown()) _uiManager->HideUiElement(popup);
}

void WallPopupController::OnPopupContainerChanged() {
    // A view that is still shown has not been closed, so the binding stays.
    if (_popup->IsShown()) return;
    UnbindPopup();
    if (HasSlot()) OnLeft.Raise();
}

void WallPopupController::BindPopup(WallPopupView& popup) {
    constexpr float FirstAlpha = 0.25f, FadeSeconds = 0.12f;
    _popup = &popup;
    _detailTween.Kill();
    if (const Ref<AlphaGroup> details = popup.Details()) {
        details->SetAlpha(FirstAlpha);
        const auto fade = [details](float alpha) { details->SetAlpha(alpha); };
        _detailTween = Tween::Between(*details, FirstAlpha, 1, FadeSeconds, fade).Unscaled();
        // The fade waits at its start until FillPopup restarts it, so the details do not fade in
        // before they have contents.
        _detailTween.Pause();
    }
    if (auto* image = popup.Rv().GetComponent<Image>(); image && !image->GetSprite())
        image->SetSprite(&_assets->PurpleRvButton());

    // All subscriptions go into _unlisten, so that UnbindPopup can drop them in one step.
    const auto listen = [this](const Button& button, std::function<void()> command) {
        _unlisten.Add(button.OnButtonClick.Subscribe([command = std::move(command)](Button&) { command(); }));
    };
    // The dimmer only reports the wish to leave. Hiding the popup is up to whoever listens.
    listen(popup.Dimmer(), [this] { OnLeft.Raise(); });
    listen(popup.Confirm(), [this] { _commands->Confirm(_col, _row); });
    listen(popup.Instant(), [this] {
        // Instant returns false only when gems are lacking, so an ignored press shows no message.
        if (!_commands->Instant(_col, _row)) _popup->ShowNotEnoughGems().Forget();
    });
    listen(popup.Rv(), [this] { _commands->Rv(_col, _row); });
    listen(popup.Claim(), [this] {
        if (HasSlot())
            _commands->Claim(_col, _row);
        else
            _commands->ClaimAll();
    });
    _unlisten.Add(popup.OnContainerChanged.Subscribe([this](UiElement&) { OnPopupContainerChanged(); }));

    _confirmLabel = popup.Confirm().GetObject().GetComponentInChildren<Label>(Inactive::Include);
    // FillPopup may move this label, so its place is kept here for UnbindPopup to put back.
    _instantLabelPosition = popup.InstantLabel().GetAnchoredPosition();
    PrepareInstantCost();
    // A row has to be active from the start, because OnUpdate can reach ShowDuration before the
    // first FillPopup, and that reads _activeRow without a check.
    UseRow(popup.JobRow());
    popup.Title().SetText(Localization::GetTranslation("Wall.NewBuilding"));
    // The reset key differs from the slot's hash in practice, so the first FillPopup starts the
    // fade.
    _presentationKey = std::numeric_limits<int32_t>::min();
}

void WallPopupController::UnbindPopup() {
    _unlisten = {};
    _detailTween.Kill();
    if (_popup) _popup->InstantLabel().SetAnchoredPosition(_instantLabelPosition);
    _popup = nullptr;
    // The row belongs to the view, so the pointer must not outlive the binding.
    _activeRow = nullptr;
    _confirmLabel = nullptr;
    _instantIcon = nullptr;
}

// The gem hangs on the right edge of the price, so that ShowInstantCost can centre the two together.
void WallPopupController::PrepareInstantCost() {
    Label& price = _popup->InstantCost();
    RectTransform& rect = price.GetRect();
    _instantCostY = rect.GetAnchoredPosition().y;
    _instantCostH = rect.GetSize().y;
    // ShowInstantCost sets the width itself from the text, so automatic sizing is turned off.
    price.SetAutomaticSize(false);
    price.SetAlign(TextAlign::Center, TextPlace::Middle);
    rect.SetAnchor(vec2(0.5f)).SetPivot(vec2(0.5f));
    for (const auto& child : price.GetObject().GetChildren()) {
        const auto* gem = child->GetComponent<Image>();
        if (!gem) continue;
        _instantIcon = &gem->GetRect();
        _instantIconY = _instantIcon->GetAnchoredPosition().y;
        // The anchor is the middle of the price's right edge and the pivot the middle of the gem's
        // left edge, so the gem's x is simply the gap between them.
        _instantIcon->SetAnchor({1, 0.5f}).SetPivot({0, 0.5f});
        break;
    }
}

// ---- filling

void WallPopupController::UseRow(const WallPopupView::Row& row) {
    for (const WallPopupView::Row* each : {&_popup->BricksRow(), &_popup->CashRow(), &_popup->JobRow()})
        each->Root().SetActive(each == &row);
    _activeRow = &row;
}

void WallPopupController::FillPopup() {
    if (!_popup) return;
    // The details fade in again when another slot is selected or a level has changed.
    const int32_t presentation = ((_col * 10 + _row) * 397) ^ HashLevels(_wallManager->State());
    if (std::exchange(_presentationKey, presentation) != presentation) _detailTween.Restart();

    const WallJobState job = _wallManager->SlotJobState(_col, _row);
    const bool hasJob = job != WallJobState::None, isRunning = job == WallJobState::Running;
    const int level = _wallManager->State().Get(_col, _row);
    // With a job the second card shows what is being built, otherwise the next level. If that
    // equals the present level, the arrow is hidden.
    const int target = hasJob ? _wallManager->SlotJobTarget(_col, _row) : _wallManager->NextState(_col, _row);
    FillCard(_popup->Before(), level, false);
    FillCard(_popup->After(), target, target != level);
    _popup->Arrow().SetActive(target != level);

    // Confirm stays visible but disabled while the upgrade is not possible or a command is
    // running. A job or a lock hides it.
    ShowButton(_popup->Confirm(), !hasJob && !_wallManager->IsSlotLocked(_col, _row),
               _commands->IsIdle() && _wallManager->CanUpgrade(_col, _row));
    ShowButton(_popup->Instant(), isRunning, _commands->IsIdle());
    ShowButton(_popup->Rv(), isRunning, _commands->IsIdle() && _wallManager->CanHalveWithRvAt(_col, _row));
    ShowButton(_popup->Claim(), job == WallJobState::Ready, _commands->IsIdle());

    const bool isFree = hasJob && _wallManager->IsTutorialJobAt(_col, _row);
    _popup->InstantCost().GetObject().SetActive(!isFree);
    // A tutorial job shows no gem price, so the label moves to height 0 to use the space.
    _popup->InstantLabel().SetAnchoredPosition({_instantLabelPosition.x, isFree ? 0 : _instantLabelPosition.y});
    if (hasJob)
        FillJob();
    else
        FillOffer(level);
}

void WallPopupController::FillOffer(int level) {
    const bool isTop = level >= WallBuildState::MaxState();
    const bool isOffered = !isTop && !_wallManager->IsSlotLocked(_col, _row);
    const int coins = _wallManager->CostSoft(_col, _row);
    _confirmLabel->SetText(level == 0 ? Localization::GetTranslation("Wall.Build")
                           : isTop    ? Localization::GetTranslation("Wall.MaxLevel")
                                      : Localization::GetTranslation("Meta.Upgrade"));
    // At the top level or on a locked slot the job row is used with its duration hidden. Otherwise
    // a price below one coin picks the row that has no amount for coins.
    UseRow(!isOffered ? _popup->JobRow() : coins < 1 ? _popup->BricksRow() : _popup->CashRow());
    _activeRow->DurationGroup().SetActive(isOffered);
    _activeRow->DurationCaption().SetText(Localization::GetTranslation("Wall.TimeToBuild"));
    _activeRow->Duration().SetText(WallUiKit::BuildTimeText(_wallManager->CostSeconds(_col, _row)));
    ShowDuration(0);
    ShowAmount(_activeRow->BrickAmount(), _wallManager->CostBricks(_col, _row), _wallManager->Bricks());
    ShowAmount(_activeRow->SoftAmount(), coins, _wallManager->Soft());
}

void WallPopupController::FillJob() {
    UseRow(_popup->JobRow());
    _activeRow->DurationGroup().SetActive(true);
    _activeRow->DurationCaption().SetText(Localization::GetTranslation("Wall.TimeLeft"));
    // FillJob also serves a job that is ready, which gets a full bar and a fixed text instead of a
    // countdown.
    if (IsRunning()) return ShowRunningJob();
    _activeRow->Duration().SetText(Localization::GetTranslation("Wall.Ready"));
    ShowDuration(1);
}

bool WallPopupController::IsRunning() const {
    return HasSlot() && _wallManager->SlotJobState(_col, _row) == WallJobState::Running;
}

void WallPopupController::UpdateJob() {
    if (_popup && IsRunning()) ShowRunningJob();
}

void WallPopupController::OnUpdate() {
    // The bar moves in each frame, while the texts wait for UpdateJob. IsRunning comes first
    // because JobAt is dereferenced without a check.
    if (_popup && IsRunning()) ShowDuration(_wallManager->JobAt(_col, _row)->DoneShare());
}

void WallPopupController::ShowRunningJob() {
    // Both callers have checked IsRunning, so the job is there.
    const WallJob& job = *_wallManager->JobAt(_col, _row);
    ShowInstantCost();
    _activeRow->Duration().SetText(WallUiKit::TimeLeftText(WallUiKit::SecondsLeft(job.RemainingTicks)));
    ShowDuration(job.DoneShare());
    SetInteractable(_popup->Instant(), _commands->IsIdle());
}

void WallPopupController::ShowInstantCost() {
    Label& price = _popup->InstantCost();
    price.SetText(std::to_string(_wallManager->GemsToSkipAt(_col, _row)));
    const float gemRoom = _instantIcon ? _instantIcon->GetSize().x + InstantIconGap : 0;
    // Rounding up keeps the label from being narrower than its text.
    price.GetRect().SetSizeDelta({std::ceil(price.GetPreferredSize().x), _instantCostH});
    // The price moves left by half the room that the gem takes. With a price 80 wide, a gem 40
    // wide and the gap of 6, the centre lies at -23: the price runs from -63 to 17 and the gem
    // from 23 to 63.
    price.GetRect().SetAnchoredPosition({-gemRoom / 2, _instantCostY});
    if (_instantIcon) _instantIcon->SetAnchoredPosition({InstantIconGap, _instantIconY});
}

// The fill is a mask over a bar of full length.
void WallPopupController::ShowDuration(float fraction) const {
    RectTransform* fill = _activeRow->DurationFill();
    if (!fill) return;
    const auto& children = fill->GetObject().GetChildren();
    const auto* bar = children.empty() ? nullptr : Cast<RectTransform>(&children.front()->GetTransform());
    // A share of 0.25 over a bar 400 wide opens the mask to 100. The bar keeps its own length, so
    // it is uncovered and not stretched. Without a bar the mask closes.
    fill->SetSize(Axis::Horizontal, bar ? fraction * bar->GetSize().x : 0);
}

void WallPopupController::FillCard(const WallPopupView::Card& card, int level, bool isGain) const {
    constexpr int LowestCourse = 0, HighestCourse = 15;
    card.Name().SetText(WallTypes::Name(level));
    card.Level().SetText(level > 0 ? Format(Localization::GetTranslation("Wall.Level"), level) : "");
    Sprite* icon = WallTypes::Icon(level);
    card.Art().SetSprite(icon);
    card.Art().SetEnabled(icon);
    // The two models stand in for a missing icon. They take the materials of courses 0 and 15, so
    // a level that mixes materials can show both.
    const bool showsModels = level >= 1 && !icon;
    for (const auto& [model, course] :
         {std::pair(&card.ModelLower(), LowestCourse), {&card.ModelUpper(), HighestCourse}}) {
        model->GetObject().SetActive(showsModels);
        if (showsModels) model->SetMaterial(WallBuildState::MaterialAt(level, course));
    }

    const float percent = WallBuildState::ReductionForState(level) * 100;
    // Without a reduction the text is a plain white zero, since MaterialTint would still pick the
    // tint of some level.
    if (percent <= 0) {
        card.Damage().SetText(Format(Localization::GetTranslation("Wall.Damage"), 0));
        return card.Damage().SetColor(Color::White);
    }
    WallUiKit::SetReductionText(card.Damage(), percent, false);
    // Without the dialog asset the colour follows the material. With it, a gain gets the green
    // tint and the rest stays white.
    card.Damage().SetColor(!_assets->PopupDialog() ? MaterialTint(percent) : isGain ? DamageGain : Color::White);
}

}  // namespace game
