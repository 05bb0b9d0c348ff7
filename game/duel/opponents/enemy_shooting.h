#pragma once
// The opponent's turn: he waits, aims at the player or his cover, fires, and again until his magazine is empty.
#include "game/duel/collectable_type.h"
#include "game/duel/fighters/unit.h"

namespace game {
class ConnectionManager;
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
    Event<bool> OutOfAmmo;  // (of the player): false

    struct Aim {
        vec3 target{0};
        float aimToPlayer = 0;   // 0 to 1: how well he knows where the player is
        bool smartShot = false;  // at a place where the player may well hide
    };

    void SetStartState(int32_t difficulty);  // 0 to 100
    void StartShootingPhase();               // he takes his place
    void CanShoot();                         // the countdown is over
    void EndShootingPhase();

    // He shoots better while the player is healthy, once the player has cups.
    void RecalculateDifficult();
    static float SmartShotChance();
    Aim GetShootTarget();

    bool IsPlayerVisible();        // also remembers when he saw him
    void CheckPlayerVisibility();  // may decide that his next aim is the chest of a player whom he sees
    void UpdatePlayerLastSeenTime();
    float GetTimeSincePlayerLastSeen() const;  // infinite before he has seen him in this turn
    // How well he remembers where the player is: 1 at once, 0.8 in the end, and 0 when he has never seen him.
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
    Transform& PlaceMiss();

    Ref<Magazine> _magazine;
    Ref<Transform> _firePoint;  // shots leave it backwards
    Ref<PlayerHiding> _playerHiding;
    std::vector<Ref<Transform>> _playerChest;  // the first is the middle of the chest, beside the last one he misses
    std::vector<Ref<Transform>> _playerLimbs;
    Ref<HPPanel> _playerHp;
    Ref<Transform> _missTransform;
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
    int32_t _baseDifficulty = 0;     // 0 to 100, of his profile
    int32_t _difficulty = 0;         // the same, more while the player is healthy
    bool _connectionResult = false;  // a shot waits for a connection
    bool _shouldTargetPlayerNext = false;
    float _playerSwitchChance = 0.5f;  // that he goes for the chest of a player whom he sees
    float _smartShotChance = 0;
    double _playerLastSeenTime = Never;
    int32_t _maxHitsCount = -1;  // in this duel; -1: as many as he can
    int32_t _hitsAmount = 0;

    static constexpr double Never = -999;
};

}  // namespace game::Legacy
