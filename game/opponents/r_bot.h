#pragma once
// The reasoning of the hiding opponent: from what he notices to what he does.
#include <memory>

#include "game/names.h"
#include "game/opponents/visible_level.h"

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

enum class BotActionReason { StartIntention, Exposed, HeMightKnow, WantToChange, None };

// One for each turn in which he hides.
class RBot {
public:
    RBot(Transform& bot, BotMovement& movement, const BotSafeZoneScanner& scanner)
        : _bot(bot), _movement(movement), _scanner(scanner) {}
    ~RBot();

    void SetInfo(const ReasonInfo& info);  // each fixed step
    void Stop();

    // Told by the strategies.
    void ExposedStrategyFinished();
    void WantToChangeStrategyFinished() { _wantToChangeBlock = false; }

private:
    void ReasoningChanged(BotActionReason reason);

    Transform& _bot;
    BotMovement& _movement;
    const BotSafeZoneScanner& _scanner;
    ReasonInfo _info;
    BotActionReason _currentReason = BotActionReason::StartIntention;
    std::shared_ptr<BaseBotStrategy> _currentStrategy;
    bool _wantToChangeBlock = false;  // he is on his way elsewhere and cares for nothing
};

}  // namespace game::Legacy
