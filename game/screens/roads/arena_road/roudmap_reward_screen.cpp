/*
 * Adds up the amounts of a list of rewards by kind, shows the three sums and keeps them until the
 * popup closes. Initialize has to run before OnDisable, which reads the same sums again.
 */
#include "game/screens/roads/arena_road/roudmap_reward_screen.h"

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "game/core/ids/constants.h"
#include "game/items/rewards/rewards.h"
#include "game/screens/roads/road_parts.h"

namespace game {

REGISTER(RoudmapRewardScreen)
void RoudmapRewardScreen::Describe(Fields<RoudmapRewardScreen>& fields) {
    FIELDS(_softTextValue, _hardTextValue, _cardTextValue);
}

void RoudmapRewardScreen::Initialize(const std::vector<std::shared_ptr<IReward>>& rewards) {
    // Starting from zero keeps a second call from adding to the sums of the first. Soft currency
    // of 50 and 30 with 3 of another item shows x80, x0 and x3.
    _softValue = _hardValue = _cardValue = 0;
    for (const auto& reward : rewards) {
        const auto* item = Cast<ItemReward>(reward.get());
        if (!item) continue;
        if (item->ItemId().Id() == Constants::SoftCurrencyId)
            _softValue += item->Amount();
        else if (item->ItemId().Id() == Constants::HardCurrencyId)
            _hardValue += item->Amount();
        else
            _cardValue += item->Amount();
    }
    _softTextValue->SetText(Format("x{0}", _softValue));
    _hardTextValue->SetText(Format("x{0}", _hardValue));
    _cardTextValue->SetText(Format("x{0}", _cardValue));
}

void RoudmapRewardScreen::OnDisable() {
    AbstractScreen::OnDisable();
    // Only the two currencies fly, and the sum of the cards is just shown.
    Road::FlyToCounter(*_dataManager, Constants::HardCurrencyId, _hardValue, _hardTextValue->GetTransform());
    Road::FlyToCounter(*_dataManager, Constants::SoftCurrencyId, _softValue, _softTextValue->GetTransform());
}

}  // namespace game
