#pragma once
// How the opponent hides. Each strategy picks a place and a way to it, queues the steps, and settles when he is there.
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
    // `risky`: 0 or 100, how much he dares.
    virtual void Start(BotMovement& movement, Transform& bot, const BotSafeZoneScanner& scanner, RBot& rbot,
                       int risky) = 0;
    // He stands where he is.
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
    // 1 when x is on his right or here, -1 when it is on his left.
    float GetSide(float x) const { return x - GetX() >= 0 ? 1.f : -1.f; }
    // Appends a step toward x.
    void MoveTo(float x, float speed, float seconds);
    // Until he is at x or beyond.
    Task<> Reach(float x);
    // Prefers a place toward which he already looks in its pose. None without candidates.
    std::optional<BotPosePlace> SelectPoseByDirection(const std::vector<BotPosePlace>& candidates) const;
    // Holds the pose on the spot.
    void StayOnPose(const BotScanPose& pose, float x);

    BotMovement* _movement = nullptr;
    const BotSafeZoneScanner* _scanner = nullptr;
    RBot* _rbot = nullptr;
    int _risky = 0;

private:
    Ref<Transform> _bot;
    Sequences _sequences;
};

// While the player waits for his shot: into a good hiding place.
class StartIntentionStrategy : public BaseBotStrategy {
    REFLECTED(StartIntentionStrategy, BaseBotStrategy)
    Task<> StrategyCoroutine() override;
    Task<> Hide(std::vector<BotPosePlace> places);
    Task<> WalkAlong();
};

// After a long quiet time: somewhere else.
class WantToChangeStrategy : public BaseBotStrategy {
    REFLECTED(WantToChangeStrategy, BaseBotStrategy)
    Task<> StrategyCoroutine() override;
    Task<> UnriskyChange();
    Task<> LootChange();
    Task<> SegmentChange(std::vector<Segment> segments);
    Task<> Stroll(float x);
};

// He is seen: out of sight, by the shortest way, by feints, or in a panic.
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
