#pragma once
// What lies about on the player's side while he hides, and the cartridges that the opponent gets.
#include <vector>

#include "engine/base/map.h"
#include "engine/scene/component.h"
#include "game/core/weighted_random.h"
#include "game/duel/collectable_type.h"

namespace game {

class CurrencyManager;
class EnemyProfileManager;
class HealthAttribute;
class TokensManager;
struct WeightedCollectable;

namespace Legacy {

class Collectable;
class Magazine;
class Unit;

class Collectables : public Component {
    REFLECTED(Collectables, Component)
    static void Describe(Fields<Collectables>& fields);

public:
    // New ones in place of the old ones.
    void RefreshPlayerCollectables();
    // For his first turn, and for each later one. He has got one cartridge already.
    void SetEnemyAmmoStart();
    void SetEnemyAmmoRound();

    // Gives the player what he ran into. Answers how much.
    int32_t PickedUp(CollectableType type);

    // In this duel. The player gets them at its end.
    int32_t MoneyPickedUp() const { return _moneyPickedUp; }
    int32_t HardPickedUp() const { return _hardPickedUp; }

private:
    using Counts = Map<CollectableType, int32_t>;

    void Construct(CurrencyManager& currencyManager, TokensManager& tokensManager,
                   EnemyProfileManager& enemyProfileManager);
    Collectable& Get(CollectableType type);
    CollectableType PickWeightedCollectable(const std::vector<WeightedCollectable>& items, const Counts& spawned) const;
    bool IsAvailable(CollectableType type, const Counts& spawned) const;
    bool MeetsCondition(CollectableType type) const;
    bool CanSpawnHard() const;
    HealthAttribute& GetHealth() const;
    int32_t Heal(int32_t percent);
    Task<> PlayHealed();

    std::vector<Ref<Collectable>> templates;  // one of each type
    Ref<Magazine> _playerMagazine, _enemyMagazine;
    Ref<Unit> _player;

    const CurrencyManager* _currencyManager = nullptr;
    TokensManager* _tokensManager = nullptr;
    const EnemyProfileManager* _enemyProfileManager = nullptr;
    int32_t _moneyPickedUp = 0, _hardPickedUp = 0, _bulletPickedUp = 0;
    int32_t _hardSpawnedThisTurn = 0;
};

}  // namespace Legacy
}  // namespace game
