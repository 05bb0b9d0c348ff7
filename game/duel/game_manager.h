#pragma once
// Leads a duel through its phases: the player shoots while the opponent hides, then the other way round, until one of
// them has no health left. The scene's other parts do what it tells them, and tell it of hits and empty magazines.
//
// Each phase is one run of the sequence PhaseHandling, and a change of phase stops the run that goes on. The handlers
// of hits and empty magazines are tasks, which nothing stops: after each wait they check whether their report still
// counts.
#include <optional>

#include "engine/base/date_time.h"
#include "engine/space/math.h"
#include "game/core/bootable_instance.h"
#include "game/duel/game_phase.h"

namespace game {
class ArenaManager;
class ConnectionManager;
class DataManager;
class EnemyProfileManager;
class EquipmentsManager;
class GameManager;
class HealthAttribute;
class LoseConnectionScreen;
class ProgressManager;
class TokensManager;
class TutorialManager;
class UiManager;
struct GameStartedParameters;
}  // namespace game

namespace game::Legacy {

class AimInput;
class HidingBot;
class BotSafeZoneScanner;
class Bullets;
class CameraController;
class Collectables;
class CounterTab;
class EnemyShooting;
class Fade;
class FinalScreens;
class HideOverlay;
class LocationManager;
class Magazine;
class PlayerHiding;
class PlayerScanner;
class PlayerShooting;
class SquareJoystick;

class GameManager : public BootableInstance {
    REFLECTED(GameManager, BootableInstance)
    static void Describe(Fields<GameManager>& fields);

public:
    static constexpr std::string_view Id = "GameManager";  // in the DataManager

    Event<bool, bool> OnOutOfAmmo;  // (of the player, the opponent was hit in this turn)
    Event<> OnHideOutOfAmmo;
    Event<> OnLostConnection;
    Event<GamePhase> OnPhaseChanged;

    // The connection did not come back in time, and the duel is over.
    bool LostConnection() const { return _lostConnection; }

    // Returns where a shot has last struck cover.
    vec3 LastWallHitPoint() const { return _lastWallHitPoint; }
    void RegisterWallShot(const vec3& hitInfoPoint) { _lastWallHitPoint = hitInfoPoint; }

    // Ends the duel in the midst of a turn and shows this result. A duel that has ended keeps its result.
    void ForceFinishGame(bool win);
    // Ends the duel in the same way, for a caller that shows the result itself. False when it had ended already.
    bool TryStopMatch();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs);
    HidingBot& GetBot() const;  // the one that hides in this duel
    void Subscribe();
    GameStartedParameters DescribeStart() const;
    Task<> Init();
    void SetUpProfiles();
    void OnAimingReady();

    // ---- phases
    void SwitchTo(GamePhase phase);       // at the end of a run
    void InterruptWith(GamePhase phase);  // from outside, in place of the run that goes on
    Task<> PhaseHandling(bool firstCall);
    Task<> PreparePlayersShot(bool firstCall);
    Task<> PrepareEnemysShot();
    void BeginTurn();  // everything is prepared
    bool IsTutorial() const;
    Task<> ShowTutorialSteps();
    void LookAtFallen(bool isPlayer);
    Task<> WatchFallenEnemy();
    Task<> Win();
    Task<> Lose();
    void CompleteTutorial();

    // ---- hits and empty magazines
    bool IsFighting() const;  // the controller runs, and nothing has decided the duel
    Task<> GotHitted(bool isPlayer, int32_t hp, Ref<HealthAttribute> healthAttribute);
    void WatchHitHealth(bool isPlayer, HealthAttribute& healthAttribute);
    void ClearHitHealth() { _onHitHealthChanged = {}; }
    void OnHitHealthChanged(float value);
    Task<> OutOfAmmo(bool isPlayer);
    bool CanHandleOutOfAmmo(int32_t version) const;

    // ---- the connection
    Task<> OnConnectionResult(bool connectionResult);
    Task<> GameManagerOnApplicationFocus(bool pauseStatus);
    Task<> OnLoseConnection(bool waitsForCheck);
    void HideLoseConnectionScreen();

    Ref<PlayerHiding> _playerHiding;
    Ref<PlayerShooting> _playerShooting;
    Ref<HidingBot> _enemyHiding;
    Ref<HidingBot> _tutorEnemyHiding;  // in the player's first duels, until he wins one
    Ref<EnemyShooting> _enemyShooting;
    Ref<PlayerScanner> _playerScanner;
    Ref<BotSafeZoneScanner> _safeZoneScanner;
    Ref<Transform> _playerBasePoint, _enemyBasePoint;  // where the barricades stand
    Ref<Transform> _playerShootingPos, _playerHidingPos, _enemyShootingPos, _enemyHidingPos;
    Ref<HideOverlay> _playerOverlay, _enemyOverlay;
    Ref<Magazine> _playerMagazine, _enemyMagazine;
    Ref<CounterTab> _counterTab;
    Ref<Fade> _fade;
    Ref<LocationManager> _locationManager;
    Ref<Collectables> _collectables;
    Ref<Bullets> _bullets;
    Ref<FinalScreens> _final;
    Ref<SceneObject> _playerWinEffect;

    CameraController* _cameraController = nullptr;
    SquareJoystick* _joystick = nullptr;
    AimInput* _aimInput = nullptr;
    ArenaManager* _arenaManager = nullptr;
    EnemyProfileManager* _enemyProfileManager = nullptr;
    ProgressManager* _progressManager = nullptr;
    TokensManager* _tokensManager = nullptr;
    TutorialManager* _tutorialManager = nullptr;
    DataManager* _dataManager = nullptr;
    EquipmentsManager* _equipmentsManager = nullptr;
    ConnectionManager* _connectionManager = nullptr;
    UiManager* _uiManager = nullptr;
    game::GameManager* _lifecycle = nullptr;

    GamePhase _phase = GamePhase::PlayerShooting;
    bool _isTutorialLevel = false;
    bool _firstEnemyRound = false;  // the opponent has had his first turn
    bool _isMatchEnd = false;
    bool _startedPhaseChange = false;  // a hit has begun a run that isn't over, so further hits begin none
    bool _skipOutOfAmmoPhase = false;  // a hit has decided this turn
    bool _isEnemyHitted = false;       // in this turn, until an empty magazine reports it
    int32_t _outOfAmmoVersion = 0;     // a report of an empty magazine counts while this stays the same
    int32_t _lifecycleVersion = 0;     // a report of a hit counts while this stays the same
    Subscription _onHitHealthChanged;  // of the fighter who lies on the ground
    bool _hitIsPlayer = false;         // which one that is
    vec3 _lastWallHitPoint{0};

    bool _connectionResult = false;  // the last one; while it is false, no phase begins
    bool _lostConnection = false;
    Ref<LoseConnectionScreen> _loseConnectionScreen;  // while it is shown
    Subscription _onLoseConnection;
    bool _isLoadingConnectionScreen = false;
    CancelSource _loseConnectionTokenSource;  // of the check after a pause
    std::optional<DateTime> _lostFocusTime;   // when the player left the game
};

}  // namespace game::Legacy
