#pragma once
// The steps that count up the amount on one revealed card. Their data is the card's ItemReward, which the inventory
// already holds. The counts ignore the time scale, while the waits between them follow it.
#include <string>

#include "engine/tween/tween.h"
#include "game/items/rewards/rewards.h"
#include "game/ui/behaviours/behaviour.h"

namespace engine {
class ClipPlayer;
class Image;
class Label;
class Sprite;
}  // namespace engine

namespace game {

class BaseDataContainer;
class InventoriesManager;
class ItemsManager;
class UpgradeManager;

// What the steps of both kinds of cards have in common.
class AmountBehaviour : public Behaviour {
    REFLECTED(AmountBehaviour, Behaviour)
    static void Describe(Fields<AmountBehaviour>& fields);

public:
    void Initialize(DataRef data) override;

protected:
    void ShowAmount(int32_t amount) const;
    void PlayCountSound() const;

    Ref<BaseDataContainer> _baseDataContainer;  // the card's face
    Ref<Label> _amountLabel;
    float _duration = 0.5f;  // of each count, in seconds
    std::string _itemCount;  // the sound of each update of a count

    std::shared_ptr<ItemReward> _rewardData;
    Tween _tween;
};

// Counts up coins or gems.
class AmountAnimationRewardsBehaviour : public AmountBehaviour {
    REFLECTED(AmountAnimationRewardsBehaviour, AmountBehaviour)
public:
    // The label keeps what it shows, unless a view of the face writes it. A run that waits goes on waiting.
    void Interrupt() override;

private:
    Task<> Run(CancelToken token) override;
};

// Counts up the cards that came, presents a card that the player has for the first time, and then counts the owned cards
// towards the next upgrade. Afterwards the item is no longer marked as new.
class AmounCardAnimationRewardsBehaviour : public AmountBehaviour {
    REFLECTED(AmounCardAnimationRewardsBehaviour, AmountBehaviour)
    static void Describe(Fields<AmounCardAnimationRewardsBehaviour>& fields);

public:
    void Initialize(DataRef data) override;
    // Shows the final state, also when the step has finished.
    void Interrupt() override;

private:
    void Construct(Needs needs) { needs(_itemsManager, _inventoriesManager, _upgradeManager); }
    Task<> Run(CancelToken token) override;
    Task<> AnimateAmount(CancelToken token);
    Task<> PresentNewItem(CancelToken token);
    Task<> AnimateOwnedAmount(CancelToken token);
    Task<> Upgrade(CancelToken token);

    // Shows the state before the reward.
    void Update() const { ShowOwned(GetAmountBefore()); }
    void ShowOwned(int32_t owned) const;
    void ShowCount(int32_t owned, int32_t requirement) const;
    void FillBar(float from, float to, float seconds);
    void KillTweens() const;

    int32_t GetAmountAfter() const;
    int32_t GetAmountBefore() const { return GetAmountAfter() - _rewardData->Amount(); }
    int32_t GetRequirement() const;  // 0 for an item without upgrades
    bool IsNew() const;
    void RemoveNewMark() const;

    Ref<Label> _globalAmountLabel;
    Ref<SceneObject> _lock;  // has a ClipPlayer and an AlphaGroup
    Ref<SceneObject> _upgrade, _barUpgrade, _new;
    std::vector<Ref<ClipPlayer>> _upgradeAnimation;
    Ref<Image> _progress;
    Ref<Sprite> _activeBar, _passiveBar;
    std::string _spawnNewItem;  // the sound of a first card

    Tween _secondTween, _progressTween;
    CancelSource _cts;
    const ItemsManager* _itemsManager = nullptr;
    const InventoriesManager* _inventoriesManager = nullptr;
    const UpgradeManager* _upgradeManager = nullptr;
};

}  // namespace game
