#pragma once
// The opponent while the player shoots: he hides, and takes the hits on him.
#include <optional>

#include "game/duel/fighters/hit_collider.h"
#include "game/duel/fighters/hp_panel.h"
#include "game/opponents/r_bot.h"

namespace game {
class ArenaManager;
class HealthAttribute;
class SimpleDamageReceiver;
}  // namespace game

namespace game::Legacy {

class Unit;

// Names, health and hits; the derived classes say how he hides.
class BotHiding : public Component, public IBodyHitReceiver {
    REFLECTED(BotHiding, Component, IBodyHitReceiver)
    static void Describe(Fields<BotHiding>& fields);

public:
    Event<bool, int32_t, HealthAttribute*> GotHit;  // (of the player, health left, his health): he was knocked out

    Legacy::HPPanel* HPPanel() const { return _hPPanel.Get(); }
    virtual void SetStartState(const std::string& nickname, Sprite* avatar, int32_t totalCups);
    virtual void StartHidingPhase(float timer) = 0;  // seconds until the player may shoot
    virtual void EndHidingPhase() { StopSequences(); }
    void OnBodyHit(HitCollider& col, const RayHit& hit, float impactForce,
                   const std::shared_ptr<AttackData>& attackData, bool knockOut) override;

protected:
    Unit& GetUnit() const;
    BotMovement& GetMovement() const { return *_movement; }
    BotSafeZoneScanner& GetScanner() const { return *_zoneScanner; }
    void BeginTurn();  // he is on his feet

private:
    Task<> CryOut();

    Ref<Legacy::HPPanel> _hPPanel;
    Ref<SimpleDamageReceiver> _simpleDamageReceiver;
    Ref<BotSafeZoneScanner> _zoneScanner;
    Ref<BotMovement> _movement;
    bool _knockedOut = false;
    double _silentUntil = 0;  // hits at one moment give one cry
};

// The one that reasons.
class EnemyBotHiding : public BotHiding {
    REFLECTED(EnemyBotHiding, BotHiding)
public:
    void SetStartState(const std::string& nickname, Sprite* avatar, int32_t totalCups) override;
    void StartHidingPhase(float timer) override;
    void EndHidingPhase() override;

protected:
    void OnDisable() override { _vbot.reset(); }

private:
    void Construct(ArenaManager& arenaManager) { _arenaManager = &arenaManager; }
    Task<> InfoUpdate();

    const ArenaManager* _arenaManager = nullptr;
    std::optional<RBot> _vbot;
    float _visibleTimer = 0;        // seconds since he was last seen, over all turns
    float _playerCanShotTimer = 0;  // seconds until the player may shoot
    int _risky = 0;
};

// The one of the first duel, who dodges by a plan.
class GuideBotHiding : public BotHiding {
    REFLECTED(GuideBotHiding, BotHiding)
public:
    void SetStartState(const std::string& nickname, Sprite* avatar, int32_t totalCups) override;
    void StartHidingPhase(float timer = 0) override;

private:
    int _iteration = 0;  // turns so far
};

}  // namespace game::Legacy
