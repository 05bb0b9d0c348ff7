#pragma once
// The opponent's turn to shoot. He waits a moment, aims at the player or at his cover, and fires, until his magazine is
// empty or the duel ends the turn.
#include "game/duel/collectable_type.h"
#include "game/duel/fighters/unit.h"

namespace game {
class ConnectionManager;
class Device;
class EnemyEquipmentController;
class EnemyProfileManager;
class EquipmentsManager;
class InventoriesManager;
}  // namespace game

namespace game::Legacy {

class Bullets;
class GameManager;
class HPPanel;
class Magazine;
class PlayerHiding;
class PlayerScanner;
class SquareJoystick;

class EnemyShooting : public Component {
    REFLECTED(EnemyShooting, Component)
    static void Describe(Fields<EnemyShooting>& fields);

public:
    Event<bool> OutOfAmmo;  // (whether it is the player's magazine), which is always false here

    struct Aim {
        vec3 target{0};
        float aimToPlayer = 0;   // from 0 to 1: how well he knows where the player is
        bool smartShot = false;  // He guesses a place with high cover, because he has not seen the player yet.
    };

    // The duel calls these in this order: the first one once, and the others in each of his turns.
    void SetStartState(int32_t difficulty);  // from 0 to 100
    void StartShootingPhase();               // when he takes his place
    void CanShoot();                         // when the countdown is over
    void EndShootingPhase();

    // Makes him shoot better the healthier the player is. A player without cups is spared that.
    void RecalculateDifficult();
    static float SmartShotChance();
    Aim GetShootTarget();

    bool IsPlayerVisible();        // If so, he also remembers the time.
    void CheckPlayerVisibility();  // When he sees the player, he may decide to aim at the chest next.
    void UpdatePlayerLastSeenTime();
    float GetTimeSincePlayerLastSeen() const;  // in seconds; infinite until he sees the player in this turn
    // Returns how well he remembers where the player is. That falls from 1 to 0.8 with time, and is 0 when he has not seen
    // the player in this turn.
    static float CalculateShootLuck(float timeSinceLastSeen);

protected:
    void OnEnable() override;
    void OnUpdate() override;

private:
    void Construct(Needs needs) {
        needs(_inventoriesManager, _enemyProfileManager, _connectionManager, _gameManager, _equipmentsManager, _bullets,
              _playerJoystick);
    }
    void OnConnectionResult(bool result) { _connectionResult = result; }
    void PlayerGotHit() { ++_hitsAmount; }

    Task<> ShootingCycle();
    Task<> AimAndShoot();
    Task<> SwapDevice();
    Task<> TakeAim(vec3 target);
    Task<> Shoot(float aimToPlayer, bool smartShot);
    void Fire(float aimToPlayer, bool smartShot);
    Transform& ChooseBodyPart() const;
    float GetReach(const Device& device) const;
    Transform& PlaceMiss(float reach);

    Ref<Magazine> _magazine;
    Ref<Transform> _firePoint;  // Shots leave it along its backward axis.
    Ref<PlayerHiding> _playerHiding;
    std::vector<Ref<Transform>> _playerChest;  // The first is the middle of the chest. Forced misses pass the last one.
    std::vector<Ref<Transform>> _playerLimbs;
    Ref<HPPanel> _playerHp;
    Ref<Transform> _missTransform;  // is moved to where a forced miss goes
    Ref<PlayerScanner> _playerScanner;
    Ref<EnemyEquipmentController> _enemyEquipmentController;

    const InventoriesManager* _inventoriesManager = nullptr;
    const EnemyProfileManager* _enemyProfileManager = nullptr;
    const ConnectionManager* _connectionManager = nullptr;
    const GameManager* _gameManager = nullptr;
    const EquipmentsManager* _equipmentsManager = nullptr;
    Bullets* _bullets = nullptr;
    const SquareJoystick* _playerJoystick = nullptr;

    CollectableType _nextBullet = CollectableType::None;
    vec2 _currentRotation{0, 180};   // degrees: pitch, yaw
    int32_t _baseDifficulty = 0;     // from 0 to 100, as his profile says
    int32_t _difficulty = 0;         // the same with the bonus for the player's health
    bool _connectionResult = false;  // While it is false, his shots wait.
    bool _shouldTargetPlayerNext = false;
    float _playerSwitchChance = 0.5f;  // the chance that he aims at the chest of a player whom he sees
    float _smartShotChance = 0;
    double _playerLastSeenTime = Never;
    int32_t _maxHitsCount = -1;  // for this duel; -1 means no limit
    int32_t _hitsAmount = 0;

    static constexpr double Never = -999;
};

}  // namespace game::Legacy
