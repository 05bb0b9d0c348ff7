#pragma once
#include "game/ui/framework/ui_element.h"

namespace game {

class CasesManager;
class IReward;
class RewardsManager;

// Announces the shotgun's case, and with `isAll` also the launcher's. It grants them when it closes, once for each
// Initialize. A case that already waits in the queue counts as granted.
class SecondaryRewardScreen : public AbstractScreen {
    REFLECTED(SecondaryRewardScreen, AbstractScreen)
    static void Describe(Fields<SecondaryRewardScreen>& fields);

public:
    void Initialize(bool isAll);

protected:
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_rewardsManager, _casesManager); }
    void Grant(const std::shared_ptr<IReward>& reward);

    Ref<SceneObject> _roket;
    std::shared_ptr<IReward> _shotgunCase, _roketCase;

    bool _isAll = false;
    bool _isGrantDue = false;
    RewardsManager* _rewardsManager = nullptr;
    const CasesManager* _casesManager = nullptr;
};

}  // namespace game
