#pragma once
// The reasoning of the hiding opponent. It turns what he notices into a reason to move, and each new reason starts the
// strategy that belongs to it.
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
    float TimeToPlayerCanShot = 0;  // seconds; negative once the player may shoot
    int Risky = 0;                  // From 0 to 100. With 100 he stays in a hiding place that has proved good.
};

// There is a new one for each turn in which he hides.
class RBot {
public:
    RBot(Transform& bot, BotMovement& movement, const BotSafeZoneScanner& scanner)
        : _bot(bot), _movement(movement), _scanner(scanner) {}
    ~RBot();

    bool WantToChangeBlock = false;  // He is on his way to another place, and ignores even that he is seen.

    void SetInfo(const ReasonInfo& info);  // in each fixed step
    // Replaces the running strategy by a new one for the current reason.
    void ReasoningChanged();
    void Stop();

    // The strategies call these when they are done.
    void ExposedStrategyFinished();
    void WantToChangeStrategyFinished();

private:
    void WriteDebugRecord() const;

    Transform& _bot;
    BotMovement& _movement;
    const BotSafeZoneScanner& _scanner;
    ReasonInfo _info;
    BotActionReason _currentReason = BotActionReason::StartIntention;
    bool _hasEscaped = false;  // He got out of full view, and will flee again when he comes back into it.
    std::shared_ptr<BaseBotStrategy> _currentStrategy;
};

}  // namespace game::Legacy
