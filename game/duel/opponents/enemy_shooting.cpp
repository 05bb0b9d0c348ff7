/*
 * Runs the opponent's turn to shoot as a chain of coroutines: a random wait, the choice of a
 * target, the turning of his aim and the shot, then the same again until no cartridge is left. The
 * target, and how well he knows the player's place, are settled before he starts to turn.
 * Visibility is looked at again when he fires, and decides with luck and the limit of hits what
 * the shot may do. StartShootingPhase has to come before CanShoot, because it reads the first
 * cartridge, which decides the weapon that he takes in hand.
 */
#include "game/duel/opponents/enemy_shooting.h"

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/base/settings_store.h"
#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"
#include "engine/tasks/waits.h"
#include "game/combat/combat_attributes.h"
#include "game/connection/connection_manager.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/duel/fighters/enemy_equipment_controller.h"
#include "game/duel/game_manager.h"
#include "game/duel/opponents/aim_helper.h"
#include "game/duel/opponents/chance.h"
#include "game/duel/opponents/scanners/player_scanner.h"
#include "game/duel/shots/bullets.h"
#include "game/duel/turns/cartridges.h"
#include "game/duel/turns/magazine.h"
#include "game/duel/turns/player_hiding.h"
#include "game/duel/turns/square_joystick.h"
#include "game/figures/devices/device.h"
#include "game/figures/wardrobe/weapon_attribute_handler.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"
#include "game/walls/match/wall_match.h"

