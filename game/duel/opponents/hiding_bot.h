#pragma once
// The opponent while the player shoots: he hides, and takes the hits on him.
#include <optional>

#include "game/duel/fighters/hiding_fighter.h"
#include "game/duel/opponents/r_bot.h"

namespace game {
class ArenaManager;
}  // namespace game

namespace game::Legacy {

// The derived classes say how he hides.
class HidingBot : public HidingFighter {
    REFLECTED(HidingBot, HidingFighter)
    static void Describe(Fields<HidingBot>& fields);

public:
    virtual void SetStartState(const std::string& nickname, Sprite* avatar, int32_t totalCups);
    virtual void StartHidingPhase(float timer) = 0;  // seconds until the player may shoot
    void EndHidingPhase() override;

protected:
    BotMovement& GetMovement() const { return *_movement; }
    BotSafeZoneScanner& GetScanner() const { return *_zoneScanner; }

private:
    Ref<BotSafeZoneScanner> _zoneScanner;
    Ref<BotMovement> _movement;
};

// The one that reasons.
class EnemyBotHiding : public HidingBot {
    REFLECTED(EnemyBotHiding, HidingBot)
public:
    void SetStartState(const std::string& nickname, Sprite* avatar, int32_t totalCups) override;
    void StartHidingPhase(float timer) override;
    void EndHidingPhase() override;
    const ReasonInfo& CurrentInfo() const { return _currentInfo; }  // what he noticed in the last fixed step

protected:
    void OnDisable() override { _vbot.reset(); }

private:
    void Construct(Needs needs) { needs(_arenaManager); }
    Task<> InfoUpdate();

    const ArenaManager* _arenaManager = nullptr;
    ReasonInfo _currentInfo;
    std::optional<RBot> _vbot;
    float _visibleTimer = 0;        // seconds since he was last seen, over all turns
    float _playerCanShotTimer = 0;  // seconds until the player may shoot
    int _risky = 0;
};

// The one of the first duel, who dodges by a plan.
class GuideBotHiding : public HidingBot {
    REFLECTED(GuideBotHiding, HidingBot)
    static void Describe(Fields<GuideBotHiding>& fields);

public:
    void SetStartState(const std::string& nickname, Sprite* avatar, int32_t totalCups) override;
    void StartHidingPhase(float timer = 0) override;

private:
    // His profile has the same avatar as a new player, so he shows this picture instead when it is set.
    Ref<Sprite> _portrait;
    int _iteration = 0;  // turns so far
};

}  // namespace game::Legacy
