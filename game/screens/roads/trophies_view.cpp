/*
 * Plays the badge once each time it is enabled. OnEnable shrinks it to nothing and waits for the
 * loading screen to go, then AnimateStat waits for the cups to be claimed, plays the pop, the
 * count and the fade, and finally calls UpdateTrophies. A version number ties the waits together:
 * a newer run or OnDisable raises it, and the older run then stops.
 */
#include "game/screens/roads/trophies_view.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/label.h"
#include "engine/ui/ui.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/ids/constants.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/screens/shell/popups/popups_controller.h"
#include "game/services/scene_data/data_manager.h"
#include "game/ui/framework/ui_manager.h"
#include "game/ui/loading/loading_screen.h"

namespace game {

REGISTER(TrophiesView)
void TrophiesView::Describe(Fields<TrophiesView>& fields) { FIELDS(_delta, _value, _icon, _upSprite, _downSprite); }

void TrophiesView::OnEnable() {
    _currencyAnimationsController =
        _dataManager->GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID);
    // The label is registered under the cups' currency here and has to be taken out again in
    // OnDisable with the same pair.
    if (_currencyAnimationsController)
        _currencyAnimationsController->AddCurrencyViewTransform(Constants::TrophiesCurrencyId, _value->GetRect());
    _value->SetText(std::to_string(_arenaManager->LastTrophies()));
    GetTransform().SetLocalScale(glm::vec3(0));
    AnimateAfterLoading().Forget();
}

void TrophiesView::OnDisable() {
    // This also ends a run that still waits for the cups, since its condition tests the number.
    ++_animationVersion;
    if (_currencyAnimationsController)
        _currencyAnimationsController->RemoveCurrencyViewTransform(Constants::TrophiesCurrencyId, _value->GetRect());
    // The animation ends with an alpha of 0, so the next showing needs it back at 1.
    GetGroup().SetAlpha(1);
    GetTransform().SetLocalScale(glm::vec3(0));
    _tween.Kill();
}

Task<> TrophiesView::AnimateAfterLoading() {
    const auto isLoaded = [this] { return !_uiManager->ContainsUiElement<LoadingScreen>(); };
    if (!isLoaded()) co_await Until(isLoaded, UntilDisabled());
    co_await AnimateStat();
}

bool TrophiesView::IsCupsClaimed() const {
    const auto* director = _dataManager->GetData<PopupsController>(PopupsController::DataID);
    return director && director->IsCupsClaimed();
}

Task<> TrophiesView::AnimateStat() {
    const int version = ++_animationVersion;
    const auto isStale = [this, version] { return version != _animationVersion; };
    if (!IsCupsClaimed()) co_await Until([&] { return isStale() || IsCupsClaimed(); });
    if (isStale()) co_return;

    const int last = _arenaManager->LastTrophies(), current = _arenaManager->CurrentTrophies();
    // Without a change nothing is played, and the scale of zero from OnEnable keeps the badge out
    // of sight.
    if (last == current) co_return;
    ShowDelta(current - last);
    GetGroup().SetAlpha(1);
    GetTransform().SetLocalScale(glm::vec3(0));
    const auto showCups = [this](int cups) {
        _value->SetText(std::to_string(cups));
        Ui::Current().layout.Rebuild(_delta->GetRect());
    };
    // The old sequence must end first, or two of them would drive the same scale and text.
    _tween.Kill();
    // The steps run one after another: 0.35 s to pop up, 0.7 s to count, 0.4 s to fade, 1.45 s in
    // all.
    _tween = TweenSequence(*this)
                 .Append(ScaleTo(GetTransform(), 1, 0.35f).With(Ease::OutBack, 1.5f))
                 .Append(Tween::Between(*this, last, current, 0.7f, showCups).With(Ease::OutQuad))
                 .Append(FadeTo(GetGroup(), 0, 0.4f).With(Ease::InQuad));
    co_await _tween;
    if (!isStale()) _arenaManager->UpdateTrophies();
}

// From 120 to 95 cups the text is "-25"; a gain of 30 reads "30", without a plus sign. Without an
// icon the colour stays as it is too.
void TrophiesView::ShowDelta(int delta) {
    _delta->SetText(std::to_string(delta));
    if (_icon) {
        _delta->SetColor(delta < 0 ? Color(1, 0, 0, 1) : Color(1, 1, 1, 1));
        _icon->SetSprite((delta < 0 ? _downSprite : _upSprite).Get());
    }
    Ui::Current().layout.Rebuild(_delta->GetRect());
}

// Adds the group on first use, so the object need not bring one.
AlphaGroup& TrophiesView::GetGroup() const {
    AlphaGroup* group = GetComponent<AlphaGroup>();
    return group ? *group : GetObject().AddComponent<AlphaGroup>();
}

}  // namespace game
