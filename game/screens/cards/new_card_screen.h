#pragma once
// The screen of one weapon or garment. The player upgrades the card here, by one level or by all that he can pay for,
// and puts it on. An upgrade is paid and saved in one step when he taps; the effects that follow only show it.
#include "engine/base/map.h"
#include "engine/tween/tween.h"
#include "game/screens/cards/item_screen.h"
#include "game/services/assets/asset_contract.h"

namespace engine {
class AlphaGroup;
class ClipPlayer;
class Image;
class Label;
class ParticleEffect;
class Sprite;
}  // namespace engine

namespace game {

class AssetsManager;
class CardsPowerView;
class ComplexReward;
class DatabaseManager;
class IPrice;
class InventoriesManager;
class NotEnoughCardsFloatingAnimation;
class ProgressManager;
class PurchasesManager;
class RewardsManager;
class TokensManager;
class UpgradeManager;

class NewCardScreen : public ItemScreen {
    REFLECTED(NewCardScreen, ItemScreen)
    static void Describe(Fields<NewCardScreen>& fields);

public:
    void Initialize(DataRef data) override;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    enum class Upgrade { OneLevel, Max };
    static constexpr float NotEnoughCardsFlashDuration = 0.15f;  // seconds of each fade

    void Construct(Needs needs) {
        needs(_upgradeManager, _purchasesManager, _rewardsManager, _progressManager);
        needs(_assetsManager, _tokensManager, _databaseManager, _inventoriesManager);
    }
    bool CanPurchase(std::shared_ptr<IPrice> price) const;

    Task<> ItemsChange();
    Task<> UpdateView();
    void ShowUpgradeButtons(const ItemData& card);
    Task<> ShowExperience(std::shared_ptr<ComplexReward> reward);

    Task<> HandleUpgradeButtonClick();
    Task<> HandleMaxUpgradeButtonClick();
    bool TryPay(std::shared_ptr<IPrice> currency, std::shared_ptr<IPrice> cards);
    void GrantReward(const ItemData& card, std::shared_ptr<ComplexReward> reward);
    void CountUpgrades(int32_t levels);

    // `requirement` is the number of cards that were paid.
    Task<> PlayUpgrade(Upgrade upgrade, int32_t requirement);
    void SetUpgrading(Upgrade upgrade, bool isUpgrading);
    void DrainCards(int32_t requirement);
    void FlyExperience();

    Task<> ShowNotEnoughCards();
    void FlashCardsProgressBarAndText();
    void SetCardsProgressAndTextAlpha(float alpha);
    vec3 GetActiveUpgradeButtonPosition() const;

    std::vector<Ref<SceneObject>> _disableUpgradeButtons;  // shown at the card's last level
    std::vector<Ref<Button>> _upgradeButtons, _maxUpgradeButtons;
    Ref<SceneObject> _onlyUpgrade, _onlyMaxUpgrade;    // shown while the card is equipped
    Ref<SceneObject> _equipUpgrade, _equipMaxUpgrade;  // shown while it isn't
    Ref<SceneObject> _maxButtonsGroups;                // shown when at least two levels are affordable
    Ref<Image> _bg;
    Ref<Sprite> _maxBGSprite, _mainBGSprite;  // with and without that group
    float _maxBGSize = 0, _mainBGSize = 0;    // the heights with and without it
    Ref<Label> _expValue, _cardValue;
    Ref<Image> _progress;
    Ref<ParticleEffect> _progressParticle;
    Ref<ClipPlayer> _animation;
    std::vector<Ref<SceneObject>> _upgradeProgress, _maxUpgradeProgress;  // shown while an upgrade plays
    std::vector<Ref<Image>> _upgradeProgressBar, _maxUpgradeProgressBar;
    std::vector<Ref<ParticleEffect>> _upgradeParticle, _maxUpgradeParticle;
    Ref<Button> _upgradeClose;
    std::vector<Ref<AlphaGroup>> _canvasGroups;               // dimmed while an upgrade plays
    Map<const Type*, Ref<ParticleEffect>> _upgradeParticles;  // by the class of the rarity
    Ref<CardsPowerView> _powerView;
    std::string _soundUpgradeID, _startUpgrade, _endUpgrade;
    AddressableInstantiateContract<NotEnoughCardsFloatingAnimation> _noCardsAnimationContract;

    int32_t _rewardValue = 0;  // the experience that flies to its counter
    bool _isUpgrading = false;
    bool _isUpdateDue = false;  // Items have changed, and the view doesn't show it yet.
    Tween _tween, _notEnoughCardsFlashTween;

    UpgradeManager* _upgradeManager = nullptr;
    PurchasesManager* _purchasesManager = nullptr;
    RewardsManager* _rewardsManager = nullptr;
    const ProgressManager* _progressManager = nullptr;
    AssetsManager* _assetsManager = nullptr;
    TokensManager* _tokensManager = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    const InventoriesManager* _inventoriesManager = nullptr;
};

// Its upgrades count as those of a weapon.
class NewWeaponCardScreen : public NewCardScreen {
    REFLECTED(NewWeaponCardScreen, NewCardScreen)
};

// Returns which of the two screens shows this item.
const Type& GetCardScreenType(const ItemData& item);

}  // namespace game
