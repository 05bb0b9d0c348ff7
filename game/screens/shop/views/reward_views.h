#pragma once
// Views of a ComplexReward. They ignore all other data.
#include "game/screens/shop/views/spawned_views.h"

namespace game {

class ComplexReward;
class OfferRewardPreview;

// Its views are slots: each shows one of the rewards, and those that are left over are hidden.
class ComplexRewardContainer : public BaseDataContainer {
    REFLECTED(ComplexRewardContainer, BaseDataContainer)
public:
    void Initialize(DataRef data) override;
};

// Makes one card for each reward: cases first, then other items, coins and gems.
class OffersComplexRewardView : public AbstractDataView {
    REFLECTED(OffersComplexRewardView, AbstractDataView)
    static void Describe(Fields<OffersComplexRewardView>& fields);

public:
    DataRef LastData() const override { return nullptr; }
    void Initialize(DataRef data) override;

private:
    void Construct(Needs needs) { needs(_assetsManager); }
    Task<> ProcessRewardsAsync(std::shared_ptr<ComplexReward> reward);
    const SpawnedViews::Contract& GetItemContract(int32_t itemId) const;

    Ref<SceneObject> _cardViewContext;            // the parent of the cards
    Ref<OfferRewardPreview> _offerRewardPreview;  // may be unset
    SpawnedViews::Contract _baseDataContainerContract, _moneyDataContainerContract, _gemsDataContainerContract,
        _caseDataContainerContract;

    AssetsManager* _assetsManager = nullptr;
    SpawnedViews _cards;
};

}  // namespace game
