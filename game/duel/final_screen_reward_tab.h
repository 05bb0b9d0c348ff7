#pragma once
// A line of the result: how much the duel has brought of one thing. The player may double it by a video.
#include <functional>
#include <string>

#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/items/placement_info.h"

namespace engine {
class Label;
}

namespace game {

class AdvertisementManager;
class Button;
class TokensManager;

namespace Legacy {

class FinalScreenRewardTab : public Component {
    REFLECTED(FinalScreenRewardTab, Component)
    static void Describe(Fields<FinalScreenRewardTab>& fields);

public:
    void Show(int32_t value);  // counts up to it
    void Show();               // without an amount

    struct Offer {
        int32_t itemId;
        std::string videoType;  // for the analytics
        PlacementInfo placement;
        std::function<bool()> canStartRewardedAd;
        std::function<void()> onDoubled;
    };
    // While there is a video. It gives as much again of the item.
    void ShowDouble(Offer offer);

protected:
    void OnCreate() override;

private:
    void Construct(AdvertisementManager& advertisementManager, TokensManager& tokensManager);
    void UpdateText(int32_t startAmount);
    Task<> TickWhileCounting();
    Task<> FollowAvailability();
    void DoubleReward();
    void CompleteReward(bool isCompleted);

    Ref<Label> _value;
    Ref<Button> _doubleButton;
    Ref<SceneObject> _doubleAvailable, _noDoubleAvailable;  // seen as long as there is a video or none

    AdvertisementManager* _advertisementManager = nullptr;
    TokensManager* _tokensManager = nullptr;
    int32_t _valueAmount = 0;
    Offer _offer;
    bool _haveDoubleReward = false;
    Subscription _onClick;
};

}  // namespace Legacy
}  // namespace game
