/*
 * Measures with one grid of rays where the hiding opponent has cover and in how many cells he can
 * be hit, and answers from that where he could go. SetMapBounds has to come first, since it also
 * fits his poses to the map. Scan then renews the cover and the count, and the searches for places
 * and stretches read them without casting again, so their answers are as old as the last scan.
 */
#include "game/duel/opponents/scanners/bot_safe_zone_scanner.h"

#include "engine/base/register.h"
#include "engine/content/content.h"
#include "game/core/utilities/collections.h"
#include "game/duel/opponents/bot_screen.h"

namespace game::Legacy {

namespace {
constexpr std::string_view PosesResource = "opponents/BotScanBackup";
constexpr int FullyVisibleFrom = 6;  // cells
constexpr float SegmentMargin = 0.5f;
constexpr float DistanceWeight = 0.1f;
}  // namespace

REGISTER(BotSafeZoneScanner)
void BotSafeZoneScanner::Describe(Fields<BotSafeZoneScanner>& fields) {
    fields("obstacleMask", &BotSafeZoneScanner::_obstacleMask);
    fields("botVisibleMask", &BotSafeZoneScanner::_botVisibleMask);
    fields("botLayer", &BotSafeZoneScanner::_botLayer);
    FIELDS(_headMargin, _headZone);
}

void BotSafeZoneScanner::SetMapBounds(vec2 widthBounds, vec2 heightBounds, float newScanRayZ, float resolution) {
    SideScanner::SetMapBounds(widthBounds, heightBounds, newScanRayZ, resolution);
    _originalBotScanAsset = LoadAssetFromJson();
    // This reads the resolution of the map, so it has to follow the call of the base class.
    AdaptBotScans();
}

BotScanAsset* BotSafeZoneScanner::LoadAssetFromJson() {
    return Content::Contains(PosesResource) ? &Content::Load<BotScanAsset>(PosesResource) : nullptr;
}

void BotSafeZoneScanner::AdaptBotScans() {
    // The places that the searches return point into this vector. They must not be used after the
    // bounds have been set again.
    _adaptedScans.clear();
    if (!_originalBotScanAsset) return;
    for (const BotScanPose& pose : _originalBotScanAsset->poses)
        _adaptedScans.push_back(pose.Adapt(GetMap().GetResolution(), _headMargin, _headZone));
}

void BotSafeZoneScanner::OnScanExpired() {
    BotScreen* screen = BS::S();
    if (!screen) return;
    screen->ViziblePoints = _botVisibleCount;
    screen->Visible = Visible();
}

void BotSafeZoneScanner::Scan(SideMap& map) {
    const RayGrid rays = map.GetRays(1, RayLength);
    map.SetCover(PhysicsWorld::Current().CastGrid(rays, _obstacleMask));
    _botVisibleCount = PhysicsWorld::Current().CastGrid(rays, _botVisibleMask, _botLayer).Count();
}

VisibleLevel BotSafeZoneScanner::ToVisibleLevel(int botVisibleCount) {
    if (botVisibleCount == 0) return VisibleLevel::Hidden;
    return botVisibleCount < FullyVisibleFrom ? VisibleLevel::PartiallyVisible : VisibleLevel::FullyVisible;
}

std::vector<BotPosePlace> BotSafeZoneScanner::FindNearbySafePositions(vec2 currentPosition, float searchRadiusX) const {
    return Legacy::FindNearbySafePositions(GetMap(), _adaptedScans, currentPosition, searchRadiusX);
}

std::vector<BotPosePlace> BotSafeZoneScanner::FindAnySafePositions() const {
    return Legacy::FindAnySafePositions(GetMap(), _adaptedScans);
}

std::vector<Segment> BotSafeZoneScanner::GetSafeSegments(float threshold, float minWidth, float position) const {
    // A stretch that contains the position has a distance of 0 and so comes first.
    return SortedBy(GetMap().GetSafeSegments(threshold, minWidth),
                    [&](const Segment& segment) { return GetDistanceToSegment(position, segment); });
}

Segment BotSafeZoneScanner::GetCurrentSegment(float x) const {
    const std::vector<CurveKey>& keys = GetMap().MapSafeCurve().keys;
    for (size_t i = 0; i < keys.size(); ++i) {
        if (keys[i].value == 0) continue;
        const float start = keys[i].time;
        while (i + 1 < keys.size() && keys[i].value != 0) ++i;
        // The stretch runs from its first key above 0 to the next key at 0, or to the last key.
        // With values 0, 1, 1, 0 at x = 0, 1, 2, 3 it is 1 to 3, which becomes 1.5 to 2.5. One of
        // a metre or less has nothing left after the margins.
        const float end = keys[i].time;
        if (x < start || x > end) continue;
        const Segment inner(start + SegmentMargin, end - SegmentMargin);
        return inner.x < inner.y ? inner : Segment(0);
    }
    return Segment(0);
}

float BotSafeZoneScanner::GetMinValueOnSegment(Segment segment) const {
    // An empty way counts as uncovered. That includes the (0, 0) with which GetCurrentSegment says
    // that there is no stretch.
    if (segment.x == segment.y) return 0;
    const float from = std::min(segment.x, segment.y), to = std::max(segment.x, segment.y);
    const Curve& safety = GetMap().MapSafeCurve();
    float least = std::min(safety.At(from), safety.At(to));
    for (const CurveKey& key : safety.keys)
        if (key.time > from && key.time < to) least = std::min(least, key.value);
    return least;
}

float BotSafeZoneScanner::CalculateDirectionValue(const std::vector<Segment>& segments, Segment target, float botX) {
    const bool isRight = botX < (target.x + target.y) / 2;
    // Only stretches wholly on the target's side count, so one that he stands in adds nothing.
    // From x = 0 with stretches 2 to 4 and 6 to 9, both targets have 5 metres of cover on their
    // side; the near one rates 5 / 1.2 = 4.17 and the far one 5 / 1.6 = 3.13.
    float covered = 0;
    for (const Segment& segment : segments)
        if (isRight ? segment.x > botX : segment.y < botX) covered += segment.y - segment.x;
    return covered / (1 + DistanceWeight * std::min(std::abs(target.x - botX), std::abs(target.y - botX)));
}

int BotSafeZoneScanner::GetBestDirection(const std::vector<Segment>& segments, float botX) {
    const auto best = std::ranges::max_element(
        segments, {}, [&](const Segment& segment) { return CalculateDirectionValue(segments, segment, botX); });
    return static_cast<int>(best - segments.begin());
}

}  // namespace game::Legacy
