#pragma once
// Views of how strong an item is. With _isPlayerInfo off, a view shows the item at the level of the present opponent.
#include "engine/tween/tween.h"
#include "game/screens/cards/views/item_view.h"

namespace game {

class EnemyProfileManager;
class UpgradeManager;

// The number counts from its old value to the new one when the same item is shown again, as after an upgrade.
class CountingView : public AttributableNumberView {
    REFLECTED(CountingView, AttributableNumberView)
protected:
    template <class TNumber>
    void ShowValue(const IAttributable& item, TNumber value);

private:
    float _lastValue = 0;
    int32_t _lastItem = 0;
    Tween _tween;
};

class AttributableDamageView : public CountingView {
    REFLECTED(AttributableDamageView, CountingView)
    static void Describe(Fields<AttributableDamageView>& fields);

    void Construct(Needs needs) { needs(_enemyProfileManager); }
    void Show(const IAttributable& item) override;

    bool _isPlayerInfo = true;
    const EnemyProfileManager* _enemyProfileManager = nullptr;
};

class AttributableHeathView : public CountingView {
    REFLECTED(AttributableHeathView, CountingView)
    void Show(const IAttributable& item) override;
};

class AttributableAimView : public CountingView {
    REFLECTED(AttributableAimView, CountingView)
    void Show(const IAttributable& item) override;
};

class AttributablePowerView : public AttributableNumberView {
    REFLECTED(AttributablePowerView, AttributableNumberView)
    static void Describe(Fields<AttributablePowerView>& fields);

    void Construct(Needs needs) { needs(_enemyProfileManager); }
    void Show(const IAttributable& item) override;

    bool _isPlayerInfo = true;
    const EnemyProfileManager* _enemyProfileManager = nullptr;
};

// Players count levels from 1, saves from 0. The label is empty for an item that has no levels.
class AttributableAmountUpgradeLevelView : public AttributableView {
    REFLECTED(AttributableAmountUpgradeLevelView, AttributableView)
    static void Describe(Fields<AttributableAmountUpgradeLevelView>& fields);

    void Construct(Needs needs) { needs(_upgradeManager, _enemyProfileManager); }
    void Show(const IAttributable& item) override;
    int32_t GetLevel(const IAttributable& item) const;

    Ref<Label> _amountLabel;
    bool _isPlayerInfo = true;
    const UpgradeManager* _upgradeManager = nullptr;
    const EnemyProfileManager* _enemyProfileManager = nullptr;
};

}  // namespace game
