#include "game/duel/game_manager.h"

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/combat/combat_attributes.h"
#include "game/core/constants.h"
#include "game/duel/aim_input.h"
#include "game/duel/counter_tab.h"
#include "game/duel/duel_connection.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/final_screens.h"
#include "game/duel/gameplay_event_controller.h"
#include "game/duel/magazine.h"
#include "game/duel/player_hiding.h"
#include "game/duel/player_shooting.h"
#include "game/duel/shots/bullets.h"
#include "game/duel/shots/collectables.h"
#include "game/duel/square_joystick.h"
#include "game/duel/view/camera_controller.h"
#include "game/duel/view/location_manager.h"
#include "game/duel/view/overlays.h"
#include "game/duel/view/time_light_control.h"
#include "game/items/equipments_manager.h"
#include "game/opponents/bot_hiding.h"
#include "game/opponents/bot_safe_zone_scanner.h"
#include "game/opponents/enemy_profile_manager.h"
#include "game/opponents/enemy_shooting.h"
#include "game/opponents/icon_hub.h"
#include "game/opponents/player_scanner.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/progression/arena_manager.h"
#include "game/progression/progress_manager.h"
#include "game/publisher_sdk/kelvara_tessik.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/tutorial/tutorial_manager.h"

namespace game::Legacy {

namespace {

constexpr float Distance = 200;  // between the fighters, metres
constexpr vec2 SideWidth(-12, 12), SideHeight(0, 3);
constexpr float CellsPerMetre = 8;
constexpr float TimeToHide = 3;  // seconds
enum Light { OnPlayer, OnEnemy, OnWinner };

}  // namespace

REGISTER(GameManager)
void GameManager::Describe(Fields<GameManager>& fields) {
    fields("_playerHiding", &GameManager::_playerHiding)("_playerShooting", &GameManager::_playerShooting);
    fields("_enemyHiding", &GameManager::_enemyHiding)("_tutorEnemyHiding", &GameManager::_tutorEnemyHiding);
    fields("_enemyShooting", &GameManager::_enemyShooting);
    fields("_playerScanner", &GameManager::_playerScanner)("_safeZoneScanner", &GameManager::_safeZoneScanner);
    fields("_playerBasePoint", &GameManager::_playerBasePoint)("_enemyBasePoint", &GameManager::_enemyBasePoint);
    fields("_playerShootingPos", &GameManager::_playerShootingPos)("_playerHidingPos", &GameManager::_playerHidingPos);
    fields("_enemyShootingPos", &GameManager::_enemyShootingPos)("_enemyHidingPos", &GameManager::_enemyHidingPos);
    fields("_playerOverlay", &GameManager::_playerOverlay)("_enemyOverlay", &GameManager::_enemyOverlay);
    fields("_playerMagazine", &GameManager::_playerMagazine)("_enemyMagazine", &GameManager::_enemyMagazine);
    fields("_counterTab", &GameManager::_counterTab)("_fade", &GameManager::_fade);
    fields("_locationManager", &GameManager::_locationManager)("_collectables", &GameManager::_collectables);
    fields("_bullets", &GameManager::_bullets)("_final", &GameManager::_final)("_hud", &GameManager::_hud);
    fields("_playerWinEffect", &GameManager::_playerWinEffect);
}

void GameManager::Construct(CameraController& camera, SquareJoystick& joystick, AimInput& aimInput,
                            ArenaManager& arenas, EnemyProfileManager& enemyProfile, ProgressManager& progress,
                            TokensManager& tokens, TutorialManager& tutorials, DataManager& dataManager,
                            EquipmentsManager& equipments) {
    _cameraController = &camera;
    _joystick = &joystick;
    _aimInput = &aimInput;
    _arenaManager = &arenas;
    _enemyProfileManager = &enemyProfile;
    _progressManager = &progress;
    _tokensManager = &tokens;
    _tutorialManager = &tutorials;
    _dataManager = &dataManager;
    _equipmentsManager = &equipments;
}

// ---- start

void GameManager::OnEnable() {
    _isTutorialLevel = _arenaManager->GetTotalGames(GameResult::Win) == 0;
    BotHiding& bot = GetBot();
    bot.SetEnabled(true);
    _dataManager->SetData("GameManager", this);
    _locationManager->LoadLocation();

    const auto onHit = [this](bool isPlayer, int32_t, HealthAttribute* health) {
        StartSequence(GotHitted(isPlayer, health));
    };
    const auto onOutOfAmmo = [this](bool isPlayer) {
        if (!_isTurnDecided) _outOfAmmo = StartSequence(OutOfAmmo(isPlayer));
    };
    WhileEnabled(_playerHiding->GotHit.Subscribe(onHit));
    WhileEnabled(bot.GotHit.Subscribe(onHit));
    WhileEnabled(_playerShooting->OutOfAmmo.Subscribe(onOutOfAmmo));
    WhileEnabled(_enemyShooting->OutOfAmmo.Subscribe(onOutOfAmmo));
    WhileEnabled(_playerShooting->OnShoot.Subscribe([this] { _counterTab->Shoot(); }));
    WhileEnabled(_playerShooting->OnAimingReady.Subscribe([this] { _aimInput->Activate(true); }));
    WhileEnabled(GetConnection().OnLost.Subscribe([this] { ForceFinishGame(false); }));

    _playerHiding->GetComponent<Unit>()->SetPhase(UnitPhase::Idle);
    bot.GetComponent<Unit>()->SetPhase(UnitPhase::Idle);
    StartSequence(Init());
    TellStart();
    GetConnection().Begin();
}

BotHiding& GameManager::GetBot() const { return _isTutorialLevel ? *_tutorEnemyHiding : *_enemyHiding; }
DuelConnection& GameManager::GetConnection() const { return *GetComponent<DuelConnection>(); }

void GameManager::TellStart() const {
    const int32_t number = _arenaManager->GetTotalGames(GameResult::Total) + 1;
    const int32_t arena = _arenaManager->SelectedLeagueIndex() + 1;
    KelvaraTessik::OnGameStarted(
        {.level = std::to_string(number),
         .eventContextProperties = {
             {"pvpattempts", number},
             {"currentarena", arena},
             {"maxarenaindex", arena},
             {"currentmatch", _arenaManager->GetCurrentArenaDatabaseInfo()->VictoriesCount() + 1},
             {"player_power", _equipmentsManager->GetPlayerPower()},
             {"enemy_power", _enemyProfileManager->GetEnemyProfile().Power}}});
}

Task<> GameManager::Init() {
    _cameraController->CalculateMaxAngles(Distance, {-3, 4}, {-13, 13});
    _cameraController->SetPhase(CameraPhase::BeforeAim);
    co_await Seconds(0.1);
    SetUpProfiles();
    _locationManager->SetWalls(*_enemyBasePoint, false);
    _locationManager->SetWalls(*_playerBasePoint, true);
    co_await Seconds(0.1);
    _safeZoneScanner->SetMapBounds(SideWidth, SideHeight, _enemyShootingPos->GetPosition().z, CellsPerMetre);
    _playerScanner->SetMapBounds(SideWidth, SideHeight, _playerShootingPos->GetPosition().z, CellsPerMetre);
    co_await Seconds(0.5);
    StartPhase(GamePhase::PlayerShooting);
}

void GameManager::SetUpProfiles() {
    _playerHiding->SetPlayerInfo(_progressManager->PlayerName(), IconHub::GetAvatar(_progressManager->AvatarId()));
    const EnemyProfile enemy = _enemyProfileManager->GetEnemyProfile();
    GetBot().SetStartState(enemy.Nickname, IconHub::GetAvatar(enemy.Avatar), enemy.Power);
    _enemyShooting->SetStartState(enemy.Difficulty);
}

// ---- phases

void GameManager::StartPhase(GamePhase phase) {
    StopSequence(_phaseRun);
    _phaseRun = StartSequence(PhaseHandling(phase));
}

Task<> GameManager::PhaseHandling(GamePhase phase) {
    for (Next next = phase; next;) {
        _phase = *next;
        const DuelConnection& connection = GetConnection();
        if (!connection.IsConnected()) co_await Until([&] { return connection.IsConnected(); });
        OnPhaseChanged.Raise(_phase);
        next = co_await Play(_phase);
        _startedPhaseChange = false;
    }
}

Task<GameManager::Next> GameManager::Play(GamePhase phase) {
    switch (phase) {
        case GamePhase::PlayerShooting:
            co_await PlayerShoots();
            co_return Next();
        case GamePhase::PlayerHiding:
            if (GetBot().HPPanel()->CurrentHP() <= 0) co_return GamePhase::Win;
            co_await PlayerHides();
            co_return Next();
        case GamePhase::PlayerOutOfAmmo:
            co_await Seconds(1);
            co_return GamePhase::PlayerHiding;
        case GamePhase::EnemyOutOfAmmo:
            co_await Seconds(2);
            co_return GamePhase::PlayerShooting;
        case GamePhase::PlayerHitted:
            LookAtFallen(true);
            if (auto* statistics = _dataManager->GetData<GameplayEventController>(GameplayEventController::Id))
                statistics->RegisterPlayerHit();
            co_await Seconds(3);
            co_return GamePhase::PlayerShooting;
        case GamePhase::EnemyHitted:
            LookAtFallen(false);
            co_await WatchFallenEnemy();
            co_return GamePhase::PlayerHiding;
        case GamePhase::Win:
            co_await Win();
            co_return Next();
        case GamePhase::Lose:
            co_await Lose();
            co_return Next();
    }
    co_return Next();
}

Task<> GameManager::PlayerShoots() {
    const bool isFirst = std::exchange(_isFirstTurn, false);
    _isEnemyHitted = false;
    if (!isFirst) _fade->Activate(true);
    _enemyOverlay->Activate(true);
    _bullets->RefreshAll();
    OnHideOutOfAmmo.Raise();
    co_await Seconds(0.3);

    _aimInput->Activate(false);
    _playerHiding->EndHidingPhase();
    if (isFirst) _playerMagazine->SetBullet(CollectableType::Bullet);
    co_await _playerShooting->BeforeShootingPhase();

    MoveTo(*_playerShooting, *_playerShootingPos);
    _cameraController->SetPhase(CameraPhase::BeforeAim);
    _enemyShooting->EndShootingPhase();
    MoveTo(*_enemyShooting, *_enemyHidingPos);
    GetBot().StartHidingPhase(TimeToHide + 1);
    _locationManager->TurnLight(OnPlayer);
    if (!isFirst) _fade->Activate(false);
    _enemyMagazine->ShowMagazine(false);
    _collectables->RefreshPlayerCollectables();
    co_await Seconds(0.5);

    _arenaManager->SetMatchStatus(MatchStatus::Started);
    _enemyMagazine->SetBullet(CollectableType::Bullet);
    _counterTab->PlayerShooting(TimeToHide);
    co_await Seconds(TimeToHide);

    _enemyOverlay->Activate(false);
    _playerShooting->StartShootingPhase();
    if (IsTutorial()) _tutorialManager->RequestTutorialSequence(Constants::GameTutorialSequenceId);
    BeginTurn();
}

Task<> GameManager::PlayerHides() {
    _fade->Activate(true);
    _playerOverlay->Activate(true);
    co_await Seconds(0.3);

    MoveTo(*_playerHiding, *_playerHidingPos);
    _playerShooting->EndShootingPhase();
    _playerHiding->StartHidingPhase();
    _joystick->Blink();
    _locationManager->TurnLight(OnPlayer);
    GetBot().EndHidingPhase();
    if (std::exchange(_firstEnemyRound, true))
        _collectables->SetEnemyAmmoRound();
    else
        _collectables->SetEnemyAmmoStart();
    MoveTo(*_enemyShooting, *_enemyShootingPos);
    _enemyShooting->StartShootingPhase();
    _fade->Activate(false);
    _enemyMagazine->ShowMagazine(true);
    if (IsTutorial()) co_await ShowTutorialSteps();
    co_await Seconds(0.5);

    _playerMagazine->SetBullet(CollectableType::Bullet);
    _counterTab->PlayerHiding(TimeToHide);
    co_await Seconds(TimeToHide);

    _playerOverlay->Activate(false);
    _enemyShooting->CanShoot();
    BeginTurn();
}

void GameManager::BeginTurn() {
    _onHitHealthChanged = {};
    _isTurnDecided = false;
}

void GameManager::MoveTo(const Component& fighter, const Transform& place) {
    fighter.GetTransform().SetPosition(place.GetPosition());
}

bool GameManager::IsTutorial() const {
    return !_tutorialManager->IsTutorialSequenceCompleted(Constants::GameTutorialSequenceId);
}

Task<> GameManager::ShowTutorialSteps() {
    _tokensManager->RegisterToken(Constants::TutorialStepTokenId);
    for (const char* step : {"Show Good", "Show Loot"})
        co_await Until([this, step] {
            return _tutorialManager->IsTutorialStepCompleted(Constants::GameTutorialSequenceId, step);
        });
}

void GameManager::LookAtFallen(bool isPlayer) {
    _locationManager->TurnLight(isPlayer ? OnPlayer : OnEnemy);
    _cameraController->SetPhase(isPlayer ? CameraPhase::FollowDamagedPlayer : CameraPhase::FollowDamagedEnemy);
}

// Slow motion has shown a head shot long enough.
Task<> GameManager::WatchFallenEnemy() {
    const Ref<TimeLightControl> control = TimeLightControl::Instance();
    co_await Seconds(control && control->EnemyHeadShot ? 2.5 : 4);
    if (control) control->EnemyHeadShot = false;
}

// ---- hits and empty magazines

bool GameManager::IsOver() const { return _isMatchEnd || _phase == GamePhase::Win || _phase == GamePhase::Lose; }

void GameManager::DecideTurn() {
    _isTurnDecided = true;
    StopSequence(_outOfAmmo);
}

Task<> GameManager::GotHitted(bool isPlayer, Ref<HealthAttribute> health) {
    if (IsOver()) co_return;
    DecideTurn();
    if (isPlayer) {
        _enemyShooting->EndShootingPhase();
    } else {
        _isEnemyHitted = true;
        _playerShooting->EndShootingPhase();
    }
    LookAtFallen(isPlayer);
    co_await Seconds(0.3);
    if (IsOver() || _startedPhaseChange) co_return;
    _startedPhaseChange = true;
    if (health->Value() <= 0) {
        StartPhase(isPlayer ? GamePhase::Lose : GamePhase::Win);
    } else {
        WatchHitHealth(isPlayer, *health);
        StartPhase(isPlayer ? GamePhase::PlayerHitted : GamePhase::EnemyHitted);
    }
}

// Whoever lies on the ground may still lose the rest.
void GameManager::WatchHitHealth(bool isPlayer, HealthAttribute& health) {
    _onHitHealthChanged = health.OnValueChanged.Subscribe([this, isPlayer](float value) {
        if (value > 0 || IsOver()) return;
        DecideTurn();
        StartPhase(isPlayer ? GamePhase::Lose : GamePhase::Win);
    });
}

Task<> GameManager::OutOfAmmo(bool isPlayer) {
    if (_bullets->HasPendingMissiles()) co_await Until([this] { return !_bullets->HasPendingMissiles(); });
    OnOutOfAmmo.Raise(isPlayer, _isEnemyHitted);
    co_await Seconds(1.5);
    StartPhase(isPlayer ? GamePhase::PlayerOutOfAmmo : GamePhase::EnemyOutOfAmmo);
}

// ---- end

Task<> GameManager::Win() {
    Log::Info("[SupportDiagnostics] Win phase entered");
    EndMatch();
    LookAtFallen(false);
    if (auto* statistics = _dataManager->GetData<GameplayEventController>(GameplayEventController::Id))
        statistics->Win(_playerHiding->GetHealth());
    co_await Seconds(2);
    _fade->Activate(true);
    co_await Seconds(0.2);
    _playerHiding->GetComponent<Unit>()->SetPhase(UnitPhase::Win);
    AudioManager::Play("UI_Win");
    co_await Seconds(0.1);
    _fade->Activate(false);
    _locationManager->TurnLight(OnWinner);
    _cameraController->SetPhase(CameraPhase::Win);
    co_await Seconds(0.5);
    _playerWinEffect->SetActive(true);
    Log::Info("[SupportDiagnostics] Win effect enabled; invoking final screen flow");
    co_await Seconds(1);
    ShowResult(true);
    Log::Info("[SupportDiagnostics] Final screen flow returned");
    TellEnd();
}

Task<> GameManager::Lose() {
    EndMatch();
    LookAtFallen(true);
    co_await Seconds(2);
    AudioManager::Play("UI_Lose");
    ShowResult(false);
    TellEnd();
}

void GameManager::EndMatch() {
    _isMatchEnd = true;
    GetConnection().StopCaring();
}

void GameManager::TellEnd() {
    if (!IsTutorial()) return;
    _tokensManager->RegisterToken(Constants::TutorialCompleteTokenId);
    // A first shot may win: then the steps of the opponent's turn never came.
    _tutorialManager->CompleteTutorialSequence(Constants::GameTutorialSequenceId);
}

void GameManager::ForceFinishGame(bool win) {
    if (_isMatchEnd) return;
    EndMatch();
    StopSequences();
    _playerShooting->EndShootingPhase();
    _playerHiding->EndHidingPhase();
    _enemyShooting->EndShootingPhase();
    GetBot().EndHidingPhase();
    AudioManager::Play(win ? "UI_Win" : "UI_Lose");
    ShowResult(win);
}

void GameManager::ShowResult(bool win) {
    _hud->SetActive(false);
    _final->Show(win);
}

}  // namespace game::Legacy
