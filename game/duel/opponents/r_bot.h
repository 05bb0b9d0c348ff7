#pragma once
// The reasoning of the hiding opponent: from what he notices to what he does.
#include <memory>

#include "game/duel/opponents/bot_reasons.h"
#include "game/duel/opponents/scanners/visible_level.h"
#include "game/names.h"

namespace engine {
class Transform;
}

namespace game::Legacy {

class BaseBotStrategy;
class BotMovement;
class BotSafeZoneScanner;

struct ReasonInfo {
    VisibleLevel Visible = VisibleLevel::Hidden;
    float TimeFromLastVisible = 0;  // seconds
    float TimeToPlayerCanShot = 0;  // seconds; negative once he may
    int Risky = 0;                  // 0 or 100
};

// One for each turn in which he hides.
class RBot {
public:
    RBot(Transform& bot, BotMovement& movement, const BotSafeZoneScanner& scanner)
        : _bot(bot), _movement(movement), _scanner(scanner) {}
    ~RBot();

    bool WantToChangeBlock = false;  // he is on his way elsewhere and cares for nothing

    void SetInfo(const ReasonInfo& info);  // each fixed step
    // Replaces the running strategy by a new one for the current reason.
    void ReasoningChanged();
    void Stop();

    // Told by the strategies.
    void ExposedStrategyFinished();
    void WantToChangeStrategyFinished();

private:
    void WriteDebugRecord() const;

    Transform& _bot;
    BotMovement& _movement;
    const BotSafeZoneScanner& _scanner;
    ReasonInfo _info;
    BotActionReason _currentReason = BotActionReason::StartIntention;
    std::shared_ptr<BaseBotStrategy> _currentStrategy;
};

}  // namespace game::Legacy
