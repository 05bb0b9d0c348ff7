#pragma once
// 3D previews of what an offer gives.
#include "game/ui/buttons/button.h"
#include "game/ui/framework/data_view.h"

namespace engine {
class ParticleEffect;
}

namespace game {

class ItemReward;
class ItemsManager;
class StarterPackPreviewSpawner;
class WeaponPreviewSpawner;

// Shows the weapons of a reward one after another.
class OfferRewardPreview : public AbstractDataView {
    REFLECTED(OfferRewardPreview, AbstractDataView)
    static void Describe(Fields<OfferRewardPreview>& fields);

public:
    DataRef LastData() const override { return nullptr; }
    void Initialize(DataRef) override {}
    // Leaves out coins and gems. The preview stays empty when nothing else is there.
    void Initialize(const std::vector<std::shared_ptr<ItemReward>>& rewards);
    const std::vector<int32_t>& Weapons() const { return _weapons; }  // in the order in which they are shown

    void StartCycle();  // leaves a running cycle alone
    void StopCycle();
    void RestartCycle();  // only while it runs

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_itemsManager); }
    void AnimationComplete();
    void PlayByRarity(const Ref<ParticleEffect>& rare, const Ref<ParticleEffect>& epic) const;
    void UpdateVisibleState();
    Task<> Cycle(CancelToken token);

    std::vector<Ref<IndexButton>> _indexButtons;  // They only mark the current weapon.
    Ref<WeaponPreviewSpawner> _weaponPreviewSpawner;
    std::vector<Ref<AbstractDataView>> _views;  // of the current weapon's definition
    Ref<Transform> _icon;                       // pulses when the weapon has appeared
    Ref<ParticleEffect> _rareParticle, _epicParticle, _rareEndParticle, _epicEndParticle;  // each may be unset
    Ref<SceneObject> _mask;                                                                // seen once it has appeared
    bool _withAnimation = false;
    float _switchInterval = 3;  // seconds

    ItemsManager* _itemsManager = nullptr;
    CancelSource _cts;
    std::vector<int32_t> _weapons;
    bool _isCycleEnabled = false;
    int _currentIndex = 0;
};

// Shows the starter pack's own scene, whatever data it gets.
class StarterPackOfferRewardPreview : public AbstractDataView {
    REFLECTED(StarterPackOfferRewardPreview, AbstractDataView)
    static void Describe(Fields<StarterPackOfferRewardPreview>& fields);

public:
    DataRef LastData() const override { return nullptr; }
    void Initialize(DataRef data) override;

private:
    Ref<StarterPackPreviewSpawner> _starterPackPreviewSpawner;
};

}  // namespace game
