#include "game/screens/roads/trophies_view.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/label.h"
#include "engine/ui/ui_tweens.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/ui/framework/ui_manager.h"
#include "game/ui/loading/loading_screen.h"

namespace game {

REGISTER(TrophiesView)
void TrophiesView::Describe(Fields<TrophiesView>& fields) {
    FIELDS(_delta, _value, _icon, _upSprite, _downSprite, _group);
}

void TrophiesView::OnEnable() {
    GetTransform().SetLocalScale(glm::vec3(0));
    StartSequence(AnimateStat());
}

Task<> TrophiesView::AnimateStat() {
    co_await Until([this] { return !_uiManager->ContainsUiElement<LoadingScreen>(); });
    co_await NextFrame();  // by then the cups of the last duel fly
    co_await Until([this] {
        const auto* flights = _dataManager->GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID);
        return !flights || !flights->IsAnimate();
    });

    const int last = _arenaManager->LastTrophies(), current = _arenaManager->CurrentTrophies();
    if (last == current) co_return;
    _delta->SetText(std::to_string(current - last));
    _delta->SetColor(current < last ? Color(1, 0, 0, 1) : Color(1, 1, 1, 1));
    _icon->SetSprite((current < last ? _downSprite : _upSprite).Get());
    _value->SetText(std::to_string(last));
    _group->SetAlpha(1);
    co_await TweenSequence(*this)
        .Append(ScaleTo(GetTransform(), 1, 0.35f).With(Ease::OutBack, 1.5f))
        .Append(Tween::Between(*this, last, current, 0.7f, [this](int cups) { _value->SetText(std::to_string(cups)); }))
        .Append(FadeTo(*_group, 0, 0.4f).With(Ease::InQuad));
    _arenaManager->UpdateTrophies();
}

}  // namespace game
