/*
 * Runs a duel as a chain of phases: the player shoots while the opponent hides, then the roles
 * change, until one of them has no health left. PhaseHandling carries out the phase in _phase and
 * most phases name their successor. The two shooting turns instead stay open until a hit or an
 * empty magazine interrupts them. Such reports arrive as events and wait a while before they act,
 * so flags and version numbers decide which of several still counts. Losing the connection holds
 * the next phase back and, if it lasts, ends the duel by force.
 */
#include "game/duel/game_manager.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/audio_clip.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/content/content.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/combat/combat_attributes.h"
#include "game/connection/connection_manager.h"
#include "game/core/ids/constants.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/gameplay_event_controller.h"
#include "game/duel/lose_connection_screen.h"
#include "game/duel/opponents/enemy_shooting.h"
#include "game/duel/opponents/hiding_bot.h"
#include "game/duel/opponents/scanners/bot_safe_zone_scanner.h"
#include "game/duel/opponents/scanners/player_scanner.h"
#include "game/duel/result/final_screens.h"
#include "game/duel/shots/bullets.h"
#include "game/duel/shots/collectables.h"
#include "game/duel/turns/aim_input.h"
#include "game/duel/turns/counter_tab.h"
#include "game/duel/turns/magazine.h"
#include "game/duel/turns/player_hiding.h"
#include "game/duel/turns/player_shooting.h"
#include "game/duel/turns/square_joystick.h"
#include "game/duel/view/camera_controller.h"
#include "game/duel/view/location_manager.h"
#include "game/duel/view/overlays.h"
#include "game/duel/view/time_light_control.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"
#include "game/progression/opponent_profiles/icon_hub.h"
#include "game/publisher_sdk/kelvara_tessik.h"
#include "game/services/game_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/framework/ui_container.h"
#include "game/ui/framework/ui_manager.h"
#include "game/wall_meta/wall_feature.h"
#include "game/wall_meta/wall_manager.h"

