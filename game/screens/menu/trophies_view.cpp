/*
 * Plays a short animation of the change in cups since the last time it was shown. OnEnable hides
 * the view by scale and starts AnimateStat, which waits until nothing covers or competes with it,
 * counts from the old value to the new one, fades out and then tells the ArenaManager to update.
 */
#include "game/screens/menu/trophies_view.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/label.h"
#include "engine/ui/ui_tweens.h"
#include "game/progression/arena_manager.h"
#include "game/screens/loading_screen.h"
#include "game/services/scene_data/data_manager.h"
#include "game/ui/currency_animations_controller.h"
#include "game/ui/ui_manager.h"

namespace game {

REGISTER(TrophiesView)
void TrophiesView::Describe(Fields<TrophiesView>& fields) {
    fields("_delta", &TrophiesView::_delta)("_value", &TrophiesView::_value)("_icon", &TrophiesView::_icon);
    fields("_upSprite", &TrophiesView::_upSprite)("_downSprite", &TrophiesView::_downSprite);
    fields("_group", &TrophiesView::_group);
}

void TrophiesView::Construct(ArenaManager& arenaManager, DataManager& dataManager, UiManager& uiManager) {
    _arenaManager = &arenaManager;
    _dataManager = &dataManager;
    _uiManager = &uiManager;
}

void TrophiesView::OnEnable() {
    // The view stays at this zero scale when the cups haven't changed, because AnimateStat then
    // ends before scaling it up.
    GetTransform().SetLocalScale(glm::vec3(0));
    StartSequence(AnimateStat());
}

Task<> TrophiesView::AnimateStat() {
    co_await Until([this] { return !_uiManager->ContainsUiElement<LoadingScreen>(); });
    co_await NextFrame();  // by then the cups of the last duel fly
    co_await Until([this] {
        const auto* flights = _dataManager->GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID);
        // A missing controller counts as no flight, so the wait can't hang on it.
        return !flights || !flights->IsAnimate();
    });

    const int last = _arenaManager->LastTrophies(), current = _arenaManager->CurrentTrophies();
    if (last == current) co_return;
    // Going from 120 to 95 gives a red \"-25\" with the down sprite; a gain of 30 reads \"30\" in
    // white, without a plus.
    _delta->SetText(std::to_string(current - last));
    _delta->SetColor(current < last ? Color(1, 0, 0, 1) : Color(1, 1, 1, 1));
    _icon->SetSprite((current < last ? _downSprite : _upSprite).Get());
    _value->SetText(std::to_string(last));
    // The previous run faded the group to 0, so it has to be made visible again.
    _group->SetAlpha(1);
    co_await TweenSequence(*this)
        .Append(ScaleTo(GetTransform(), 1, 0.35f).With(Ease::OutBack, 1.5f))
        .Append(Tween::Between(*this, last, current, 0.7f, [this](int cups) { _value->SetText(std::to_string(cups)); }))
        .Append(FadeTo(*_group, 0, 0.4f).With(Ease::InQuad));
    _arenaManager->UpdateTrophies();
}

}  // namespace game
