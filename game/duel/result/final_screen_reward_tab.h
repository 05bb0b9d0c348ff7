#pragma once
// A line of the result screen shows how much the duel has brought of one thing. The player may double it by a video.
#include <functional>
#include <string>

#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/items/inventories/placement_info.h"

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
    Event<bool> OnRewardVideoWatched;  // (whether the player has got the video's reward)

    // A line that offers no video needs no managers.
    void SetManagers(AdvertisementManager& advertisementManager, TokensManager& tokensManager);

    // Shows the line, which counts up to the value. The offer's id names the line's video in the analytics.
    void Show(int32_t value, std::string offerId);
    void Show();  // for a line without an amount
    void Hide();

    // Offers a video that gives the same amount of the item again. From then on `check` is asked each second whether a
    // video is available. A tap does nothing while `canStartRewardedAd` returns false. `onShown` is called after the
    // doubling.
    void ShowDouble(bool available, std::function<bool()> check, std::function<void()> onShown, int32_t rewardItemId,
                    PlacementInfo placement, std::function<bool()> canStartRewardedAd);
    bool HaveDoubleReward() const { return _haveDoubleReward; }

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { _haveDoubleReward = false; }

private:
    void UpdateText(int32_t startAmount);
    void ShowAvailability(bool available);
    void StartFollowingAvailability();
    Task<> FollowAvailability();
    void DoubleReward();
    void CompleteReward(bool completed);

    Ref<Label> _value;
    Ref<Button> _doubleButton;            // or none, on a line that can't be doubled
    Ref<SceneObject> _doubleAvailable;    // shown while there is a video
    Ref<SceneObject> _noDoubleAvailable;  // shown while there is none

    AdvertisementManager* _advertisementManager = nullptr;
    TokensManager* _tokensManager = nullptr;
    int32_t _valueAmount = 0;
    std::string _offerId;
    int32_t _rewardItemId = 0;
    PlacementInfo _rewardPlacementInfo;
    bool _haveDoubleReward = false;
    std::function<bool()> _checkFunk, _canStartRewardedAd;
    std::function<void()> _onShown;
    SequenceId _following = 0;
};

}  // namespace Legacy
}  // namespace game
