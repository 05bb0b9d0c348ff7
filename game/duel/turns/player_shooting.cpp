/*
 * Leads the player through his turn: it puts the weapon for the next cartridge into his hand,
 * raises the scope, turns the aim and fires when the finger is lifted. BeforeShootingPhase changes
 * the weapon, StartShootingPhase starts the scope and the aim loop side by side, and
 * EndShootingPhase ends both. The input events only store a turn or start Shoot. _isAiming keeps
 * the loop alive, _canFire admits one shot at a time, and _weaponDeviceChanging holds shots back
 * during a change.
 */
#include "game/duel/turns/player_shooting.h"

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"
#include "engine/tasks/waits.h"
#include "engine/ui/rect_transform.h"
#include "game/connection/connection_manager.h"
#include "game/core/attributes/tags.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/game_manager.h"
#include "game/duel/gameplay_event_controller.h"
#include "game/duel/opponents/scanners/bot_safe_zone_scanner.h"
#include "game/duel/shots/bullets.h"
#include "game/duel/turns/aim_input.h"
#include "game/duel/turns/cartridges.h"
#include "game/duel/turns/magazine.h"
#include "game/duel/view/camera_controller.h"
#include "game/duel/view/camera_shaking.h"
#include "game/duel/view/hit_particle.h"
#include "game/figures/aiming_events.h"
#include "game/figures/devices/device.h"
#include "game/figures/wardrobe/weapon_attribute_handler.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/services/device/haptic.h"
#include "game/services/events/events_manager.h"
#include "game/services/scene_data/data_manager.h"

