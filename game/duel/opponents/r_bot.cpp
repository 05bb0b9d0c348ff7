/*
 * Turns each reading of what the hiding opponent notices into one reason to act, and runs one
 * strategy at a time for it. SetInfo compares the reason with the last one, and a new one goes
 * through ReasoningChanged, which stops the old strategy before it starts the next. Strategies
 * report back through the two Finished methods.
 */
#include "game/duel/opponents/r_bot.h"

#include "game/duel/opponents/bot_screen.h"
#include "game/duel/opponents/bot_strategies.h"

namespace game::Legacy {

namespace {

constexpr float LongQuiet = 7;   // seconds unseen
constexpr float LastMoment = 1;  // seconds before the player may shoot

std::shared_ptr<BaseBotStrategy> MakeStrategy(BotActionReason reason) {
    switch (reason) {
        case BotActionReason::StartIntention:
            return Make<StartIntentionStrategy>();
        case BotActionReason::Exposed:
            return Make<ExposedStrategy>();
        case BotActionReason::WantToChange:
            return Make<WantToChangeStrategy>();
        default:
            return nullptr;
    }
}

}  // namespace

RBot::~RBot() { Stop(); }

void RBot::SetInfo(const ReasonInfo& info) {
    _info = info;
    if (WantToChangeBlock) return;

    BotActionReason reason;
    // The countdown outranks being seen: 3 seconds left give StartIntention, 0.5 give None, and
    // only from 0 down does visibility count. Hidden for 5 seconds gives no reason, so the last
    // one stays.
    if (info.TimeToPlayerCanShot > 0)
        reason = info.TimeToPlayerCanShot > LastMoment ? BotActionReason::StartIntention : BotActionReason::None;
    else if (info.Visible != VisibleLevel::Hidden)
        reason = BotActionReason::Exposed;
    else if (info.TimeFromLastVisible > LongQuiet)
        reason = BotActionReason::WantToChange;
    else
        return;

    const bool isSeenAnew =
        reason == BotActionReason::Exposed && _hasEscaped && info.Visible == VisibleLevel::FullyVisible;
    if (reason == _currentReason && !isSeenAnew) return;
    _currentReason = reason;
    if (reason == BotActionReason::None) return;  // what he does goes on
    // Set before the strategy starts, so that one which finishes inside Start can clear it again.
    if (reason == BotActionReason::WantToChange) WantToChangeBlock = true;
    ReasoningChanged();
    WriteDebugRecord();
}

void RBot::ReasoningChanged() {
    Stop();
    _hasEscaped = false;
    _currentStrategy = MakeStrategy(_currentReason);
    if (_currentStrategy) _currentStrategy->Start(_movement, _bot, _scanner, *this, _info.Risky);
}

void RBot::ExposedStrategyFinished() {
    _hasEscaped = _info.Visible != VisibleLevel::FullyVisible;
    if (_hasEscaped) return;
    _currentReason = BotActionReason::Exposed;
    ReasoningChanged();
    WriteDebugRecord();
}

void RBot::WantToChangeStrategyFinished() {
    WantToChangeBlock = false;
    if (BotScreen* screen = BS::S()) screen->WantToChangeBlock = false;
}

void RBot::WriteDebugRecord() const {
    BotScreen* screen = BS::S();
    if (!screen) return;
    screen->ActionReason = _currentReason;
    screen->WantToChangeBlock = WantToChangeBlock;
}

void RBot::Stop() {
    // The member is emptied first, so a nested Stop finds nothing, while the local pointer keeps
    // the strategy alive until its own Stop returns.
    if (const auto strategy = std::exchange(_currentStrategy, nullptr)) strategy->Stop();
}

}  // namespace game::Legacy
