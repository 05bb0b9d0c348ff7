#pragma once
// Views of what only offers have.
#include "game/screens/cards/views/item_view.h"
#include "game/services/timers/timer_config.h"

namespace game {

class TimerManager;

// Shows the power that an offer advertises.
class AttributableOfferPowerView : public AttributableNumberView {
    REFLECTED(AttributableOfferPowerView, AttributableNumberView)
    void Show(const IAttributable& item) override;
};

// Shows how long an offer lasts, from the next second on and until the view is disabled. It never remembers its data.
class AttributableRealTimerView : public AbstractItemView {
    REFLECTED(AttributableRealTimerView, AbstractItemView)
    static void Describe(Fields<AttributableRealTimerView>& fields);

public:
    void Initialize(DataRef data) override;

private:
    void Construct(Needs needs) { needs(_timerManager); }
    void OnDisable() override;
    void OnSecondTick();

    Ref<Label> _timerText;
    TimerRef _timerId;
    Subscription _tick;
    TimerManager* _timerManager = nullptr;
};

}  // namespace game