namespace game::Legacy {

namespace {

constexpr float Distance = 200;                       // between the fighters, metres
// At 200 metres, 13 metres to the side are about 3.7 degrees and 4 metres up about 1.1.
constexpr vec2 AimWidth(-13, 13), AimHeight(-3, 4);   // of what the scope can reach at that distance
constexpr vec2 SideWidth(-12, 12), SideHeight(0, 3);  // of what the scanners look at
// The scanned area of 24 by 3 metres is thus 192 by 24 cells.
constexpr float CellsPerMetre = 8;
enum Light { OnPlayer, OnEnemy, OnWinner };

// The duel's times, in seconds of game time.
namespace Time {
constexpr double SetUpStep = 0.1;  // between the steps that set the scene up
constexpr double BeforeFirstTurn = 0.5;

constexpr double Cover = 0.3;  // until the fade hides that the fighters change places
constexpr double BeforeCountdown = 0.5;
constexpr float Countdown = 3;
constexpr float EnemyHides = 4;  // the time that the opponent believes he has

constexpr double OutOfAmmoNotice = 1.5;  // a hit may still decide the turn meanwhile
constexpr double PlayerOutOfAmmo = 1;
constexpr double EnemyOutOfAmmo = 2;

constexpr double KnockOut = 0.3;  // what else hits meanwhile counts for the same knock-out
constexpr double PlayerDown = 3;
constexpr double EnemyDown = 4;
constexpr double EnemyDownByHeadShot = 2.5;  // shorter, because it passes in slow motion

constexpr double LoserDown = 2;
constexpr double CoverForWinner = 0.2;
constexpr double WinnerTakesPose = 0.1;
constexpr double BeforeWinEffect = 0.5;
constexpr double WinEffect = 1;
}  // namespace Time

// Takes over the position alone; the fighter keeps his rotation.
void MoveTo(const Component& fighter, const Transform& place) {
    fighter.GetTransform().SetPosition(place.GetPosition());
}

// A sound that is made when it is first played comes some frames late. Each frame begins one, because all at once would
// hold up a frame by 15 ms.
Task<> PreloadSounds(CancelToken token) {
    static constexpr std::string_view Sounds[] = {"Weapon_StartZoom",
                                                  "Weapon_AfterShot",
                                                  "Weapon_SniperShot",
                                                  "Weapon_SniperBulletFly",
                                                  "Weapon_ShotgunShot",
                                                  "Weapon_ShotgunBulletFly",
                                                  "Weapon_RocketShot",
                                                  "Weapon_RocketFly",
                                                  "Hit_Explosion",
                                                  "Hit_HeadHit",
                                                  "Hit_BodyHit",
                                                  "Hit_WallHit",
                                                  "Hit_BarrelHit",
                                                  "Hit_WoodHit",
                                                  "Hit_HeadShotVoice",
                                                  "Voice_Hitted",
                                                  "Coins",
                                                  "SlowMo",
                                                  "Collectables_Ammo",
                                                  "Collectables_Skin",
                                                  "Collectables_Money",
                                                  "Collectables_Hill",
                                                  "Collectables_Hill_Activate"};
    // The 23 names are spread over 23 frames, about 0.4 seconds at 60 frames a second. The token
    // ends the loop when the component is disabled.
    for (const std::string_view sound : Sounds) {
        AudioManager::Preload({sound});
        co_await NextFrame(token);
    }
    Content::Load<AudioClip>("sounds/weather/thunder").Load();  // of the lightning at a head shot
}

}  // namespace

REGISTER(GameManager)
void GameManager::Describe(Fields<GameManager>& fields) {
    FIELDS(_playerHiding, _playerShooting, _enemyHiding, _tutorEnemyHiding, _enemyShooting);
    FIELDS(_playerScanner, _safeZoneScanner, _playerBasePoint, _enemyBasePoint, _playerShootingPos, _playerHidingPos);
    FIELDS(_enemyShootingPos, _enemyHidingPos, _playerOverlay, _enemyOverlay, _playerMagazine, _enemyMagazine);
    FIELDS(_counterTab, _fade, _locationManager, _collectables, _bullets, _final, _playerWinEffect);
}

void GameManager::Construct(Needs needs) {
    needs(_cameraController, _joystick, _aimInput, _arenaManager, _enemyProfileManager, _progressManager,
          _tokensManager, _tutorialManager, _dataManager, _equipmentsManager, _connectionManager, _uiManager,
          _lifecycle);
    Log::Info("GameManager Construct");
}

// ---- start

void GameManager::OnEnable() {
    // Has to be set before the first GetBot, which chooses the opponent by it. It stays fixed for
    // the duel, unlike IsTutorial, which asks the tutorial manager anew at each call.
    _isTutorialLevel = _arenaManager->GetTotalGames(GameResult::Win) == 0;
    _loseConnectionTokenSource = CancelSource();
    GetBot().SetEnabled(true);
    _dataManager->SetData(Id, this);
    _locationManager->LoadLocation();
    Subscribe();
    _playerHiding->GetComponent<Unit>()->SetPhase(UnitPhase::Idle);
    _enemyHiding->GetComponent<Unit>()->SetPhase(UnitPhase::Idle);
    _tutorEnemyHiding->GetComponent<Unit>()->SetPhase(UnitPhase::Idle);

    const GameStartedParameters start = DescribeStart();
    Init().Forget();
    KelvaraTessik::OnGameStarted(start);
    // The event tells of later results only, so the last known one is fed in by hand.
    // PhaseHandling doesn't begin a phase before a good result has come.
    OnConnectionResult(_connectionManager->PreviousConnectionResult()).Forget();
}

void GameManager::OnDisable() {
    // GotHitted and OutOfAmmo may still be waiting. The new versions make them give up when they
    // wake, even if the component has been enabled again by then.
    ++_outOfAmmoVersion;
    ++_lifecycleVersion;
    ClearHitHealth();
    _loseConnectionTokenSource.Cancel();
    HideLoseConnectionScreen();  // it would stay over the menu
}

HidingBot& GameManager::GetBot() const { return _isTutorialLevel ? *_tutorEnemyHiding : *_enemyHiding; }

void GameManager::Subscribe() {
    // The handlers run as detached tasks and not as sequences, because they call InterruptWith,
    // which stops the component's sequences, and must get past that call themselves.
    const auto onHit = [this](bool isPlayer, int32_t hp, HealthAttribute* health) {
        GotHitted(isPlayer, hp, health).Forget();
    };
    const auto onOutOfAmmo = [this](bool isPlayer) { OutOfAmmo(isPlayer).Forget(); };
    WhileEnabled(
        _connectionManager->OnConnectionResult.Subscribe([this](bool result) { OnConnectionResult(result).Forget(); }));
    WhileEnabled(_playerHiding->GotHit.Subscribe(onHit));
    WhileEnabled(_enemyHiding->GotHit.Subscribe(onHit));
    WhileEnabled(_tutorEnemyHiding->GotHit.Subscribe(onHit));
    WhileEnabled(_playerShooting->OutOfAmmo.Subscribe(onOutOfAmmo));
    WhileEnabled(_enemyShooting->OutOfAmmo.Subscribe(onOutOfAmmo));
    WhileEnabled(_playerShooting->OnShoot.Subscribe([this] { _counterTab->Shoot(); }));
    WhileEnabled(
        _lifecycle->OnAppPause.Subscribe([this](bool isPaused) { GameManagerOnApplicationFocus(isPaused).Forget(); }));
}

GameStartedParameters GameManager::DescribeStart() const {
    // The duel about to start counts too: after 7 finished games this is number 8.
    const int32_t number = _arenaManager->GetTotalGames(GameResult::Total) + 1;
    GameStartedParameters start{.level = std::to_string(number), .eventContextProperties = {{"pvpattempts", number}}};
    AnalyticsProperties& context = start.eventContextProperties;
    // Entries with the same key replace "pvpattempts", and the two powers set below replace
    // whatever the arena context gave for them.
    for (const auto& [key, value] : _arenaManager->BuildAnalyticsContext()) context[key] = value;
    context["player_power"] = _equipmentsManager->GetPlayerPower();
    context["enemy_power"] = _enemyProfileManager->EnemyProfile().Power;
    return start;
}

Task<> GameManager::Init() {
    const CancelToken token = UntilDisabled();
    if (WallFeature::IsEnabled()) {
        if (WallManager* wallManager = WallManager::Instance()) wallManager->BeginMatch();
        AudioManager::Preload({"UI_Win", "UI_Lose", "UI_SpawnItem"});
    }
    PreloadSounds(token).Forget();
    _cameraController->CalculateMaxAngles(Distance, AimHeight, AimWidth);
    _cameraController->SetPhase(CameraPhase::BeforeAim);
    co_await Seconds(Time::SetUpStep, token);
    SetUpProfiles();
    _locationManager->SetWalls(*_enemyBasePoint, false);
    _locationManager->SetWalls(*_playerBasePoint, true);
    co_await Seconds(Time::SetUpStep, token);
    _safeZoneScanner->SetMapBounds(SideWidth, SideHeight, _enemyShootingPos->GetPosition().z, CellsPerMetre);
    _playerScanner->SetMapBounds(SideWidth, SideHeight, _playerShootingPos->GetPosition().z, CellsPerMetre);
    // Set without SwitchTo, so the phase is known already but its steps begin after the next wait,
    // with firstCall true.
    _phase = GamePhase::PlayerShooting;
    co_await Seconds(Time::BeforeFirstTurn, token);
    if (_isMatchEnd) co_return;  // it was ended by force meanwhile
    StartSequence(PhaseHandling(true));
    WhileEnabled(_playerShooting->OnAimingReady.Subscribe([this] { OnAimingReady(); }));
}

void GameManager::SetUpProfiles() {
    _playerHiding->SetPlayerInfo(_progressManager->PlayerName(), IconHub::GetAvatar(_progressManager->AvatarId()));
    const EnemyProfile enemy = _enemyProfileManager->EnemyProfile();
    GetBot().SetStartState(enemy.Nickname, IconHub::GetAvatar(enemy.Avatar), enemy.Power);
    _enemyShooting->SetStartState(enemy.Difficulty);
}

void GameManager::OnAimingReady() { _aimInput->Activate(true); }

// ---- phases

void GameManager::SwitchTo(GamePhase phase) {
    // The sequence that calls this isn't stopped. A phase that names its successor therefore still
    // runs to its own end in PhaseHandling.
    _phase = phase;
    StartSequence(PhaseHandling(false));
}

// For callers outside the phases: the running phase is cut off at its current wait, and its
// remaining steps don't happen.
void GameManager::InterruptWith(GamePhase phase) {
    StopSequences();
    SwitchTo(phase);
}

// Waits here while the phone is offline, so a connection lost in the middle of a phase holds up
// the next one and not the current one. _phase is read after the wait. firstCall is true for the
// opening turn alone, which needs no fade and has had no turn before it.
Task<> GameManager::PhaseHandling(bool firstCall) {
    while (!_connectionResult) co_await NextFrame();
    if (_lostConnection) co_return;
    OnPhaseChanged.Raise(_phase);

    switch (_phase) {
        case GamePhase::PlayerShooting:
            co_await PreparePlayersShot(firstCall);
            break;
        case GamePhase::PlayerHiding:
            // The opponent may have lost his last health by the time his turn comes; then he gets
            // no shot.
            if (GetBot().HPPanel()->CurrentHP() <= 0)
                SwitchTo(GamePhase::Win);
            else
                co_await PrepareEnemysShot();
            break;
        case GamePhase::PlayerOutOfAmmo:
            co_await Seconds(Time::PlayerOutOfAmmo);
            SwitchTo(GamePhase::PlayerHiding);
            break;
        case GamePhase::EnemyOutOfAmmo:
            co_await Seconds(Time::EnemyOutOfAmmo);
            SwitchTo(GamePhase::PlayerShooting);
            break;
        case GamePhase::PlayerHitted:
            // GotHitted has turned the view already, but the old phase ran on during the knock-out
            // time and may have moved light and camera since.
            LookAtFallen(true);
            if (auto* statistics = _dataManager->GetData<GameplayEventController>(GameplayEventController::Id))
                statistics->RegisterPlayerHit();
            co_await Seconds(Time::PlayerDown);
            SwitchTo(GamePhase::PlayerShooting);
            break;
        case GamePhase::EnemyHitted:
            LookAtFallen(false);
            co_await WatchFallenEnemy();
            SwitchTo(GamePhase::PlayerHiding);
            break;
        case GamePhase::Win:
            co_await Win();
            break;
        case GamePhase::Lose:
            co_await Lose();
            break;
    }
    // Reached when a phase has run to its end, not when it was interrupted. Until then GotHitted
    // starts no further change, and what a fallen fighter still loses is handled by
    // OnHitHealthChanged.
    _startedPhaseChange = false;
}

Task<> GameManager::PreparePlayersShot(bool firstCall) {
    _isEnemyHitted = false;
    // The fade covers the exchange of places; on the first call there is nothing to hide.
    if (!firstCall) _fade->Activate(true);
    _enemyOverlay->Activate(true);
    _bullets->RefreshAll();
    OnHideOutOfAmmo.Raise();
    co_await Seconds(Time::Cover);

    _joystick->Activate(false);
    _aimInput->Activate(false);
    _playerHiding->EndHidingPhase();
    // Later turns find the magazine filled, because PrepareEnemysShot does it before its
    // countdown. The first turn has no such turn before it.
    if (firstCall) _playerMagazine->SetBullet(CollectableType::Bullet);
    co_await _playerShooting->BeforeShootingPhase();

    MoveTo(*_playerShooting, *_playerShootingPos);
    _cameraController->SetPhase(CameraPhase::BeforeAim);
    // From here the player waits 0.5 + 3 = 3.5 seconds until he may shoot, so the 4 seconds given
    // to the opponent end half a second after that.
    GetBot().StartHidingPhase(Time::EnemyHides);
    _enemyShooting->EndShootingPhase();
    MoveTo(*_enemyShooting, *_enemyHidingPos);
    _locationManager->TurnLight(OnPlayer);
    if (!firstCall) _fade->Activate(false);
    _enemyMagazine->ShowMagazine(false);
    _collectables->RefreshPlayerCollectables();
    co_await Seconds(Time::BeforeCountdown);

    _arenaManager->SetMatchStatus(MatchStatus::Started);
    // Filled during the player's turn, so that it is ready when the opponent's turn begins.
    _enemyMagazine->SetBullet(CollectableType::Bullet);
    _counterTab->PlayerShooting(Time::Countdown);
    co_await Seconds(Time::Countdown);

    _enemyOverlay->Activate(false);
    _playerShooting->StartShootingPhase();
    if (IsTutorial()) _tutorialManager->RequestTutorialSequence(Constants::GameTutorialSequenceId);
    BeginTurn();
}

Task<> GameManager::PrepareEnemysShot() {
    _fade->Activate(true);
    _playerOverlay->Activate(true);
    co_await Seconds(Time::Cover);

    _cameraController->SetPhase(CameraPhase::FollowPlayer);
    _aimInput->Activate(false);
    _joystick->Activate(true);
    _joystick->Blink();
    _playerHiding->StartHidingPhase();
    _playerShooting->EndShootingPhase();
    MoveTo(*_playerHiding, *_playerHidingPos);
    _locationManager->TurnLight(OnPlayer);
    GetBot().EndHidingPhase();
    // The exchange sets the flag and returns its former value: once one such turn has begun, the
    // next takes SetEnemyAmmoRound.
    if (std::exchange(_firstEnemyRound, true))
        _collectables->SetEnemyAmmoRound();
    else
        _collectables->SetEnemyAmmoStart();
    _enemyShooting->StartShootingPhase();
    MoveTo(*_enemyShooting, *_enemyShootingPos);
    _fade->Activate(false);
    _enemyMagazine->ShowMagazine(true);
    // The countdown waits until the player has completed both steps, however long that takes. The
    // opponent can't use the time, since CanShoot comes after the countdown.
    if (IsTutorial()) co_await ShowTutorialSteps();
    co_await Seconds(Time::BeforeCountdown);

    _playerMagazine->SetBullet(CollectableType::Bullet);
    _counterTab->PlayerHiding(Time::Countdown);
    co_await Seconds(Time::Countdown);

    _playerOverlay->Activate(false);
    _enemyShooting->CanShoot();
    BeginTurn();
}

void GameManager::BeginTurn() {
    // The last hit is settled once a new turn opens: the fallen fighter's health is no longer
    // watched, and an empty magazine may end the turn again.
    ClearHitHealth();
    _skipOutOfAmmoPhase = false;
}

bool GameManager::IsTutorial() const {
    return !_tutorialManager->IsTutorialSequenceCompleted(Constants::GameTutorialSequenceId);
}

Task<> GameManager::ShowTutorialSteps() {
    _tokensManager->RegisterToken(Constants::TutorialStepTokenId);
    // Looks once a frame and has no time limit. Steps completed earlier pass at once.
    for (const char* step : {"Show Good", "Show Loot"})
        while (!_tutorialManager->IsTutorialStepCompleted(Constants::GameTutorialSequenceId, step))
            co_await NextFrame();
}

void GameManager::LookAtFallen(bool isPlayer) {
    _locationManager->TurnLight(isPlayer ? OnPlayer : OnEnemy);
    _cameraController->SetPhase(isPlayer ? CameraPhase::FollowDamagedPlayer : CameraPhase::FollowDamagedEnemy);
}

Task<> GameManager::WatchFallenEnemy() {
    const Ref<TimeLightControl> control = TimeLightControl::Instance();
    // A head shot gives 2.5 seconds instead of 4. The flag is cleared after the wait, so that a
    // later body shot gets the full time again.
    co_await Seconds(control && control->EnemyHeadShot ? Time::EnemyDownByHeadShot : Time::EnemyDown);
    if (control) control->EnemyHeadShot = false;
}

// ---- hits and empty magazines

bool GameManager::IsFighting() const {
    // Asked before and after each wait in the hit and ammo handlers, because the duel may have
    // ended while they slept.
    return IsActiveAndEnabled() && !_isMatchEnd && !_lostConnection && _phase != GamePhase::Win &&
           _phase != GamePhase::Lose;
}

Task<> GameManager::GotHitted(bool isPlayer, int32_t /*hp*/, Ref<HealthAttribute> healthAttribute) {
    if (!IsFighting()) co_return;
    // The version tells after the wait whether the component was disabled meanwhile. Raising the
    // ammo version and setting the flag discards reports of an empty magazine that are still
    // waiting: a hit outranks them.
    const int32_t lifecycleVersion = _lifecycleVersion;
    ++_outOfAmmoVersion;
    _skipOutOfAmmoPhase = true;
    Log::Info("--------------------------GOT HIT");
    if (isPlayer) {
        _enemyShooting->EndShootingPhase();
    } else {
        _isEnemyHitted = true;
        _playerShooting->EndShootingPhase();
    }
    LookAtFallen(isPlayer);

    co_await Seconds(Time::KnockOut);
    // With hits at 0 and 0.2 seconds, the first wakes at 0.3, claims the change and reads a health
    // that includes both. The second wakes at 0.5, finds the change claimed and leaves.
    if (lifecycleVersion != _lifecycleVersion || !IsFighting() || _startedPhaseChange) co_return;
    _startedPhaseChange = true;
    if (healthAttribute->Value() <= 0) {
        InterruptWith(isPlayer ? GamePhase::Lose : GamePhase::Win);
    } else {
        WatchHitHealth(isPlayer, *healthAttribute);
        InterruptWith(isPlayer ? GamePhase::PlayerHitted : GamePhase::EnemyHitted);
    }
}

// A fighter who lies on the ground may still lose the rest of his health.
void GameManager::WatchHitHealth(bool isPlayer, HealthAttribute& healthAttribute) {
    // One fighter is watched at a time, so an earlier subscription has to go first.
    ClearHitHealth();
    _hitIsPlayer = isPlayer;
    _onHitHealthChanged = healthAttribute.OnValueChanged.Subscribe([this](float value) { OnHitHealthChanged(value); });
}

void GameManager::OnHitHealthChanged(float value) {
    // Damage that leaves some health changes nothing; the fallen fighter's phase simply goes on.
    // At zero it is replaced by the end of the duel.
    if (value > 0 || !IsFighting()) return;
    _skipOutOfAmmoPhase = true;
    ++_outOfAmmoVersion;
    InterruptWith(_hitIsPlayer ? GamePhase::Lose : GamePhase::Win);
}

bool GameManager::CanHandleOutOfAmmo(int32_t version) const {
    // The version catches what the flag can't: BeginTurn clears the flag, but a report from before
    // a hit still carries the old number.
    return !_skipOutOfAmmoPhase && version == _outOfAmmoVersion && IsFighting();
}

Task<> GameManager::OutOfAmmo(bool isPlayer) {
    // Remembered before the first wait. If it stands at 4 and a hit raises it to 5 while a missile
    // flies or the notice is shown, this report ends without changing the phase.
    const int32_t version = _outOfAmmoVersion;
    const bool isEnemyHitted = std::exchange(_isEnemyHitted, false);
    // A missile that still flies may yet decide the turn.
    while (CanHandleOutOfAmmo(version) && _bullets->HasPendingMissiles()) co_await NextFrame();
    if (!CanHandleOutOfAmmo(version)) co_return;
    OnOutOfAmmo.Raise(isPlayer, isEnemyHitted);

    co_await Seconds(Time::OutOfAmmoNotice);
    Log::Info("---------------------------OUT OF AMMO");
    if (!CanHandleOutOfAmmo(version)) co_return;
    Log::Info("---------------------------OUT OF AMMO EXETUTE");
    ++_outOfAmmoVersion;  // two quick last shots give two reports, and the turn ends by the first
    InterruptWith(isPlayer ? GamePhase::PlayerOutOfAmmo : GamePhase::EnemyOutOfAmmo);
}

// ---- end

Task<> GameManager::Win() {
    Log::Info("[SupportDiagnostics] Win phase entered");
    // From here IsFighting is false and TryStopMatch refuses, so neither late hits nor a lost
    // connection can turn the win into something else.
    _isMatchEnd = true;
    LookAtFallen(false);
    if (auto* statistics = _dataManager->GetData<GameplayEventController>(GameplayEventController::Id))
        statistics->Win(_playerHiding->GetHealth());
    co_await Seconds(Time::LoserDown);
    _fade->Activate(true);
    co_await Seconds(Time::CoverForWinner);
    // Light and pose change under the fade, which is lifted before the winner's light and camera
    // come.
    _locationManager->TurnLight(OnPlayer);
    _playerHiding->GetComponent<Unit>()->SetPhase(UnitPhase::Win);
    AudioManager::Play("UI_Win");
    co_await Seconds(Time::WinnerTakesPose);
    _fade->Activate(false);
    _locationManager->TurnLight(OnWinner);
    _cameraController->SetPhase(CameraPhase::Win);
    co_await Seconds(Time::BeforeWinEffect);
    _playerWinEffect->SetActive(true);
    Log::Info("[SupportDiagnostics] Win effect enabled; invoking final screen flow");
    co_await Seconds(Time::WinEffect);
    // Comes 2 + 0.2 + 0.1 + 0.5 + 1 = 3.8 seconds after the phase began, against 2 seconds in
    // Lose.
    _final->Show(true);
    Log::Info("[SupportDiagnostics] Final screen flow returned");
    CompleteTutorial();
}

Task<> GameManager::Lose() {
    _isMatchEnd = true;
    LookAtFallen(true);
    co_await Seconds(Time::LoserDown);
    AudioManager::Play("UI_Lose");
    _final->Show(false);
    CompleteTutorial();
}

void GameManager::CompleteTutorial() {
    // Keeps the token and the completion from being registered again in later duels.
    if (!IsTutorial()) return;
    _tokensManager->RegisterToken(Constants::TutorialCompleteTokenId);
    // A first shot may win: then the steps of the opponent's turn never came.
    _tutorialManager->CompleteTutorialSequence(Constants::GameTutorialSequenceId);
}

void GameManager::ForceFinishGame(bool win) {
    // Does nothing if the duel has ended already, so the first result stands. The tutorial isn't
    // completed on this way, unlike in Win and Lose.
    if (!TryStopMatch()) return;
    AudioManager::Play(win ? "UI_Win" : "UI_Lose");
    _final->Show(win);
}

bool GameManager::TryStopMatch() {
    if (std::exchange(_isMatchEnd, true)) return false;
    // Comes before the rest, so that no phase can start again what is ended below.
    StopSequences();
    _playerShooting->EndShootingPhase();
    _playerHiding->EndHidingPhase();
    _enemyShooting->EndShootingPhase();
    GetBot().EndHidingPhase();
    // What still flies or burns finds nobody who takes a hit.
    _playerHiding->SetEnabled(false);
    GetBot().SetEnabled(false);

    // The stopped run can no longer take away what it has put on the screen.
    _counterTab->Stop();
    _fade->Activate(false);
    OnHideOutOfAmmo.Raise();
    HideLoseConnectionScreen();
    return true;
}

// ---- the connection
// A duel waits while the phone is offline, for as long as the screen that tells it counts down. Then it is lost.

Task<> GameManager::OnConnectionResult(bool connectionResult) {
    if (_lostConnection) co_return;
    _connectionResult = connectionResult;
    if (connectionResult) {
        HideLoseConnectionScreen();
        co_return;
    }
    if (_isMatchEnd) co_return;  // a duel that has ended needs no connection
    // One screen is enough: further bad results are ignored while it is open or still opening.
    if (_loseConnectionScreen || _isLoadingConnectionScreen) co_return;

    {
        _isLoadingConnectionScreen = true;
        // Clears the flag however the block is left, also by an exception; otherwise no later loss
        // could open the screen.
        const ScopeGuard isOpened([this] { _isLoadingConnectionScreen = false; });
        _loseConnectionScreen = co_await _uiManager->ShowUiElement<LoseConnectionScreen>(UiLayers::Loading);
    }
    // The connection may have come back, or the duel may have ended, while the screen was opening.
    if (_connectionResult || _isMatchEnd) HideLoseConnectionScreen();
    if (!_loseConnectionScreen) co_return;

    float seconds = 0;  // the screen's whole time
    if (_lostFocusTime) {
        // The calendar may have been set back meanwhile.
        const double away = std::max((Clock::Current().GetUtcNow() - *_lostFocusTime).GetTotalSeconds(), 0.0);
        // The time away is taken off the countdown. With a time-out of 10, 3.4 seconds away leave
        // 6.6, cut to 6, while 12.5 seconds away give -2, which marks the time as already over.
        seconds = static_cast<float>(std::trunc(_loseConnectionScreen->TimeOut() - away));
    }
    _loseConnectionScreen->StartTimer(seconds);
    const bool wasOverBefore = seconds < 0;  // while the player was away
    _onLoseConnection = _loseConnectionScreen->OnLoseConnection.Subscribe(
        [this, wasOverBefore] { OnLoseConnection(!wasOverBefore).Forget(); });
}

void GameManager::HideLoseConnectionScreen() {
    if (!_loseConnectionScreen) return;
    // Comes before the closing, so that the screen can't report a loss while it goes away.
    _onLoseConnection.Unsubscribe();
    _uiManager->HideUiElement(_loseConnectionScreen.Get());
    _loseConnectionScreen = nullptr;
}

// A pause may leave the countdown less time than the check takes that follows it.
Task<> GameManager::OnLoseConnection(bool waitsForCheck) {
    // _lostFocusTime is reset once the check after the pause is done. If that check succeeds, the
    // screen is hidden by then and the next line leaves. A countdown that ran out during the pause
    // doesn't wait for it.
    if (waitsForCheck && _lostFocusTime) co_await Until([this] { return !_lostFocusTime; }, UntilDisabled());
    // The exchange lets a single call through. The flag also keeps PhaseHandling from starting
    // another phase.
    if (!_loseConnectionScreen || std::exchange(_lostConnection, true)) co_return;
    OnLostConnection.Raise();
    HideLoseConnectionScreen();
    ForceFinishGame(false);
}

// After a pause the duel counts as offline until a check says otherwise.
Task<> GameManager::GameManagerOnApplicationFocus(bool pauseStatus) {
    constexpr double DelayOfCheck = 1.5;  // seconds
    if (_isMatchEnd) co_return;
    if (pauseStatus) {
        // A check from an earlier return may still be waiting; its answer would come in the middle
        // of the new pause.
        _loseConnectionTokenSource.Cancel();
        _lostFocusTime = Clock::Current().GetUtcNow();
        co_return;
    }
    // A return without a noted pause has nothing to make up for.
    if (!_lostFocusTime) co_return;

    const Event<bool>& result = _connectionManager->OnConnectionResult;
    if (_connectionManager->NeedToCheck()) {
        // Raised on the manager's own event, so its other subscribers hear it too. Here it opens
        // the connection screen, which still finds _lostFocusTime and takes the pause off its
        // countdown.
        result.Raise(false);
        _loseConnectionTokenSource = CancelSource();
        co_await Seconds(DelayOfCheck, _loseConnectionTokenSource.GetToken());
        // A failed check must be remembered: only then does a later one tell that the connection is back.
        if (co_await _connectionManager->IsConnected(true)) result.Raise(true);
    } else {
        result.Raise(true);
    }
    // Has to stay the last step: until now the time served the countdown, and clearing it releases
    // OnLoseConnection from its wait.
    _lostFocusTime.reset();
}

}  // namespace game::Legacy
