/*
 * Decides where the hiding opponent goes and in which posture, in three situations: before the
 * shooting starts, after a quiet time and when he is seen. Start stores the collaborators and runs
 * the strategy's coroutine, which asks the scanner for cover, queues steps in BotMovement and
 * waits until the bot has arrived. WantToChangeStrategy and ExposedStrategy report to the RBot
 * when they are done; StartIntentionStrategy doesn't. The value of _risky shifts the odds of
 * several draws.
 */
#include "game/duel/opponents/bot_strategies.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/scene/transform.h"
#include "engine/tasks/waits.h"
#include "game/duel/opponents/bot_movement.h"
#include "game/duel/opponents/bot_screen.h"
#include "game/duel/opponents/chance.h"
#include "game/duel/opponents/r_bot.h"
#include "game/duel/opponents/scanners/bot_safe_zone_scanner.h"

namespace game::Legacy {

namespace {

// Steps get this time so that they outlast the way. What ends a walk is Reach, not the step
// running out.
constexpr float LongTime = 10;      // seconds: longer than any way
constexpr float SettleTime = 0.3f;  // seconds
constexpr float MinSegmentWidth = 1;

float Within(const Segment& segment) { return Range(segment.x, segment.y); }

}  // namespace

REGISTER(BaseBotStrategy)
REGISTER(StartIntentionStrategy)
REGISTER(WantToChangeStrategy)
REGISTER(ExposedStrategy)

// ---- what all have in common

void BaseBotStrategy::Start(BotMovement& movement, Transform& bot, const BotSafeZoneScanner& scanner, RBot& rbot,
                            int risky) {
    // The fields must be set before the coroutine starts, since it reads them.
    _movement = &movement;
    _bot = &bot;
    _scanner = &scanner;
    _rbot = &rbot;
    _risky = risky;
    _sequences.Start(StrategyCoroutine());
}

void BaseBotStrategy::Stop() {
    // The coroutine ends first, so that it can't queue new steps after the bot has been told to
    // stand.
    _sequences.Stop();
    OnStrategyStop();
}

void BaseBotStrategy::OnStrategyStop() {
    // A strategy that is stopped before its first start has no movement yet.
    if (_movement) _movement->Stand();
}

vec2 BaseBotStrategy::GetPosition() const { return _bot->GetPosition(); }

void BaseBotStrategy::MoveTo(float x, float speed, float seconds) {
    // A positive X runs towards smaller x, so from 3 to 1 the step gets +speed. It is queued
    // behind others; whoever needs it at once must clear the queue first, as Run does.
    _movement->AddXStep({{.X = x < GetX() ? speed : -speed, .Time = seconds}});
}

Task<> BaseBotStrategy::Reach(float x) {
    // Waits for a change of side rather than for a small distance, so a bot that passes x between
    // two fixed steps has arrived too.
    const float side = GetSide(x);
    while (GetSide(x) == side) co_await FixedStep();
}

std::optional<BotPosePlace> BaseBotStrategy::SelectPoseByDirection(const std::vector<BotPosePlace>& candidates) const {
    return Legacy::SelectPoseByDirection(GetX(), candidates);
}

void BaseBotStrategy::StayOnPose(const BotScanPose& pose, float x) {
    const vec3 position = _bot->GetPosition();
    // Reach ends only after the side has changed, so the bot is put exactly on the x for which the
    // pose was found.
    _bot->SetPosition({x, position.y, position.z});
    // The pose outlasts this second: without a step, BotMovement keeps the last direction and
    // holds the unit on the spot.
    _movement->AddXStep({{.X = pose.moveDirection.x, .Time = 1, .Freeze = true}}, true);
    _movement->AddYStep({{.Y = pose.moveDirection.y, .Time = 1}}, true);
}

// ---- before the player may shoot

Task<> StartIntentionStrategy::StrategyCoroutine() {
    constexpr float StrollChance = 0.2f;
    constexpr size_t EnoughPlaces = 4;
    const float draw = Range(0, 1);
    std::vector<BotPosePlace> places = _scanner->FindAnySafePositions();
    // With _risky at 50 he strolls in 10 percent of the cases, at 100 in 20. Fewer than four
    // places also mean a stroll, so Hide, which uses its choice unchecked, gets at least four.
    if (draw < StrollChance * Clamp01(static_cast<float>(_risky) / 100) || places.size() < EnoughPlaces)
        co_await WalkAlong();
    else
        co_await Hide(std::move(places));
}

Task<> StartIntentionStrategy::Hide(std::vector<BotPosePlace> places) {
    const BotPosePlace best = *SelectPoseByDirection(places);
    MoveTo(best.point.x, 1, LongTime);
    _movement->AddYStep({{.Y = 1, .Time = LongTime}});
    co_await Reach(best.point.x);
    StayOnPose(*best.pose, best.point.x);
}

Task<> StartIntentionStrategy::WalkAlong() {
    constexpr float MostOfTheWay = 0.8f;
    const vec2 bounds = _scanner->GetMap().GetWidthBounds();
    const float edge = Percent() < 51 ? bounds.y : bounds.x;
    // The goal lies in the last fifth of the way to the edge: from 0 with the edge at 10,
    // somewhere between 8 and 10.
    const float x = Range(edge, GetX() + MostOfTheWay * (edge - GetX()));
    MoveTo(x, 1, LongTime);
    _movement->AddYStep({{.Y = 1, .Time = LongTime}});
    co_await Reach(x);
}

// ---- after a quiet time

Task<> WantToChangeStrategy::StrategyCoroutine() {
    // The higher _risky is, the more often he stays where he is. The end is reported in either
    // case.
    if (Percent() >= _risky) {
        const std::vector<Segment> segments = _scanner->GetSafeSegments(0, MinSegmentWidth, GetX());
        // Each Percent() is a new draw. About half of the changes stay in the present cover; the
        // rest split evenly between the two others, or all go to LootChange when there is no
        // second segment.
        if (Percent() < 51)
            co_await UnriskyChange();
        else if (segments.size() < 2 || Percent() > 50)
            co_await LootChange();
        else
            co_await SegmentChange(segments);
    }
    _rbot->WantToChangeStrategyFinished();
}

Task<> WantToChangeStrategy::UnriskyChange() {
    constexpr float Ducked = 0.5f;
    // This is the time of the steps in seconds, not a speed; he walks at 1 as in the other
    // changes.
    constexpr float Slowly = 20;
    const Segment segment = _scanner->GetCurrentSegment(GetX());
    // A zero segment means that he has no cover here, and he doesn't move.
    if (segment == Segment(0)) co_return;
    const float x = Within(segment);
    // The lowest cover on the way sets the posture for all of it, so he is not too tall at any
    // point: a minimum of 1.2 gives 0.7.
    const float cover = _scanner->GetMinValueOnSegment({GetX(), x});
    MoveTo(x, 1, Slowly);
    _movement->AddYStep({{.Y = cover - Ducked, .Time = Slowly}});
    co_await Reach(x);
    _movement->Stand();
}

// Any x within the map's bounds will do, in cover or not.
Task<> WantToChangeStrategy::LootChange() { return Stroll(Within(_scanner->GetMap().GetWidthBounds())); }

Task<> WantToChangeStrategy::SegmentChange(std::vector<Segment> segments) {
    size_t here = 0;
    for (size_t i = 0; i < segments.size(); ++i)
        if (segments[i].x < GetX() && GetX() < segments[i].y) here = i;
    // The segment he stands in is taken out, so that he really changes. In none of them, he loses
    // the first one as a choice. The caller passes at least two, so one is left to pick.
    segments.erase(segments.begin() + here);
    return Stroll(Within(Random::Current().Pick(segments)));
}

Task<> WantToChangeStrategy::Stroll(float x) {
    const float upright = Range(0.8f, 1.2f);
    // About one time in ten he crawls all the way instead of walking upright.
    const bool isCrawling = Percent() < 11;
    MoveTo(x, 1, LongTime);
    _movement->AddYStep({{.Y = isCrawling ? -1 : upright, .Time = LongTime}});
    co_await Reach(x);
    _movement->Stand();
}

// ---- when he is seen

Task<> ExposedStrategy::StrategyCoroutine() {
    constexpr float NearbyRadius = 2;
    constexpr float SegmentRadius = 4;
    // Must stay above LongestRun. Without a segment, ChooseStrategy then returns HideNearby or
    // Fever, and the index -1 never reaches segments[best].
    constexpr float NoCover = 100;  // metres
    const vec2 here = GetPosition();
    const std::vector<BotPosePlace> nearby = _scanner->FindNearbySafePositions(here, NearbyRadius);
    const std::vector<Segment> segments = _scanner->GetSafeSegments(0, MinSegmentWidth, here.x);
    const int best = segments.empty() ? -1 : BotSafeZoneScanner::GetBestDirection(segments, here.x);
    const float distance = best < 0 ? NoCover : GetDistanceToSegment(here.x, segments[best]);
    const ExpStrategy strategy = ChooseStrategy(nearby.size(), distance);
    // Written before the fallbacks below, so the record may name a run that turns into Fever.
    if (BotScreen* screen = BS::S()) {
        screen->ExpStrategy = strategy;
        screen->DistanceToZone = distance;
    }

    // ChooseStrategy returns this only for more than one place, so there is something to pick
    // from.
    if (strategy == ExpStrategy::HideNearby) co_return co_await NearbyHide(Random::Current().Pick(nearby));
    const bool isTricky = strategy == ExpStrategy::TrickRun;
    if (strategy == ExpStrategy::Fever || (isTricky && best == 0)) co_return co_await Fever();
    const float center = (segments[best].x + segments[best].y) / 2;
    // Searches around the middle of the segment, not around the bot. No pose there means no goal
    // to run to.
    const std::vector<BotPosePlace> places = _scanner->FindNearbySafePositions({center, 0}, SegmentRadius);
    if (places.empty()) co_return co_await Fever();
    if (BotScreen* screen = BS::S()) screen->nextRunPose = places[0].point.x;
    if (isTricky) co_return co_await TrickRun(places[0]);
    co_await Run(places[0]);
}

ExpStrategy ExposedStrategy::ChooseStrategy(size_t nearbyPlaces, float distanceToCover) const {
    constexpr float LongestRun = 8;  // metres
    const int hideDraw = Percent(), trickDraw = Percent();
    // Hiding nearby needs partial visibility; fully seen, he runs or falls into Fever.
    if (_scanner->Visible() == VisibleLevel::PartiallyVisible && hideDraw >= 50 && nearbyPlaces > 1)
        return ExpStrategy::HideNearby;
    // Cover 9 metres away is too far and gives Fever; at 8 or less the second draw picks one of
    // the two runs.
    if (distanceToCover > LongestRun) return ExpStrategy::Fever;
    return trickDraw < 50 ? ExpStrategy::Run : ExpStrategy::TrickRun;
}

Task<> ExposedStrategy::NearbyHide(BotPosePlace target) {
    MoveTo(target.point.x, Range(0.5f, 1), LongTime);
    _movement->AddYStep({{.Y = target.pose->moveDirection.y, .Time = LongTime}});
    co_await Reach(target.point.x);
    StayOnPose(*target.pose, target.point.x);
    // He holds the pose for a moment before the RBot learns that he is done.
    co_await Seconds(SettleTime);
    _rbot->ExposedStrategyFinished();
}

Task<> ExposedStrategy::Run(BotPosePlace target) {
    // An empty step that clears: the run starts at once instead of after the old steps. The first
    // posture below does the same for the other queue.
    _movement->AddXStep({}, true);
    MoveTo(target.point.x, 1, LongTime);
    // The five postures last 2.5 to 15 seconds together. If the way takes longer, BotMovement
    // keeps the last one.
    for (int i = 0; i < 5; ++i) {
        const float y = Range(0.7f, 1.2f);
        _movement->AddYStep({{.Y = y, .Time = Range(0.5f, 3)}}, i == 0);
    }
    co_await Reach(target.point.x);
    StayOnPose(*target.pose, target.point.x);
    co_await Seconds(SettleTime);
    _rbot->ExposedStrategyFinished();
}

// Short slow feints away from the target, longer fast dashes toward it.
Task<> ExposedStrategy::TrickRun(BotPosePlace target) {
    const float side = GetSide(target.point.x);
    const float toTarget = target.point.x < GetX() ? 1.f : -1.f;
    // No step is queued until this timer runs out; until then BotMovement goes on with what it
    // has.
    float timer = Range(0.3f, 1);
    float current = toTarget;
    while (GetSide(target.point.x) == side) {
        if (timer < 0) {
            // The direction flips each time, and as he starts with the one toward the target, the
            // first step is a feint.
            const float next = current > 0 ? -1.f : 1.f;
            const bool isFeint = next != toTarget;
            // Speed times seconds is at most 0.5 * 0.4 = 0.2 for a feint and at least 0.9 * 0.5 =
            // 0.45 for a dash, so each pair brings him nearer.
            current = next * (isFeint ? Range(0.1f, 0.5f) : Range(0.9f, 1.5f));
            timer = isFeint ? Range(0.1f, 0.4f) : Range(0.5f, 1.5f);
            const float y = Range(0.3f, 1);
            _movement->AddXStep({{.X = current, .Time = timer}}, true);
            _movement->AddYStep({{.Y = y, .Time = timer}}, true);
        }
        timer -= Clock::Current().GetFixedStep();
        co_await FixedStep();
    }
    co_await Seconds(SettleTime);
    _rbot->ExposedStrategyFinished();
}

// Up and down, to and fro, and rather toward the middle of the range.
Task<> ExposedStrategy::Fever() {
    constexpr float HalfRange = 12;  // metres
    float xTimer = Range(0.2f, 1);
    float yTimer = Range(0.2f, 1);
    // While he is seen this never ends. Once hidden, each fixed step draws anew, and a higher
    // _risky ends it sooner. The division is one of integers: 50 gives 2, and below 20 it gives 0.
    while (_scanner->Visible() != VisibleLevel::Hidden || Percent() > _risky / 20) {
        if (xTimer <= 0) {
            const float draw = Range(0, 1);
            const float speed = Range(0.5f, 1.3f);
            xTimer = Range(0.5f, 1.2f);
            // The chance to go toward larger x falls as x grows: half at 0, 10 percent at 12 and
            // 90 percent at -12. The clamp keeps it there farther out.
            const float threshold = 0.5f + 0.4f * std::clamp(GetX() / HalfRange, -1.f, 1.f);
            const float direction = draw > threshold ? 1.f : -1.f;
            // Opposite signs mean a way back to the middle, which lasts 1.5 to 2.2 times as long.
            if (direction * GetX() < 0) xTimer *= Range(1.5f, 2.2f);
            // The minus is needed because a positive X runs towards smaller x.
            _movement->AddXStep({{.X = -direction * speed, .Time = xTimer}}, true);
        }
        if (yTimer <= 0) {
            const float y = Range(0.2f, 1.6f);
            yTimer = Range(0.5f, 1.5f);
            _movement->AddYStep({{.Y = y, .Time = yTimer}}, true);
        }
        xTimer -= Clock::Current().GetFixedStep();
        yTimer -= Clock::Current().GetFixedStep();
        co_await FixedStep();
    }
    _movement->Stand();
    // Fever reports the end of both strategies, while the other ways of escape report only the
    // second.
    _rbot->WantToChangeStrategyFinished();
    _rbot->ExposedStrategyFinished();
}

}  // namespace game::Legacy
