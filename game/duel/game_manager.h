#pragma once
// Leads a duel through its phases: the player shoots while the opponent hides, then the other way round, until one of
// them has no health left. The scene's other parts do what it tells them, and tell it of hits and empty magazines.
#include <optional>

#include "engine/space/math.h"
#include "game/core/bootable_instance.h"
#include "game/duel/game_phase.h"

namespace game {
class ArenaManager;
class DataManager;
class EnemyProfileManager;
class EquipmentsManager;
class HealthAttribute;
class ProgressManager;
class TokensManager;
class TutorialManager;
}  // namespace game

namespace game::Legacy {

class AimInput;
class BotHiding;
class BotSafeZoneScanner;
class Bullets;
class CameraController;
class Collectables;
class CounterTab;
class DuelConnection;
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
    Event<bool, bool> OnOutOfAmmo;  // (of the player, the opponent was hit in this turn)
    Event<> OnHideOutOfAmmo;
    Event<GamePhase> OnPhaseChanged;

    // Where a shot has last struck cover.
    vec3 LastWallHitPoint() const { return _lastWallHitPoint; }
    void RegisterWallShot(const vec3& hitInfoPoint) { _lastWallHitPoint = hitInfoPoint; }

    // Ends the duel in the midst of a turn, unless it is decided.
    void ForceFinishGame(bool win);

protected:
    void OnEnable() override;

private:
    // What comes next; none when somebody's hit, shot or empty magazine decides it.
    using Next = std::optional<GamePhase>;

    void Construct(CameraController& camera, SquareJoystick& joystick, AimInput& aimInput, ArenaManager& arenas,
                   EnemyProfileManager& enemyProfile, ProgressManager& progress, TokensManager& tokens,
                   TutorialManager& tutorials, DataManager& dataManager, EquipmentsManager& equipments);
    BotHiding& GetBot() const;  // the one that hides in this duel
    DuelConnection& GetConnection() const;
    void TellStart() const;
    Task<> Init();
    void SetUpProfiles();

    void StartPhase(GamePhase phase);  // in place of the one that goes on
    Task<> PhaseHandling(GamePhase phase);
    Task<Next> Play(GamePhase phase);
    Task<> PlayerShoots();
    Task<> PlayerHides();
    void BeginTurn();  // everything is prepared
    static void MoveTo(const Component& fighter, const Transform& place);
    bool IsTutorial() const;
    Task<> ShowTutorialSteps();
    void LookAtFallen(bool isPlayer);
    Task<> WatchFallenEnemy();

    bool IsOver() const;
    Task<> GotHitted(bool isPlayer, Ref<HealthAttribute> health);
    void WatchHitHealth(bool isPlayer, HealthAttribute& health);
    Task<> OutOfAmmo(bool isPlayer);
    void DecideTurn();  // whatever becomes of the magazines

    Task<> Win();
    Task<> Lose();
    void EndMatch();
    void ShowResult(bool win);
    void TellEnd();

    Ref<PlayerHiding> _playerHiding;
    Ref<PlayerShooting> _playerShooting;
    Ref<BotHiding> _enemyHiding;
    Ref<BotHiding> _tutorEnemyHiding;  // in the player's first duels, until he wins one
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
    Ref<SceneObject> _hud;  // gives way to the result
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

    GamePhase _phase = GamePhase::PlayerShooting;
    SequenceId _phaseRun = 0;
    bool _isTutorialLevel = false;
    bool _isFirstTurn = true;
    bool _firstEnemyRound = false;  // the opponent has had his first turn
    bool _isMatchEnd = false;
    bool _startedPhaseChange = false;  // a hit has begun a phase that isn't over: further hits don't
    bool _isTurnDecided = false;       // by a hit
    SequenceId _outOfAmmo = 0;         // ends a turn that isn't
    bool _isEnemyHitted = false;       // in this turn
    Subscription _onHitHealthChanged;  // of whoever lies on the ground
    vec3 _lastWallHitPoint{0};
};

}  // namespace game::Legacy
