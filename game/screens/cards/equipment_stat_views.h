#pragma once
// These views show how strong the player is. Each is an attribute store whose template gives it equipment slots,
// characteristics and an UpdateStatFromEquipmentHandler that adds them up. Without that handler a view waits for ever.
#include "engine/tween/tween.h"
#include "game/core/attributes/attribute_handler.h"

namespace engine {
class AlphaGroup;
class Image;
class Label;
class ParticleEffect;
class Sprite;
}  // namespace engine

namespace game {

class EnemyProfileManager;
class EquipmentsManager;
class ItemsManager;
class ProgressManager;
class UnitsManager;
class UpgradeManager;

class EquipmentStatView : public AttributableComponent {
    REFLECTED(EquipmentStatView, AttributableComponent)
public:
    virtual void UpdateStat() = 0;

protected:
    void OnEnable() override { Begin().Forget(); }
    // Subscribes to the changes of the equipment. It is called after each enable, once the store has its sums.
    virtual void Listen() = 0;
    Task<> UpdateWhenValid();

    // These throw when the value is missing.
    template <class TAttribute>
    float GetSum() const;
    float GetBasicHealth() const;

    EquipmentsManager* _equipmentsManager = nullptr;

private:
    void Construct(Needs needs) { needs(_equipmentsManager, _upgradeManager, _unitsManager); }
    Task<> Begin();
    bool IsValid() const;

    UpgradeManager* _upgradeManager = nullptr;
    const UnitsManager* _unitsManager = nullptr;
};

// The player's power is his basic health plus the power of what he wears.
class CardsPowerView : public EquipmentStatView {
    REFLECTED(CardsPowerView, EquipmentStatView)
    static void Describe(Fields<CardsPowerView>& fields);

public:
    void UpdateStat() override;
    // Pops up, counts through the change that the last UpdateStat made, and fades out.
    void AnimateStat();

protected:
    void OnDisable() override;
    void Listen() override;

private:
    void Construct(Needs needs) { needs(_progressManager); }
    void UpdateStatForLevel();
    void ShowCount(int power);
    AlphaGroup& GetFader();

    Ref<Label> _power, _delta;
    bool _nonAnimated = false;  // Such a view is always seen. An animated one is seen only while it animates.
    Ref<ParticleEffect> _particleSystem;
    Ref<Image> _icon;  // optional
    Ref<Sprite> _upSprite, _downSprite;

    float _lastValue = 0, _lastDelta = 0;
    float _playerBasicHealth = 0;  // as it was at the last update
    Tween _tween;

    ProgressManager* _progressManager = nullptr;
};

// Shows the damage of the player's best weapon, his health and his aim.
class CardsStatView : public EquipmentStatView {
    REFLECTED(CardsStatView, EquipmentStatView)
    static void Describe(Fields<CardsStatView>& fields);

public:
    void UpdateStat() override;

protected:
    void Listen() override;

private:
    void Construct(Needs needs) { needs(_itemsManager, _enemyProfileManager); }

    Ref<Label> _damage, _aim, _health;

    const ItemsManager* _itemsManager = nullptr;
    const EnemyProfileManager* _enemyProfileManager = nullptr;
};

}  // namespace game
