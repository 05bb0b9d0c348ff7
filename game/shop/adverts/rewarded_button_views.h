#pragma once
// Components for a button that plays a rewarded video.
#include <string>

#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

class AdvertisementManager;

// Shows one look while a video is ready and another while none is.
class AdRewardAvailableController : public Component {
    REFLECTED(AdRewardAvailableController, Component)
    static void Describe(Fields<AdRewardAvailableController>& fields);

protected:
    void OnEnable() override;

private:
    static constexpr double RefreshSeconds = 3;

    void Construct(Needs needs) { needs(_advertisementManager); }
    void Refresh();
    Task<> KeepRefreshing(CancelToken token);

    Ref<SceneObject> _adAvailable, _adNoAvailable;
    AdvertisementManager* _advertisementManager = nullptr;
};

// Tells the publisher's analytics each time that the button appears.
class RVButtonShowEvent : public Component {
    REFLECTED(RVButtonShowEvent, Component)
    static void Describe(Fields<RVButtonShowEvent>& fields);

protected:
    void OnEnable() override;

private:
    std::string _rewardType;
};

}  // namespace game
