#pragma once
#include "engine/ui/label.h"
#include "game/ui/framework/ui_element.h"

namespace game {

class IReward;

// This popup sums up rewards of the arena road that were granted without the road. When it closes, the coins and gems
// fly to their counters.
class RoudmapRewardScreen : public AbstractScreen {
    REFLECTED(RoudmapRewardScreen, AbstractScreen)
    static void Describe(Fields<RoudmapRewardScreen>& fields);

public:
    // Every item other than coins and gems counts as cards. Rewards that are no items are left out.
    void Initialize(const std::vector<std::shared_ptr<IReward>>& rewards);

protected:
    void OnDisable() override;

private:
    Ref<Label> _softTextValue, _hardTextValue, _cardTextValue;
    int _softValue = 0, _hardValue = 0, _cardValue = 0;
};

}  // namespace game