namespace game::Legacy {

namespace {

constexpr double DelayBeforeFirstWeapon = 0.5;
constexpr double DelayOfScope = 0.3;
constexpr double DelayAfterShot = 0.6;
constexpr int ShotShake = 2;

}  // namespace

REGISTER(PlayerShooting)
void PlayerShooting::Describe(Fields<PlayerShooting>& fields) {
    FIELDS(_magazine, _aimingObject, _aimingDots, _aimDot, _safeZoneScanner);
}

Unit& PlayerShooting::GetUnit() const { return *GetComponent<Unit>(); }
Device* PlayerShooting::GetDevice() const { return GetUnit().GetValue<VariablesTag, DeviceAttribute>().Get(); }

void PlayerShooting::OnEnable() {
    // Only stored here; Aim applies it in a fixed step together with the recoil.
    WhileEnabled(_aimInput->OnSwipeMove.Subscribe([this](vec2 degrees) { _currentDirection = degrees; }));
    WhileEnabled(_aimInput->OnSwipeEnd.Subscribe([this] { Shoot().Forget(); }));
    WhileEnabled(_gameManager->OnLostConnection.Subscribe([this] { StopAiming(); }));
    WhileEnabled(
        _connectionManager->OnConnectionResult.Subscribe([this](bool result) { _internetConnection = result; }));
    _eventsManager->Fire(AimingActiveEvent{false});
    // The subscription reports later changes only, so the present state is read once.
    _internetConnection = _connectionManager->PreviousConnectionResult();
    Prepare().Forget();
}

Task<> PlayerShooting::Prepare() {
    co_await Seconds(DelayBeforeFirstWeapon);
    _nextBullet = _magazine->GetNextBullet();
    co_await SwapDevice();
}

// ---- the weapon

int32_t PlayerShooting::FindWeapon() const {
    const int32_t weapon = _equipmentsManager->GetEquippedItemId(GetCartridge(_nextBullet).weaponSlot);
    // An id of 0 means an empty slot. A missile without a launcher in its slot is thus fired with
    // the main weapon.
    return weapon ? weapon : _equipmentsManager->GetEquippedItemId(TypeOf<MainWeaponAttribute>());
}

Task<> PlayerShooting::SwapDevice() {
    const int32_t weapon = FindWeapon();
    // The slot of FakeWeaponAttribute tells what the hand holds, so nothing is changed when the
    // right weapon is already there.
    if (!weapon || weapon == _equipmentsManager->GetEquippedItemId(TypeOf<FakeWeaponAttribute>())) co_return;
    // The change is a task of its own, so that it also ends when the sequence that waits for it is stopped.
    TakeWeapon(weapon).Forget();
    while (_weaponDeviceChanging) co_await NextFrame();
}

Task<> PlayerShooting::TakeWeapon(int32_t itemId) {
    // Set before the first wait, so that SwapDevice finds it when it begins to wait.
    _weaponDeviceChanging = true;
    // Clears the flag on every way out, an exception included. If it stayed set, SwapDevice would
    // wait forever and Shoot would refuse each shot.
    const ScopeGuard isChanged([this] { _weaponDeviceChanging = false; });
    _equipmentsManager->EquipItem(TypeOf<FakeWeaponAttribute>(), itemId);
    while (GetComponent<WeaponAttributeHandler>()->IsEquipmentSpawning()) co_await NextFrame();
}

// ---- the turn

Task<> PlayerShooting::BeforeShootingPhase() {
    GetUnit().SetPhase(UnitPhase::Idle);
    // No shot may leave while the weapon for the new turn is being fetched.
    _canFire = false;
    _nextBullet = _magazine->GetNextBullet();
    co_await SwapDevice();
}

void PlayerShooting::StartShootingPhase() {
    AudioManager::Play("Weapon_StartZoom");
    _canFire = true;
    _nextBullet = _magazine->GetNextBullet();
    GetTransform().SetLocalRotation(NoRotation);
    // A second call during the aim renews the cartridge and the right to fire, but starts no
    // second loop.
    if (std::exchange(_isAiming, true)) return;
    GetUnit().SetPhase(UnitPhase::Aim);
    // Runs beside Aim, so the player can already turn while the scope comes up.
    StartSequence(RaiseScope());
    _cameraController->SetPhase(CameraPhase::Aim);
    StartSequence(Aim());
}

Task<> PlayerShooting::RaiseScope() {
    co_await SwapDevice();
    co_await Seconds(DelayOfScope);
    // A duel that is ended by force leaves the fighter in his pose.
    if (GetUnit().Phase() != UnitPhase::Aim || !_isAiming) co_return;
    _eventsManager->Fire(AimingActiveEvent{true});
    ShowAimingDot();
    OnAimingReady.Raise();
}

Task<> PlayerShooting::Aim() {
    constexpr float LeastRecoil = 0.01f;  // degrees
    while (_isAiming) {
        co_await FixedStep();
        // Taking the turn and leaving zero applies each swipe once; otherwise the aim would go on
        // turning after the finger stops.
        const vec2 turn = std::exchange(_currentDirection, vec2(0)) + _currentRecoil;
        _cameraController->Swipe(turn);
        GetUnit().SetAimRotation(turn);
        // Halved in each step until y is 0.01 or less. From 0.25 it takes six steps, the last with
        // about 0.008, and lifts the aim by 0.49 in all. The sideways part ends together with y.
        _currentRecoil = _currentRecoil.y > LeastRecoil ? _currentRecoil / 2.f : vec2(0);
    }
}

void PlayerShooting::ShowAimingDot() {
    if (!_isAiming) return;
    _aimingObject->SetActive(true);
    // Only the dot for the next cartridge's ammunition stays on.
    for (const auto& [ammo, dot] : _aimingDots) dot->SetActive(ammo == GetCartridge(_nextBullet).ammo);
}

void PlayerShooting::EndShootingPhase() {
    _aimingObject->SetActive(false);
    _cameraController->SetPhase(CameraPhase::FollowPlayer);
    StopAiming();
}

void PlayerShooting::StopAiming() {
    // Switching the input off ends a swipe without OnSwipeEnd, so giving up the aim doesn't fire.
    _aimInput->Activate(false);
    // Aim and RaiseScope check _isAiming after their waits and end by themselves.
    _isAiming = _canFire = false;
    _eventsManager->Fire(AimingActiveEvent{false});
}

// ---- the shot

Task<> PlayerShooting::Shoot() {
    if (!_internetConnection || _gameManager->LostConnection() || !_canFire) co_return;
    if (_weaponDeviceChanging) {
        Log::Info("Weapon device changing, cannot shoot");
        co_return;
    }
    // Taken away before the first wait, so lifting the finger again during the flight fires
    // nothing.
    _canFire = false;
    // The ray goes through the centre of the dot on the screen, so the shot follows what the
    // player sees.
    const Ray ray =
        _cameraController->GameCamera()->ScreenToRay(_aimDot->LocalToScreen(_aimDot->GetRect().GetCenter()));
    // The recoil and the shot need the cartridge being fired, so both come before _nextBullet
    // moves on.
    _currentRecoil = _bullets->Recoil(_nextBullet);
    // The flight starts here but is awaited further down, so the shaking, the haptics and OnShoot
    // come at the moment of the shot and not at the impact.
    const Task<> flight = _bullets->Fire(ray, _nextBullet, vec2(0), GetDevice(), nullptr);

    if (HitParticle* plaques = HitParticle::Instance()) plaques->SetVisible(_safeZoneScanner->Visible());
    if (auto* statistics = _dataManager->GetData<GameplayEventController>(GameplayEventController::Id))
        statistics->RegisterShot(_nextBullet);
    _magazine->RemoveBullet();
    // Read after the removal, or it would be the cartridge just fired.
    _nextBullet = _magazine->GetNextBullet();
    CameraShaking::Shake(ShotShake);
    Haptic::ShootHaptic();
    OnShoot.Raise();

    const bool hasAmmo = _nextBullet != CollectableType::None;
    // A failed flight is logged and goes no further, so the next weapon is still fetched and the
    // turn can go on.
    try {
        co_await flight;
    } catch (const std::exception&) {
        Log::Exception("a shot of the player failed");
    }
    if (hasAmmo) {
        // The dot follows the weapon, so it appears only when the new one is in hand.
        co_await SwapDevice();
        ShowAimingDot();
    }
    _canFire = hasAmmo;
    co_await Seconds(DelayAfterShot);
    AudioManager::Play("Weapon_AfterShot");
    // Told only after the flight and the delay, so the last shot plays out first.
    if (_nextBullet == CollectableType::None) OutOfAmmo.Raise(true);
}

}  // namespace game::Legacy
