#pragma once
// The player's turn: he looks through his scope, and each swipe that ends fires the next cartridge of his magazine with
// the weapon that it belongs to. Stands beside his Unit.
#include "engine/base/map.h"
#include "engine/scene/component.h"
#include "engine/space/math.h"
#include "game/combat/attack.h"
#include "game/duel/collectable_type.h"

namespace engine {
class RectTransform;
}

namespace game {
class ConnectionManager;
class DataManager;
class Device;
class EquipmentsManager;
class EventsManager;
}  // namespace game

namespace game::Legacy {

class AimInput;
class BotSafeZoneScanner;
class Bullets;
class CameraController;
class GameManager;
class Magazine;
class Unit;

class PlayerShooting : public Component {
    REFLECTED(PlayerShooting, Component)
    static void Describe(Fields<PlayerShooting>& fields);

public:
    Event<> OnAimingReady;  // the scope is up: he may swipe
    Event<> OnShoot;
    Event<bool> OutOfAmmo;  // (of the player) the last shot is over

    // In this order within a turn. The first one is done when he holds the right weapon.
    Task<> BeforeShootingPhase();
    void StartShootingPhase();
    void EndShootingPhase();

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) {
        needs(_cameraController, _aimInput, _bullets, _connectionManager, _gameManager, _eventsManager,
              _equipmentsManager, _dataManager);
    }
    Unit& GetUnit() const;
    Device* GetDevice() const;  // that he holds, or none

    int32_t FindWeapon() const;  // for the next cartridge; 0: he has none
    // Takes the weapon for the next cartridge. If it can't be made, he goes on with what he holds.
    Task<> SwapDevice();
    Task<> TakeWeapon(int32_t itemId);
    Task<> Prepare();
    Task<> RaiseScope();
    Task<> Aim();
    Task<> Shoot();
    void ShowAimingDot();
    void StopAiming();

    Ref<Magazine> _magazine;
    Ref<SceneObject> _aimingObject;               // what is seen in the scope
    Map<AmmoType, Ref<SceneObject>> _aimingDots;  // the cross for each kind of cartridge
    Ref<RectTransform> _aimDot;                   // the shot goes through its middle
    Ref<BotSafeZoneScanner> _safeZoneScanner;     // knows whether he sees the opponent

    CameraController* _cameraController = nullptr;
    AimInput* _aimInput = nullptr;
    Bullets* _bullets = nullptr;
    const ConnectionManager* _connectionManager = nullptr;
    const GameManager* _gameManager = nullptr;
    EventsManager* _eventsManager = nullptr;
    EquipmentsManager* _equipmentsManager = nullptr;
    DataManager* _dataManager = nullptr;

    CollectableType _nextBullet = CollectableType::None;
    vec2 _currentDirection{0};  // by which the aim turns at the next step, degrees
    vec2 _currentRecoil{0};     // that is still to come
    bool _isAiming = false;
    bool _canFire = false;
    bool _internetConnection = false;
    bool _weaponDeviceChanging = false;
};

}  // namespace game::Legacy
