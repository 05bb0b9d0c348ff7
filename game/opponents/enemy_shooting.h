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

    void SetStartState(int32_t difficulty);  // 0 to 100
    void StartShootingPhase();               // he takes his place
    void CanShoot();                         // the countdown is over
    void EndShootingPhase();

protected:
    void OnEnable() override;
    void OnUpdate() override;

private:
    struct Aim {
        vec3 target{0};
        float aimToPlayer = 0;   // 0 to 1: how well he knows where the player is
        bool smartShot = false;  // at a place where the player may well hide
    };

    void Construct(InventoriesManager& inventories, EnemyProfileManager& profiles, ConnectionManager& connection,
                   GameManager& gameManager, EquipmentsManager& equipments, Bullets& bullets, SquareJoystick& joystick);
    void OnConnectionResult(bool result) { _connectionResult = result; }

    Task<> ShootingCycle();
    Task<> TakeAim(vec3 target);
    Task<> SwapDevice();

    void RecalculateDifficult();
    Aim GetShootTarget();
    bool IsPlayerVisible();
    void CheckPlayerVisibility();
    void Shoot(const Aim& aim);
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

    const InventoriesManager* _inventories = nullptr;
    const EnemyProfileManager* _profiles = nullptr;
    const ConnectionManager* _connection = nullptr;
    const GameManager* _gameManager = nullptr;
    const EquipmentsManager* _equipments = nullptr;
    Bullets* _bullets = nullptr;
    const SquareJoystick* _playerJoystick = nullptr;

    CollectableType _nextBullet = CollectableType::None;
    vec2 _currentRotation{0, 180};   // degrees: pitch, yaw
    int32_t _baseDifficulty = 0;     // 0 to 100, of his profile
    int32_t _difficulty = 0;         // the same, more while the player is healthy
    bool _connectionResult = false;  // a shot waits for a connection
    bool _shouldTargetPlayerNext = false;
    double _playerLastSeenTime = Never;
    int32_t _maxHitsCount = -1;  // in this duel; -1: as many as he can
    int32_t _hitsAmount = 0;

    static constexpr double Never = -999;
};

}  // namespace game::Legacy
