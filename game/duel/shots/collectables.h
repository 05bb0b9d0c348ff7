#pragma once
// What lies about on the player's side while he hides, and the cartridges that the opponent gets.
#include <vector>

#include "engine/base/map.h"
#include "engine/scene/component.h"
#include "engine/space/math.h"
#include "game/duel/collectable_type.h"
#include "game/duel/currency_config.h"

namespace game {

class CurrencyManager;
class DataManager;
class EnemyProfileManager;
class HealthAttribute;
class TokensManager;

namespace Legacy {

class Collectable;
class CollectablePool;
class Magazine;
class Unit;

class Collectables : public Component {
    REFLECTED(Collectables, Component)
    static void Describe(Fields<Collectables>& fields);

public:
    // Lays out new ones in place of the old ones.
    void RefreshPlayerCollectables();
    // These give him cartridges for his first turn, and for each later one. He has one already.
    void SetEnemyAmmoStart();
    void SetEnemyAmmoRound();

    // Gives the player what he ran into, and writes the amount into the pickup's Value.
    void PickedUp(Collectable& collectable);
    // Whether another gem may appear in this turn.
    bool CanSpawnHard() const;

    // In this duel. The player gets them at its end.
    int32_t MoneyPickedUp() const { return _moneyPickedUp; }
    int32_t HardPickedUp() const { return _hardPickedUp; }

protected:
    void OnCreate() override;

private:
    using Counts = Map<CollectableType, int32_t>;

    void Construct(Needs needs) { needs(_currencyManager, _dataManager, _tokensManager, _enemyProfileManager); }
    void SpawnCollectables();
    static std::vector<vec3> GetSpawnPoints(float min, float max, size_t count);
    int32_t Give(CollectableType type);  // returns the amount
    CollectableType PickWeightedCollectable(const std::vector<WeightedCollectable>& items, const Counts& spawned) const;
    bool IsAvailable(CollectableType type, const Counts& spawned) const;
    bool MeetsCondition(CollectableType type) const;
    HealthAttribute& GetHealth() const;
    int32_t Heal(int32_t percent);
    Task<> PlayHealed();

    Ref<Magazine> _playerMagazine, _enemyMagazine;
    Ref<Unit> _player;

    const CurrencyManager* _currencyManager = nullptr;
    DataManager* _dataManager = nullptr;
    TokensManager* _tokensManager = nullptr;
    const EnemyProfileManager* _enemyProfileManager = nullptr;
    Ref<CollectablePool> _pool;
    SpawnCollectablesSettings _spawnCollectablesSettings;
    std::vector<WeightedCollectable> _enemyAmmoPool;
    int32_t _moneyPickedUp = 0, _hardPickedUp = 0, _bulletPickedUp = 0;
    int32_t _hardSpawnedThisTurn = 0;
};

}  // namespace Legacy
}  // namespace game
