#pragma once
#include "game/progression/cases/cases_config.h"
#include "game/ui/behaviours/behaviour.h"

namespace game {

// A step of the opening of a case. Its data is a CaseRewardStatus; any other data leaves the last status in place.
class CaseBehaviour : public Behaviour {
    REFLECTED(CaseBehaviour, Behaviour)
public:
    using DisplayList = std::vector<std::shared_ptr<ItemReward>>;

    void Initialize(DataRef data) override;

    // Returns new rewards that are only for showing: each item once with its total, the cards in the order in which
    // they came, then the coins, then the gems.
    static DisplayList BuildDisplayList(const CaseRewardStatus& status, const PlacementInfo& placement);

protected:
    CaseRewardStatus _caseRewardData;
};

}  // namespace game
