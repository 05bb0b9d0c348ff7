#pragma once
// How the opponent hides. Each strategy picks a place, queues the steps of the way there on his BotMovement, and lets him
// settle when he arrives.
#include <optional>

#include "engine/tasks/sequences.h"
#include "game/duel/opponents/bot_reasons.h"
#include "game/duel/opponents/scanners/bot_scan_pose.h"

namespace game::Legacy {

class BotMovement;
class BotSafeZoneScanner;
class RBot;

class IBotStrategy {
public:
    virtual ~IBotStrategy() = default;
    // `risky` is that of ReasonInfo.
    virtual void Start(BotMovement& movement, Transform& bot, const BotSafeZoneScanner& scanner, RBot& rbot,
                       int risky) = 0;
    // Ends the strategy at once. He stands still where he is.
    virtual void Stop() = 0;
};

class BaseBotStrategy : public Object, public IBotStrategy {
    REFLECTED(BaseBotStrategy, Object, IBotStrategy)
public:
    using InScene = void;

    void Start(BotMovement& movement, Transform& bot, const BotSafeZoneScanner& scanner, RBot& rbot,
               int risky) override;
    void Stop() override;

protected:
    virtual Task<> StrategyCoroutine() = 0;
    virtual void OnStrategyStop();

    vec2 GetPosition() const;
    float GetX() const { return GetPosition().x; }
    // Returns 1 when x is greater than his own or the same, and -1 when it is less.
    float GetSide(float x) const { return x - GetX() >= 0 ? 1.f : -1.f; }
    // Appends a step towards x, which may last longer than the way.
    void MoveTo(float x, float speed, float seconds);
    // Waits until he is at x or beyond.
    Task<> Reach(float x);
    // Picks a place at random, and prefers those that he already faces in their pose. Returns none without candidates.
    std::optional<BotPosePlace> SelectPoseByDirection(const std::vector<BotPosePlace>& candidates) const;
    // Puts him at x, where he holds the pose.
    void StayOnPose(const BotScanPose& pose, float x);

    BotMovement* _movement = nullptr;
    const BotSafeZoneScanner* _scanner = nullptr;
    RBot* _rbot = nullptr;
    int _risky = 0;

private:
    Ref<Transform> _bot;
    Sequences _sequences;
};

// Before the player may shoot, he walks to a good hiding place, or just strolls. That is seldom, because a turn begins with
// the reason for it, and only a new reason starts a strategy.
class StartIntentionStrategy : public BaseBotStrategy {
    REFLECTED(StartIntentionStrategy, BaseBotStrategy)
    Task<> StrategyCoroutine() override;
    Task<> Hide(std::vector<BotPosePlace> places);
    Task<> WalkAlong();
};

// After a long quiet time he stays where he is, because `risky` is 100 as soon as the player has finished a duel. With less
// he might go somewhere else.
class WantToChangeStrategy : public BaseBotStrategy {
    REFLECTED(WantToChangeStrategy, BaseBotStrategy)
    Task<> StrategyCoroutine() override;
    Task<> UnriskyChange();
    Task<> LootChange();
    Task<> SegmentChange(std::vector<Segment> segments);
    Task<> Stroll(float x);
};

// When he is seen, he gets out of sight: to a place nearby, by a straight run, with feints, or in a panic.
class ExposedStrategy : public BaseBotStrategy {
    REFLECTED(ExposedStrategy, BaseBotStrategy)
    Task<> StrategyCoroutine() override;
    ExpStrategy ChooseStrategy(size_t nearbyPlaces, float distanceToCover) const;
    Task<> NearbyHide(BotPosePlace target);
    Task<> Run(BotPosePlace target);
    Task<> TrickRun(BotPosePlace target);
    Task<> Fever();
};

}  // namespace game::Legacy