namespace game::Legacy {

namespace {

constexpr float LongestWait = 3;      // seconds before he aims
constexpr float WaitPerStep = 0.02f;  // of those seconds, whatever the length of a fixed step
constexpr float AfterShot = 0.6f;     // seconds
constexpr float BetweenShots = 1;     // seconds more
constexpr float VisibilityCheckInterval = 0.1f;
constexpr float AimSmoothTime = 0.1f;
constexpr float AimTolerance = 0.1f;  // degrees

constexpr int HealthBonus = 50;  // of difficulty, for a healthy player
constexpr int Harmless = 19;     // up to this difficulty he hits hidden players by accident only
constexpr float LuckCap = 50;    // of 100; a block wall before a hidden player has its own

constexpr float ForgetDuration = 10;  // seconds until he remembers as little as he ever will
constexpr float ForgetPower = 1.3f;
constexpr float VagueMemory = 0.8f;

constexpr vec2 Spread(2.5f, 1);       // metres, of who can't shoot at all
constexpr float MissDistance = 1.5f;  // metres

// 0 (wide of the mark) to 1 for a difficulty.
float GetAccuracy(int32_t difficulty) {
    // One value for every 10 points of difficulty, with straight lines between them. Difficulty 75
    // lies halfway between 8 and 9.5, which is 8.75, so the result is 0.875. At 0 it is still 0.1,
    // and from 90 on it is 1.
    constexpr float ByTen[] = {1, 3, 4, 5, 5, 5.5f, 7, 8, 9.5f, 10};
    const float place = std::clamp(static_cast<float>(difficulty) / 10, 0.f, 9.f);
    // At most 8, so that below + 1 stays inside the table when place is 9.
    const int below = std::min(static_cast<int>(place), 8);
    return Lerp(ByTen[below], ByTen[below + 1], place - static_cast<float>(below)) / 10;
}

}  // namespace

REGISTER(EnemyShooting)
void EnemyShooting::Describe(Fields<EnemyShooting>& fields) {
    FIELDS(_magazine, _firePoint, _playerHiding, _playerChest, _playerLimbs, _playerHp, _missTransform, _playerScanner);
    FIELDS(_enemyEquipmentController);
}

// Fetches the previous connection result as well, because Shoot would otherwise wait for an event
// that may already have passed. The count of hits is not reset here, so it adds up over the turns.
void EnemyShooting::OnEnable() {
    _maxHitsCount = _enemyProfileManager->GetMaxHitsCount();
    WhileEnabled(_playerHiding->GotHit.Subscribe([this](bool, int32_t, HealthAttribute*) { PlayerGotHit(); }));
    WhileEnabled(_connectionManager->OnConnectionResult.Subscribe([this](bool result) { OnConnectionResult(result); }));
    _connectionResult = _connectionManager->PreviousConnectionResult();
}

void EnemyShooting::OnUpdate() { GetComponent<Unit>()->SetAimRotation(_currentRotation); }

void EnemyShooting::SetStartState(int32_t difficulty) {
    _baseDifficulty = difficulty;
    RecalculateDifficult();
}

// ---- the turn

void EnemyShooting::StartShootingPhase() {
    GetComponent<Unit>()->SetPhase(UnitPhase::Idle);
    _nextBullet = _magazine->GetNextBullet();
}

// Stops what an earlier turn left running, so that the new cycle doesn't run beside an old one. He
// also forgets when he last saw the player, so his knowledge is 0 until he sees him again.
void EnemyShooting::CanShoot() {
    EndShootingPhase();
    _playerLastSeenTime = Never;
    StartSequence(ShootingCycle());
}

void EnemyShooting::EndShootingPhase() {
    StopSequences();
    _shouldTargetPlayerNext = false;
}

// The wait counts fixed steps and doesn't read the clock: a draw of 1 takes about 50 steps.
Task<> EnemyShooting::ShootingCycle() {
    float wait = Range(0, LongestWait);
    GetComponent<Unit>()->SetPhase(UnitPhase::Aim);
    for (; wait > 0; wait -= WaitPerStep) co_await FixedStep();
    co_await AimAndShoot();
}

Task<> EnemyShooting::AimAndShoot() {
    RecalculateDifficult();
    GetComponent<Unit>()->SetPhase(UnitPhase::Aim);
    const Aim aim = GetShootTarget();
    co_await TakeAim(aim.target);
    co_await Shoot(aim.aimToPlayer, aim.smartShot);
}

// Starts from the base value each time, so repeated calls don't pile up the bonus. A base of 40
// and a player at half health give 40 + 25 = 65, and a switch chance of 0.65. AimAndShoot calls
// this before each shot, so lost health counts from the next shot on.
void EnemyShooting::RecalculateDifficult() {
    const float health =
        std::min(1.f, static_cast<float>(_playerHp->CurrentHP()) / static_cast<float>(std::max(1, _playerHp->MaxHP())));
    const bool hasCups = _inventoriesManager->GetItemAmount(Constants::TrophiesCurrencyId) != 0;
    _difficulty = hasCups ? std::min(100, _baseDifficulty + ToInteger(health * HealthBonus)) : _baseDifficulty;
    _playerSwitchChance = Clamp01(static_cast<float>(_difficulty) / 100);
    _smartShotChance = SmartShotChance();
}

// Nothing stores this key, so the chance is always 0.5.
float EnemyShooting::SmartShotChance() {
    const int arena = Application::Current().settingsStore->GetInt("CurrentArena");
    return arena == 0 ? 0.5f : arena == 1 ? 0.7f : 0.8f;
}

// ---- where to aim

bool EnemyShooting::IsPlayerVisible() {
    if (!_playerScanner->IsPlayerVisible()) return false;
    UpdatePlayerLastSeenTime();
    return true;
}

// A failed draw leaves an earlier decision standing. Only GetShootTarget and EndShootingPhase take
// it back.
void EnemyShooting::CheckPlayerVisibility() {
    if (IsPlayerVisible() && Range(0, 1) <= _playerSwitchChance) _shouldTargetPlayerNext = true;
}

void EnemyShooting::UpdatePlayerLastSeenTime() { _playerLastSeenTime = Clock::Current().GetTime(); }

float EnemyShooting::GetTimeSincePlayerLastSeen() const {
    // A negative time stands for Never; infinity then makes CalculateShootLuck return 0.
    if (_playerLastSeenTime < 0) return std::numeric_limits<float>::infinity();
    return static_cast<float>(Clock::Current().GetTime() - _playerLastSeenTime);
}

// Five seconds after the last sight, 0.5 to the power of 1.3 is about 0.41, so the result is about
// 0.92. A player seen in this turn never gives less than 0.8, which is why GetShootTarget can take
// exactly 0 to mean that he wasn't seen.
float EnemyShooting::CalculateShootLuck(float timeSinceLastSeen) {
    if (std::isinf(timeSinceLastSeen)) return 0;
    return Lerp(1.f, VagueMemory, std::pow(Clamp01(timeSinceLastSeen / ForgetDuration), ForgetPower));
}

EnemyShooting::Aim EnemyShooting::GetShootTarget() {
    Aim aim;
    if (IsPlayerVisible()) {
        // A decision made earlier, for instance while he turned for the last shot, is used up here
        // and needs no new draw. If there was none he draws now, and when that fails he goes on
        // below with a knowledge of 0.9.
        const bool wasDecided = std::exchange(_shouldTargetPlayerNext, false);
        if (!wasDecided) CheckPlayerVisibility();
        if (wasDecided || _shouldTargetPlayerNext) return {.target = _playerChest[0]->GetPosition(), .aimToPlayer = 1};
        aim.aimToPlayer = 0.9f;
    } else {
        aim.aimToPlayer = CalculateShootLuck(GetTimeSincePlayerLastSeen());
    }

    Transform& player = _playerHiding->GetTransform();
    const vec3 point = _playerScanner->GetShootPoint(player, aim.aimToPlayer);
    const std::vector<vec2> hidingPlaces = _playerScanner->GetSafeSegments(0.5f, 0.7f, player);
    float x = point.x, y = point.y;
    if (aim.aimToPlayer == 0 && !hidingPlaces.empty() && Range(0, 1) < _smartShotChance) {
        const vec2 place = Random::Current().Pick(hidingPlaces);
        // Keeps to the middle third, away from the ends of the place: one from 2 to 5 gives an x
        // between 3 and 4.
        const float third = (place.y - place.x) / 3;
        x = Range(place.x + third, place.x + 2 * third);
        y = Range(0, 1.1f);
        aim.smartShot = true;
    }
    // The height counts as at least 0.5 before the random lift, so he aims no lower than 0.8.
    aim.target = {x, Range(0.3f, 0.6f) + std::max(y, 0.5f), point.z};
    return aim;
}

// Works out the angles once, so he doesn't follow a player who moves on while he turns.
Task<> EnemyShooting::TakeAim(vec3 target) {
    const vec3 angles = EulerAngles(AimHelper::GetRequiredRotation(GetTransform(), *_firePoint, target, 0));
    double nextCheck = Clock::Current().GetTime() + VisibilityCheckInterval;
    co_await SwapDevice();

    vec2 velocity(0);
    while (true) {
        // Damping the turn that is left, and not the angles themselves, takes him the short way
        // round: from 350 to 10 degrees it is 20, not -340.
        const vec2 turn(ShortestAngle(_currentRotation.x, angles.x), ShortestAngle(_currentRotation.y, angles.y));
        if (std::abs(turn.x) <= AimTolerance && std::abs(turn.y) <= AimTolerance) break;
        const float seconds = Clock::Current().GetFixedStep();
        _currentRotation.x += SmoothDamp(0.f, turn.x, velocity.x, AimSmoothTime, seconds);
        _currentRotation.y += SmoothDamp(0.f, turn.y, velocity.y, AimSmoothTime, seconds);
        if (const double now = Clock::Current().GetTime(); now >= nextCheck) {
            // This no longer changes the target of the present shot. It renews the time of the
            // last sight and may decide where the next shot goes.
            CheckPlayerVisibility();
            nextCheck = now + VisibilityCheckInterval;
        }
        co_await FixedStep();
    }
}

// The weapon for the next cartridge; the main one fires those that he has no weapon for.
Task<> EnemyShooting::SwapDevice() {
    int32_t weapon = _equipmentsManager->GetEnemyEquippedItemId(GetCartridge(_nextBullet).weaponSlot);
    if (weapon == 0) weapon = _equipmentsManager->GetEnemyEquippedItemId(TypeOf<MainWeaponAttribute>());
    _enemyEquipmentController->ChangeCurrentWeapon(weapon);
    // The check comes after this pause, so a weapon that begins to spawn within it is waited for
    // too.
    co_await Seconds(0.1);
    const auto& hand = *GetComponent<WeaponAttributeHandler>();
    if (hand.IsEquipmentSpawning()) co_await Until([&hand] { return !hand.IsEquipmentSpawning(); });
}

// ---- the shot

Task<> EnemyShooting::Shoot(float aimToPlayer, bool smartShot) {
    while (!_connectionResult) co_await NextFrame();
    // The cycle ends here without using up a cartridge and without raising OutOfAmmo.
    if (_gameManager->LostConnection()) co_return;
    Fire(aimToPlayer, smartShot);
    // Fire reads _nextBullet, so the magazine moves on only after it.
    _magazine->RemoveBullet();
    _nextBullet = _magazine->GetNextBullet();
    co_await Seconds(AfterShot);
    if (_nextBullet == CollectableType::None) co_return OutOfAmmo.Raise(false);
    co_await Seconds(BetweenShots);
    // The next round is a sequence of its own, so this one can end and the rounds don't nest
    // deeper with each shot.
    StartSequence(ShootingCycle());
}

void EnemyShooting::Fire(float aimToPlayer, bool smartShot) {
    Device* device = GetComponent<Unit>()->GetAttribute<VariablesTag, DeviceAttribute>()->Value().Get();
    Ray ray{_firePoint->GetPosition(), Normalize(-_firePoint->GetForward())};
    // The player may have left or reached his cover during the aiming, so the sight at this moment
    // counts.
    const bool isVisible = IsPlayerVisible();
    const float cap = isVisible ? LuckCap : WallBotRules::BlindLuckCap(_playerChest[0]->GetPosition(), LuckCap);
    // For a hidden player remembered at 0.8, difficulty 60 gives 48 unless the cap is lower. The
    // draw below goes from 0 to 99 and equality is enough, so 48 passes with 49 of 100 draws, and
    // 0 still passes with one.
    const float luck = _difficulty <= Harmless ? 0 : std::min(aimToPlayer * static_cast<float>(_difficulty), cap);
    Log::Info("Luck-" + ToText(luck) + " diff-" + std::to_string(_difficulty) + " aim-" + ToText(aimToPlayer) +
              " vis-" + (isVisible ? "True" : "False") + " smartShot-" + (smartShot ? "True" : "False"));

    // At difficulty 75 this is 0.125, which leaves a spread of about 0.31 to each side and 0.125
    // up or down.
    const float clumsiness = 1 - GetAccuracy(_difficulty);
    vec2 spread;
    spread.x = Range(-Spread.x, Spread.x) * clumsiness;
    spread.y = Range(-Spread.y, Spread.y) * clumsiness;
    if (isVisible) spread *= _playerJoystick->JoystickActivity;  // who stands still is easy to hit
    if (smartShot) spread = vec2(0);

    Transform* target = nullptr;
    const bool canHit = _maxHitsCount == -1 || _hitsAmount < _maxHitsCount;
    // This draws a number even when he must miss, so that all later draws of the duel stay the same.
    const bool isAllowed = (isVisible && canHit) || luck >= static_cast<float>(Percent());
    // Once the limit of hits is reached, this comes before luck and sight, and the shot is led to
    // a point beside the player.
    if (!canHit) {
        target = &PlaceMiss(device ? GetReach(*device) : 0);
        // Only bullets fly to a target. All else follows the ray.
        ray.direction = Normalize(target->GetPosition() - ray.origin);
        spread = vec2(0);
    } else if (isAllowed) {
        target = &ChooseBodyPart();
    } else {
        // Here the player is hidden and the draw has failed. No body part is chosen, and the ray
        // keeps the direction in which he aimed.
        spread = vec2(0);
    }
    _bullets->Fire(ray, _nextBullet, spread, device, target).Forget();
}

Transform& EnemyShooting::ChooseBodyPart() const {
    const int draw = Percent();
    if (draw < 10) return *_playerChest[0];
    // The upper bound is excluded, so this picks any chest point but the first. With a single
    // point the limbs are used instead.
    if (draw > 10 && draw < 30 && _playerChest.size() > 1)
        return *_playerChest[Random::Current().Range(1, static_cast<int>(_playerChest.size()))];
    return *Random::Current().Pick(_playerLimbs);
}

// How far from where it is aimed a shot may still hurt the player, in metres.
float EnemyShooting::GetReach(const Device& device) const {
    const float distance = glm::distance(_firePoint->GetPosition(), _playerChest[0]->GetPosition());
    // The first part grows with the distance: a spread radius of 100 at 10 metres adds 1 metre to
    // the radius of the blast.
    return device.GetValue<CharacteristicsTag, SpreadRadiusAttribute>() * 0.001f * distance +
           device.GetValue<CharacteristicsTag, AOERadiusAttribute>();
}

// Beside the player, on the side that he doesn't run to.
Transform& EnemyShooting::PlaceMiss(float reach) {
    vec2 offset = Random::Current().InsideUnitCircle();
    // A zero vector has no direction and can't be normalized.
    if (offset == vec2(0)) offset = {1, 0};
    offset = Normalize(offset) * MissDistance;
    // Keeps the miss from passing straight above or below him: an x of 0.2 becomes 1.2.
    if (std::abs(offset.x) < 0.5f) offset.x += offset.x > 0 ? 1.f : -1.f;
    if (_playerJoystick->Direction().x * offset.x > 0) offset.x = -offset.x;
    // Comes after the change of side, because the reach has to push the point further out: 1.2
    // with a reach of 1 becomes 2.2.
    offset.x += offset.x > 0 ? reach : -reach;
    offset.y = std::max(offset.y, -0.75f);
    _missTransform->SetPosition(_playerChest.back()->GetPosition() + vec3(offset, 0));
    return *_missTransform;
}

}  // namespace game::Legacy
