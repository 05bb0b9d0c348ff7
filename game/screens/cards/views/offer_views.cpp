/*
 * Shows an offer's advertised power and the time it has left. The timer view takes the timer's id
 * from the offer in Initialize, and then each second tick reads the remaining time afresh, until
 * OnDisable drops the subscription.
 */
#include "game/screens/cards/views/offer_views.h"

#include <algorithm>

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/ui/label.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/services/timers/timer_manager.h"
#include "game/shop/offers/offers_config.h"

namespace game {

REGISTER(AttributableOfferPowerView)

void AttributableOfferPowerView::Show(const IAttributable& item) { Write(item.GetValue<StaticsTag, PowerAttribute>()); }

REGISTER(AttributableRealTimerView)
void AttributableRealTimerView::Describe(Fields<AttributableRealTimerView>& fields) { FIELDS(_timerText); }

void AttributableRealTimerView::Initialize(DataRef data) {
    const auto* offer = data.As<OfferData>();
    if (!offer) return;
    const auto* timer = offer->GetAttribute<StaticsTag, TimerAttribute>();
    _timerId = timer ? timer->Id() : TimerRef();
    // The callback holds this view, so OnDisable must drop the subscription.
    _tick = _timerManager->OnSecondTick.Subscribe([this] { OnSecondTick(); });
}

void AttributableRealTimerView::OnDisable() {
    AbstractItemView::OnDisable();
    _tick = {};
}

void AttributableRealTimerView::OnSecondTick() {
    // A timer that has run out shows "0m", not a negative time.
    const TimeSpan left = std::max(_timerManager->TimeLeft(_timerId), TimeSpan());
    // Days count as hours: one day, two hours and five minutes give "26h 5m".
    const int hours = ToInteger(left.GetTotalHours());
    _timerText->SetText(hours < 1 ? Format("{0}m", left.GetMinutes()) : Format("{0}h {1}m", hours, left.GetMinutes()));
}

}  // namespace game
