#pragma once
// The opponent while the player shoots. He hides, and takes the player's hits.
#include <optional>

#include "game/duel/fighters/hiding_fighter.h"
#include "game/duel/opponents/r_bot.h"

namespace game {
class ArenaManager;
class MarkerTarget;
}  // namespace game

namespace game::Legacy {

// The base of both opponents. The derived classes decide how he hides.
class HidingBot : public HidingFighter {
    REFLECTED(HidingBot, HidingFighter)
    static void Describe(Fields<HidingBot>& fields);

public:
    virtual void SetStartState(const std::string& nickname, Sprite* avatar, int32_t totalCups);
    virtual void StartHidingPhase(float timer) = 0;  // `timer` is the seconds until the player may shoot.
    void EndHidingPhase() override;

protected:
    BotMovement& GetMovement() const { return *_movement; }
    BotSafeZoneScanner& GetScanner() const { return *_zoneScanner; }

private:
    Ref<BotSafeZoneScanner> _zoneScanner;
    Ref<BotMovement> _movement;
};

// The opponent of all duels after the player's first victory. In each fixed step he notices what happens, and an RBot
// decides what he does about it.
class EnemyBotHiding : public HidingBot {
    REFLECTED(EnemyBotHiding, HidingBot)
public:
    void SetStartState(const std::string& nickname, Sprite* avatar, int32_t totalCups) override;
    void StartHidingPhase(float timer) override;
    void EndHidingPhase() override;
    const ReasonInfo& CurrentInfo() const { return _currentInfo; }  // of the last fixed step

protected:
    void OnDisable() override { _vbot.reset(); }

private:
    void Construct(Needs needs) { needs(_arenaManager); }
    Task<> InfoUpdate();

    const ArenaManager* _arenaManager = nullptr;
    ReasonInfo _currentInfo;
    std::optional<RBot> _vbot;  // lives for one turn
    // Neither timer starts anew with a turn, so the first step of a turn still knows the last one.
    float _visibleTimer = 0;        // seconds since he was last seen
    float _playerCanShotTimer = 0;  // seconds until the player may shoot; negative afterwards
    int _risky = 0;                 // 0 until the player has finished a duel, then 100
};

// The opponent until the player's first victory. He makes one short dodge in each turn, by a fixed plan.
class GuideBotHiding : public HidingBot {
    REFLECTED(GuideBotHiding, HidingBot)
    static void Describe(Fields<GuideBotHiding>& fields);

public:
    void SetStartState(const std::string& nickname, Sprite* avatar, int32_t totalCups) override;
    void StartHidingPhase(float timer = 0) override;

private:
    void Construct(Needs needs) { needs(_arenaManager); }

    const ArenaManager* _arenaManager = nullptr;
    // In the player's first duel his profile has the same avatar as a new player, so he shows this picture instead when it
    // is set.
    Ref<Sprite> _portrait;
    Ref<MarkerTarget> _markerTarget;  // Its object is active only when he is the opponent. It may be none.
    int _iteration = 0;               // the turns that he has hidden in
};

}  // namespace game::Legacy
